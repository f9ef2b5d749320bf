/*
 * Draws dust, sparks and flames without keeping a single particle: each call works out from the
 * clock and the seed where they are now. fraction gives each its age within a cycle, and scatter
 * turns its index and the seed into its place.
 */
#include "effects/particles.h"

#include <algorithm>
#include <array>

#include "effects/steps.h"
#include "kit/gfx_textures.h"

namespace {

/// They fly up in a fan and fall, from yellow to red: too many for smooth edges, and too quick to need them.
void draw_streaks(Item& item, Vec2 origin, double phase, double k, int number) {
    constexpr double FALLS = 200, TAIL = 0.05;
    // `k` runs from 0 to 1 over the visible life, which takes green from 0.88 to 0.48 and the
    // opacity from 1 to 0.2.
    const Colour colour{1, alpha(0.88 - 0.4 * k), alpha(0.45 - 0.3 * k), alpha(1 - 0.8 * k)};
    for (int j = 0; j < 5; ++j) {
        // The five leave half a radian apart around straight up; bits of the number turn each a
        // little and vary its speed.
        const double angle = -math::PI / 2 + (j - 2) * 0.5 + (number >> (j + 3)) % 10 * 0.04;
        const Vec2 way = Vec2::at_angle(angle) * (60 + (number >> j) % 40);
        const auto at = [&](double ph) { return origin + way * ph + Vec2{0, FALLS * ph * ph}; };
        item.draw_line(at(std::max(0.0, phase - TAIL)), at(phase), colour, 2.2);
    }
}

/// A drop with its tip up.
void draw_drop(Item& item, Vec2 c, double height, const Colour& colour) {
    constexpr int RIM = 13;
    std::array<Vec2, RIM + 1> points;
    // The half circle below `c`, since y grows downwards. Its radius of 0.32 and the tip 0.68
    // above add up to `height`.
    for (int i = 0; i < RIM; ++i)
        points[static_cast<std::size_t>(i)] = c + Vec2::at_angle(math::PI * i / (RIM - 1)) * (0.32 * height);
    points.back() = c - Vec2{0, 0.68 * height};
    item.draw_colored_polygon(points, colour);
}

}  // namespace

void draw_soft(Item& item, const Rect& area, const Colour& colour) {
    item.draw_texture_rect(Gfx::soft(), area, false, colour);
}

void draw_dust(Item& item, Vec2 c, double t, int seed) {
    for (int i = 0; i < 5; ++i) {
        // Five clouds a fifth of a cycle apart. The sine makes each invisible when it starts over
        // at the bottom.
        const double phase = fraction(0.32 * t + 0.2 * i);
        const int number = scatter(31 * i + 7 + 13 * seed);
        const Vec2 at = c + Vec2{number % 60 - 30.0, 12 - 34 * phase + (number >> 8) % 12};
        const double r = 16 + 34 * phase;
        draw_soft(item, at, {2 * r, 1.4 * r},
                  {0.66F, 0.58F, 0.45F, alpha(0.45 * math::sin(math::PI * phase))});
    }
}

void draw_sparks(Item& item, Vec2 c, double t, int seed) {
    constexpr double SEEN = 0.45, FLASH = 0.12;
    for (int i = 0; i < 4; ++i) {
        const double turns = 1.15 * t + 0.25 * i + 0.07 * seed, phase = fraction(turns);
        if (phase > SEEN) continue;
        // The count of finished cycles goes into the number, so each burst breaks out at a new
        // spot.
        const int turn = math::to_int(std::floor(turns));
        const int number = scatter(13 * i + 7 * seed + 101 * turn);
        const Vec2 origin = c + Vec2{number % 40 - 20.0, -22.0 + (number >> 6) % 20};
        if (phase < FLASH) {
            const double flash = 1 - phase / FLASH;
            draw_soft(item, origin, {52, 52}, {1, 0.88F, 0.55F, alpha(0.85 * flash)});
            item.draw_circle(origin, 4 * flash + 1, {1, 1, 0.9F, alpha(0.9 * flash)});
        }
        draw_streaks(item, origin, phase, phase / SEEN, number);
    }
}

void draw_flame_sign(Item& item, Vec2 c, double height, float alpha) {
    // The dark rim goes first, since the smaller drops are painted over it.
    draw_drop(item, c, 1.25 * height, {0.15F, 0.04F, 0, 0.9F * alpha});
    draw_drop(item, c, height, Colour::hex("ff9a3a", alpha));
    draw_drop(item, c, 0.55 * height, {1, 0.92F, 0.45F, alpha});
}
