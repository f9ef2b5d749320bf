/*
 * Places a picture by its foot: the frame is laid around the point (0, 0), which the item's
 * position then moves to the anchor. Taps go the other way, from a point of the world back to a
 * pixel and its opacity.
 */
#include "screens/city/sprite.h"

namespace {

constexpr double SOLID = 0.2 * 255;

}  // namespace

CitySprite::CitySprite(Item& layer, Gfx::Sprite look) : item(&layer), look_(std::move(look)) {
    item.draw_texture_rect(this->look_.texture, this->look_.frame);
    item.set_position(this->look_.position);
    item.set_scale(this->look_.scale);
}

Rect CitySprite::frame_of(const Texture& texture, double foot, bool mirrored) {
    // A negative half width swaps left and right: 100 pixels mirrored run from 50 to -50.
    const double side = texture.width() / (mirrored ? -2.0 : 2.0);
    return {-side, foot - texture.height(), side, foot};
}

Rect CitySprite::picture() const {
    const Rect& f = look_.frame;
    return Rect::around({f.left * look_.scale.x, f.top * look_.scale.y},
                        {f.right * look_.scale.x, f.bottom * look_.scale.y})
        .moved(anchor());
}

bool CitySprite::opaque(Vec2 w) const {
    const Rect area = picture();
    const auto pixel = [](double share, int size) {
        // A point on the far edge has share 1, which would be one pixel past the last.
        return math::clamp(static_cast<int>(share * size), 0, size - 1);
    };
    return look_.texture.opacity(pixel((w.x - area.left) / area.width(), look_.texture.width()),
                                 pixel((w.y - area.top) / area.height(), look_.texture.height())) > SOLID;
}

void CitySprite::set_visible(bool visible) {
    item.set_visible(visible);
    shadow_.set_visible(visible);
}
