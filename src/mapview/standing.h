#pragma once

#include <span>
#include <vector>

#include "engine/item.h"

/// A picture of the scenery that stands on the ground and throws a shadow.
struct Standing {
    Texture picture;  ///< without one it is a disc of its tint
    Vec2 foot;
    Rect frame;  ///< what the picture covers around its foot; mirrored when its right lies left of its left
    Colour tint = WHITE;
    Rect shade;         ///< a soft shadow around the foot
    float dark = 0;     ///< how dark that is
    float outline = 0;  ///< the same for the shape that falls to the upper right
};

namespace standing {

/// In the way of the map's objects: a picture of that height with its middle at `at`.
Standing around(const Texture& picture, Vec2 at, double side, float shadow, const Colour& tint = WHITE);
/// One of that height, whose lower edge stands at `foot`.
Standing upright(const Texture& picture, Vec2 foot, double height, float shadow, const Colour& tint = WHITE);

/// Shadows all lie on the ground, under whatever stands near.
void draw_shadows(Item& ground, std::span<const Standing> all);
/// From the farthest to the nearest.
void draw_pictures(Item& item, std::vector<Standing>& all);

}  // namespace standing
