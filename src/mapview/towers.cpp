#include "mapview/towers.h"

#include <algorithm>
#include <array>

namespace {

Vec2 up(double height) { return {0, -height}; }

/// Across a direction, towards the viewer.
Vec2 to_the_front(Vec2 along) {
    const Vec2 across = along.normal();
    return across.y < 0 ? -across : across;
}

}  // namespace

void Masonry::triangle(Vec2 a, Vec2 b, Vec2 c, const Colour& ca, const Colour& cb, const Colour& cc) {
    points_.insert(points_.end(), {a, b, c});
    colours_.insert(colours_.end(), {ca, cb, cc});
}

void Masonry::quad(Vec2 a, Vec2 b, Vec2 c, Vec2 d, const Colour& ca, const Colour& cb, const Colour& cc,
                   const Colour& cd) {
    triangle(a, b, c, ca, cb, cc);
    triangle(a, c, d, ca, cc, cd);
}

void Masonry::shade(Vec2 middle, Vec2 radius) {
    constexpr int PARTS = 12;
    constexpr Colour DARK{0.1F, 0.07F, 0.04F, 0.4F};
    const auto rim = [&](int i) {
        const Vec2 way = Vec2::at_angle(i * math::TAU / PARTS);
        return middle + Vec2{way.x * radius.x, way.y * radius.y};
    };
    for (int i = 0; i < PARTS; ++i)
        triangle(middle, rim(i), rim(i + 1), DARK, DARK.with_alpha(0), DARK.with_alpha(0));
}

void Masonry::box(const Box& box, double outline, int courses) {
    if (outline > 0)
        this->box({box.at + Vec2{0, outline / 2}, box.along, box.half_length + outline,
                   box.half_width + outline, box.height + 1.5 * outline,
                   Colour{0.08F, 0.06F, 0.05F, box.colour.a}});
    const Vec2 length = box.along * box.half_length, width = box.along.normal() * box.half_width;
    const std::array<Vec2, 4> foot{box.at + length + width, box.at - length + width, box.at - length - width,
                                   box.at + length - width};
    for (std::size_t i = 0; i < foot.size(); ++i) {
        const Vec2 a = foot[i], b = foot[(i + 1) % foot.size()];
        const Vec2 faces = (a.lerp(b, 0.5) - box.at).normalised();
        if (faces.y <= 0.02) continue;
        const Colour side = box.colour.darkened(0.12F + 0.3F * static_cast<float>(std::max(0.0, faces.x)))
                                .lightened(0.12F * static_cast<float>(std::max(0.0, -faces.x)));
        const Colour low = side.darkened(0.15F), high = side.lightened(0.08F);
        quad(a, b, b + up(box.height), a + up(box.height), low, low, high, high);
        const double mortar = std::max(1.5, 0.025 * box.height);
        for (int course = 1; course <= courses; ++course) {
            const Vec2 at = up(box.height * course / (courses + 1)), above = at + up(mortar);
            quad(a + at, b + at, b + above, a + above, side.darkened(0.35F));
        }
    }
    const Vec2 top = up(box.height);
    quad(foot[0] + top, foot[1] + top, foot[2] + top, foot[3] + top, box.colour.lightened(0.18F));
}

void Masonry::tower(Vec2 at, Vec2 along, double half_side, double height, const Colour& colour,
                    const Colour& flag, int flies) {
    const double s = half_side;
    box({at, along, s, s, height, colour}, 0.06 * tile_, 3);
    const Vec2 top = at + up(height), across = along.normal();
    std::array<Vec2, 4> corners;
    for (std::size_t i = 0; i < corners.size(); ++i)
        corners[i] = top + along * (i % 2 == 0 ? 0.7 * s : -0.7 * s) + across * (i < 2 ? 0.7 * s : -0.7 * s);
    std::ranges::sort(corners, {}, &Vec2::y);
    for (const Vec2 corner : corners) box({corner, along, 0.28 * s, 0.28 * s, 0.4 * s, colour}, 0.04 * tile_);

    const Vec2 pole = top + up(2.3 * s), thick{0.04 * tile_, 0};
    quad(top + up(0.4 * s) - thick, top + up(0.4 * s) + thick, pole + thick, pole - thick,
         Colour::hex("3b2812"));
    const double length = 1.5 * s * flies;
    quad(pole, pole + Vec2{length, 0.12 * s}, pole + Vec2{0.85 * length, 0.55 * s}, pole + Vec2{0, 0.75 * s},
         flag, flag.darkened(0.15F), flag.darkened(0.3F), flag.darkened(0.1F));
}

void Masonry::wall(const Wall& wall) {
    const Vec2 along = (wall.to - wall.from).normalised(), middle = wall.from.lerp(wall.to, 0.5);
    const double half_length = wall.from.distance(wall.to) / 2, h = wall.height;
    box({middle, along, half_length, wall.half_width, h, wall.colour}, 0.06 * tile_, 2);
    const Vec2 front = middle + to_the_front(along) * wall.half_width;
    if (wall.has_door) {
        const Vec2 half = along * std::min(0.55 * half_length, 0.55 * tile_);
        const Vec2 top = up(0.72 * h), peak = front + top + up(0.7 * half.length());
        constexpr Colour DARK{0.09F, 0.06F, 0.04F};
        quad(front - half, front + half, front + half + top, front - half + top, DARK);
        triangle(front - half + top, peak, front + half + top, DARK, DARK, DARK);
        const Vec2 thick = along * (0.025 * tile_);
        for (const double k : {-0.6, 0.0, 0.6})
            quad(front + half * k - thick, front + half * k + thick, front + half * k + thick + top,
                 front + half * k - thick + top, Colour::hex("4e3519"));
    }
    if (wall.banners && wall.banners->a > 0)
        for (const double k : {-0.55, 0.55}) {
            const Vec2 hangs = front + along * (half_length * k) + up(0.92 * h);
            const Vec2 half = along * (0.22 * tile_), down{0, 0.6 * h};
            const Colour low = wall.banners->darkened(0.3F);
            quad(hangs - half, hangs + half, hangs + half + down, hangs - half + down, *wall.banners,
                 *wall.banners, low, low);
        }
    const int merlons = std::max(2, static_cast<int>(2 * half_length / (0.42 * tile_)));
    for (int i = 0; i < merlons; ++i) {
        const Vec2 at = middle + along * math::lerp(-half_length, half_length, (i + 0.5) / merlons);
        box({at + (front - middle) * 0.7 + up(h), along, 0.11 * tile_, 0.35 * wall.half_width, 0.24 * tile_,
             wall.colour},
            0.03 * tile_);
    }
}
