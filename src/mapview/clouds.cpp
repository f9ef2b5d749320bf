#include "mapview/clouds.h"

#include <cmath>

#include "base/hash.h"
#include "kit/gfx_textures.h"

namespace {

constexpr double SQUARE = 22;  ///< cells, in each of which there may be a cloud
constexpr Vec2 WIND{16, 6};    ///< map pixels in a second

}  // namespace

void MapClouds::update(const MapFrame& frame) {
    item_.set_visible(!frame.is_far());
    if (frame.is_far()) return;
    const Vec2 drift = WIND * frame.t;
    item_.set_position(drift);
    const auto square = [&](double at) { return static_cast<int>(std::floor(at / (SQUARE * tile_))); };
    const Squares seen{square(frame.view.left - drift.x) - 1, square(frame.view.top - drift.y) - 1,
                       square(frame.view.right - drift.x) + 1, square(frame.view.bottom - drift.y) + 1};
    if (seen != drawn_) draw(seen);
}

void MapClouds::draw(const Squares& all) {
    drawn_ = all;
    item_.clear();
    for (int y = all.top; y <= all.bottom; ++y)
        for (int x = all.left; x <= all.right; ++x) {
            const std::uint32_t chance = hash_of(x, y);
            if (chance % 3 != 0) continue;
            const Vec2 within{chance % 97 / 97.0, (chance >> 8) % 89 / 89.0};
            const Vec2 at = (Vec2{1.0 * x, 1.0 * y} + within) * SQUARE * tile_;
            const double radius = 7 * tile_ * (0.8 + (chance >> 4) % 50 / 100.0);
            const Vec2 half{1.3 * radius, 0.7 * radius};
            item_.draw_texture_rect(Gfx::soft(), Rect::around(at - half, at + half), false,
                                    {0.02F, 0.06F, 0.12F, 0.2F});
        }
}
