#include "mapview/dot.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

namespace {

constexpr int SIDE = 64, RING_SIDE = 256;

/// White where `inside(p)` says so by how many pixels; its rim is one pixel wide.
template <class Inside>
Picture painted(int side, Inside inside) {
    Picture picture(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            const double depth = math::clamp(inside(Vec2{x + 0.5, y + 0.5}), 0, 1);
            picture.at(x, y) = WHITE.with_alpha(static_cast<float>(depth)).pixel();
        }
    return picture;
}

}  // namespace

const Texture& dot() {
    // Never freed: at the end of the program the screen is gone before such a static would be.
    static const Texture& kept = *new Texture(painted(SIDE, [](Vec2 p) {
        return SIDE / 2.0 - p.distance({SIDE / 2.0, SIDE / 2.0});
    }));
    return kept;
}

/// It fills its picture, whose middle is that of the sign: see `MapBadges`.
const Texture& shield() {
    static const Texture& kept = *new Texture(painted(SIDE, [](Vec2 p) {
        constexpr double MIDDLE = SIDE / 2.0, R = SIDE / 2.3;
        const std::vector<Vec2> outline{{MIDDLE - R, MIDDLE - R},
                                        {MIDDLE + R, MIDDLE - R},
                                        {MIDDLE + R, MIDDLE + 0.2 * R},
                                        {MIDDLE, MIDDLE + 1.15 * R},
                                        {MIDDLE - R, MIDDLE + 0.2 * R}};
        double depth = 1e9;
        for (std::size_t i = 0; i < outline.size(); ++i) {
            const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
            depth = std::min(depth, (b - a).normalised().cross(p - a));
        }
        return depth;
    }));
    return kept;
}

void draw_ring(Item& item, Vec2 centre, double radius, double width, const Colour& colour) {
    // One picture for each breadth that can be told from the next.
    constexpr int BREADTHS = 24;
    static std::array<Texture, BREADTHS + 1>& rings = *new std::array<Texture, BREADTHS + 1>;
    const double outer = radius + width / 2, share = math::clamp(width / outer, 0, 1);
    // Thin ones need finer steps.
    const int breadth = std::max(1, static_cast<int>(math::round(std::sqrt(share) * BREADTHS)));
    Texture& ring = rings[static_cast<std::size_t>(breadth)];
    if (!ring) {
        constexpr double R = RING_SIDE / 2.0;
        const double hole = R * (1 - breadth * breadth / (1.0 * BREADTHS * BREADTHS));
        ring = Texture(painted(RING_SIDE, [hole](Vec2 p) {
            const double away = p.distance({R, R});
            return std::min(R - away, away - hole + 0.5);
        }));
    }
    item.draw_texture_rect(ring, Rect::around(centre, centre).grown(outer), false, colour);
}

void draw_dot(Item& item, Vec2 centre, double radius, const Colour& colour) {
    item.draw_texture_rect(dot(), Rect::around(centre, centre).grown(radius), false, colour);
}
