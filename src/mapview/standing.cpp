#include "mapview/standing.h"

#include <algorithm>

#include "kit/gfx_textures.h"

namespace {

constexpr Colour SHADE{0, 0.03F, 0.02F};
/// Where a shadow falls: up and to the right of what stands.
constexpr Vec2 FALLS{-0.75, 0.42};

}  // namespace

Standing standing::around(const Texture& picture, Vec2 at, double side, float shadow, const Colour& tint) {
    const double breadth = picture ? side * picture.width() / std::max(1, picture.height()) : side;
    return {.picture = picture,
            .foot = at + Vec2{0, 0.36 * side},
            .frame = {-0.5 * breadth, -0.86 * side, 0.5 * breadth, 0.14 * side},
            .tint = tint,
            .shade = {-0.42 * breadth, -0.12 * side, 0.42 * breadth, 0.12 * side},
            .dark = 0.9F * shadow,
            .outline = shadow};
}

Standing standing::upright(const Texture& picture, Vec2 foot, double height, float shadow,
                           const Colour& tint) {
    const double half = height * picture.width() / std::max(1, picture.height()) / 2;
    return {.picture = picture,
            .foot = foot,
            .frame = {-half, -height, half, 0},
            .tint = tint,
            .shade = {-1.2 * half, -0.05 * height, 1.2 * half, 0.07 * height},
            .dark = 0.9F * shadow,
            .outline = shadow};
}

void standing::draw_shadows(Item& ground, std::span<const Standing> all) {
    const Texture soft = Gfx::soft();
    for (const Standing& one : all)
        if (one.dark > 0)
            ground.draw_texture_rect(soft, one.shade.moved(one.foot), false, SHADE.with_alpha(one.dark));
    for (const Standing& one : all) {
        if (one.outline <= 0 || !one.picture) continue;
        ground.draw_set_transform_matrix({{1, 0}, FALLS, one.foot});
        ground.draw_texture_rect(one.picture, one.frame, false, SHADE.with_alpha(one.outline));
    }
    ground.draw_set_transform({});
}

void standing::draw_pictures(Item& item, std::vector<Standing>& all) {
    std::ranges::stable_sort(all, {}, [](const Standing& one) { return one.foot.y; });
    for (const Standing& one : all) {
        const Rect frame = one.frame.moved(one.foot);
        if (one.picture)
            item.draw_texture_rect(one.picture, frame, false, one.tint);
        else
            item.draw_circle(frame.center(), 0.35 * frame.height(), one.tint);
    }
}
