#include "screens/city/sprite.h"

namespace {

constexpr double SOLID = 0.2 * 255;

}  // namespace

CitySprite::CitySprite(Item& layer, Look look) : item(&layer), own_look(std::move(look)) {
    Rect rect = frame();
    if (own_look.mirrored) std::swap(rect.left, rect.right);
    item.draw_texture_rect(own_look.texture, rect);
    item.set_position(own_look.anchor);
    item.set_scale(own_look.scale);
}

Rect CitySprite::frame() const {
    const Vec2 size = own_look.texture.size();
    return Rect::sized(-size.x / 2, own_look.foot - size.y, size.x, size.y);
}

Rect CitySprite::picture() const {
    const Rect f = frame();
    const double k = own_look.scale;
    return Rect{f.left * k, f.top * k, f.right * k, f.bottom * k}.moved(anchor());
}

bool CitySprite::opaque(Vec2 w) const {
    const Texture& texture = own_look.texture;
    const Rect area = frame();
    const Vec2 pixel = (w - anchor()) / own_look.scale - Vec2{area.left, area.top};
    const auto inside = [](double at, int size) { return math::clamp(static_cast<int>(at), 0, size - 1); };
    return texture.opacity(inside(pixel.x, texture.width()), inside(pixel.y, texture.height())) > SOLID;
}
