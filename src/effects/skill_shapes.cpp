#include "effects/skill_shapes.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "effects/particles.h"
#include "effects/steps.h"

void SkillShapes::closed(std::span<const Vec2> points, const Colour& colour, double width) const {
    std::vector<Vec2> line(points.begin(), points.end());
    line.push_back(points.front());
    item.draw_polyline(line, colour, width, true);
}

void SkillShapes::glow(Vec2 c, double r, const Colour& colour) const {
    draw_soft(item, c, {2 * r, 1.5 * r}, colour);
}

void SkillShapes::core(Vec2 c, double r, const Colour& colour, double at) const {
    constexpr double LASTS = 0.45, WHITE_HOT = 0.22;
    const double passed = age - at;
    if (passed < 0 || passed > LASTS) return;
    const double k = passed / LASTS;
    const Vec2 middle = c - Vec2{0, 20 * sc};
    glow(middle, r * (1 + 0.5 * k), colour.lightened(0.2F).with_alpha(alpha(0.75 * (1 - k))));
    if (passed >= WHITE_HOT) return;
    const double hot = 1 - passed / WHITE_HOT;
    glow(middle, 0.55 * r, WHITE.with_alpha(alpha(0.95 * hot)));
    glow(middle, 0.25 * r, WHITE.with_alpha(alpha(hot)));
}

void SkillShapes::disc(Vec2 c, double r, const Colour& colour) const {
    item.draw_set_transform(c, 0, {1, FLAT});
    item.draw_circle({}, r, colour);
    item.draw_set_transform({});
}

void SkillShapes::ring(Vec2 c, double r, const Colour& colour, double width) const {
    item.draw_set_transform(c, 0, {1, FLAT});
    item.draw_ring({}, r, colour, width * sc / FLAT * 0.6);
    item.draw_set_transform({});
}

void SkillShapes::area(Vec2 c, double r, const Colour& colour, double fill, double edge) const {
    if (r < 1) return;
    if (fill > 0) disc(c, r, colour.with_alpha(alpha(fill)));
    ring(c, r, colour.with_alpha(alpha(edge)), 5);
    ring(c, 0.94 * r, WHITE.with_alpha(alpha(0.4 * edge)), 2);
}

void SkillShapes::rune(Vec2 c, double r, const Colour& colour, double turned) const {
    std::array<Vec2, 6> star;
    for (int i = 0; i < 6; ++i)
        star[static_cast<std::size_t>(i)] =
            c + on_ground(turned + math::TAU * (2 * i % 5) / 5 - math::PI / 2, r);
    polyline(star, colour, 4);
    ring(c, 1.08 * r, colour, 3);
}

void SkillShapes::bolt(Vec2 from, Vec2 to, int seed, double size, double a) const {
    constexpr int PARTS = 7;
    const Vec2 way = to - from, aside = Vec2{-way.y, way.x}.normalised();
    std::array<Vec2, PARTS + 1> points{from};
    for (int i = 1; i < PARTS; ++i)
        points[static_cast<std::size_t>(i)] =
            from + way * i / PARTS + aside * ((scatter(13 * seed + i) % 50 - 25) * size);
    points.back() = to;
    item.draw_polyline(points, {0.45F, 0.7F, 1, alpha(0.5 * a)}, 12 * size, true);
    item.draw_polyline(points, {0.8F, 0.92F, 1, alpha(0.9 * a)}, 5 * size, true);
    item.draw_polyline(points, WHITE.with_alpha(alpha(a)), 2 * size, true);
}

void SkillShapes::arrow_up(Vec2 p, double s, const Colour& colour) const {
    polygon({p + Vec2{0, -s}, p + Vec2{0.8 * s, 0}, p + Vec2{0.3 * s, 0}, p + Vec2{0.3 * s, s},
             p + Vec2{-0.3 * s, s}, p + Vec2{-0.3 * s, 0}, p + Vec2{-0.8 * s, 0}},
            colour);
}

void SkillShapes::hexagon(Vec2 c, double r, const Colour& colour) const {
    std::array<Vec2, 6> corners;
    for (int i = 0; i < 6; ++i)
        corners[static_cast<std::size_t>(i)] = c + Vec2::at_angle(math::TAU * i / 6) * r;
    item.draw_colored_polygon(corners, colour);
}

void SkillShapes::feather(Vec2 c, double angle, double s, const Colour& colour) const {
    const Vec2 d = Vec2::at_angle(angle) * s, n{-d.y, d.x};
    polygon({c - d, c + n * 0.3, c + d, c - n * 0.3}, colour);
}

void SkillShapes::leaf(Vec2 c, double angle, double s, const Colour& colour) const {
    const Vec2 d = Vec2::at_angle(angle) * s, n{-d.y, d.x};
    polygon({c, c + d * 0.5 + n * 0.4, c + d, c + d * 0.5 - n * 0.4}, colour);
}

void SkillShapes::flame(Vec2 p, double height, double a) const {
    if (height < 2) return;
    const Colour layers[] = {
        {0.85F, 0.25F, 0.05F, alpha(0.8 * a)}, {1, 0.55F, 0.1F, alpha(0.9 * a)}, {1, 0.92F, 0.5F, alpha(a)}};
    for (int j = 0; j < 3; ++j) {
        const double h = height * (1 - 0.3 * j), w = 0.32 * h;
        polygon({p - Vec2{w, 0}, p + Vec2{-0.6 * w, -0.45 * h}, p - Vec2{0, h}, p + Vec2{0.6 * w, -0.45 * h},
                 p + Vec2{w, 0}, p + Vec2{0, 0.5 * w}},
                layers[j]);
    }
}

void SkillShapes::boulder(Vec2 p, double r, double turned) const {
    std::array<Vec2, 9> rim;
    for (int i = 0; i < 9; ++i) {
        const Vec2 way = Vec2::at_angle(math::TAU * i / 9);
        rim[static_cast<std::size_t>(i)] =
            p + Vec2{way.x, 0.85 * way.y} * (r * (0.85 + 0.15 * (scatter(3 * i) % 10) / 10));
    }
    item.draw_colored_polygon(rim, Colour::hex("5b5247"));
    polygon({rim[4], rim[5], rim[6], rim[7], p - Vec2{0, 0.1 * r}}, Colour::hex("8e8473"));
    circle(p + Vec2{-0.3, -0.35} * r, 0.32 * r, Colour::hex("b3a993"));
    for (int i = 0; i < 3; ++i) {
        const Vec2 way = Vec2::at_angle(turned + 2.1 * i);
        circle(p + Vec2{way.x, 0.8 * way.y} * (0.5 * r), 0.12 * r, Colour::hex("3e372f"));
    }
    closed(rim, Colour::hex("221d18"), std::max(1.5, 0.08 * r));
}

/// Seen from above, as it dives.
void SkillShapes::eagle(Vec2 p, double s, double angle) const {
    constexpr Colour BODY{0.96F, 0.98F, 1, 0.95F}, EDGE{0.35F, 0.5F, 0.75F, 0.9F};
    const double flap = 0.55 + 0.45 * std::abs(math::sin(18 * age));
    const auto at = [&](double x, double y) { return p + (Vec2{x, y} * s).rotated(angle); };
    const auto part = [&](std::span<const Vec2> outline) {
        item.draw_colored_polygon(outline, BODY);
        item.draw_polyline(outline, EDGE, 2 * s, true);
    };
    glow(p, 95 * s, {0.75F, 0.88F, 1, 0.6F});
    for (const int e : {-1, 1}) {
        const double up = e * flap;
        part(std::array{at(8, 0), at(4, -10 * up), at(-6, -30 * up), at(-14, -48 * up), at(-22, -52 * up),
                        at(-26, -44 * up), at(-30, -38 * up), at(-32, -30 * up), at(-30, -20 * up),
                        at(-16, -6 * e), at(-12, 0)});
        for (int f = 0; f < 3; ++f)
            item.draw_line(at(-14 - 5 * f, -10 * up), at(-20 - 4 * f, (8 * f - 46) * up), EDGE, 1.5 * s,
                           true);
    }
    part(std::array{at(-20, -5), at(-40, -11), at(-42, 0), at(-40, 11), at(-20, 5)});
    const std::array body{at(26, 0), at(14, -8), at(-22, -6), at(-24, 0), at(-22, 6), at(14, 8)};
    item.draw_colored_polygon(body, BODY);
    closed(body, EDGE, 2 * s);
    circle(at(24, 0), 8 * s, BODY);
    polygon({at(30, -4), at(42, 1), at(30, 4)}, Colour::hex("ffb22a"));
    circle(at(26, -3), 2 * s, {0.1F, 0.1F, 0.2F});
}

/// A running ghost. `run` turns once with each of its steps.
void SkillShapes::wolf(Vec2 p, double s, bool to_the_right, double a, double run) const {
    if (a <= 0) return;
    const Colour body{0.7F, 0.82F, 1, alpha(0.9 * a)}, edge = WHITE.with_alpha(alpha(a));
    const auto at = [&](double x, double y) { return p + Vec2{to_the_right ? x : -x, y} * s; };
    const auto part = [&](std::span<const Vec2> outline) {
        item.draw_colored_polygon(outline, body);
        item.draw_polyline(outline, edge, 1.5 * s, true);
    };
    glow(at(0, -18), 46 * s, {0.6F, 0.75F, 1, alpha(0.45 * a)});
    for (int i = 0; i < 4; ++i) {
        const double hip = 9 * i - 14;
        item.draw_line(at(hip, -12), at(hip + 7 * math::sin(run + 1.6 * i), 0), body, 4 * s, true);
    }
    item.draw_line(at(-20, -20), at(-36, 4 * math::sin(run) - 30), body, 5 * s, true);
    std::array<Vec2, 16> trunk;
    for (std::size_t i = 0; i < trunk.size(); ++i) {
        const Vec2 way = Vec2::at_angle(math::TAU * static_cast<double>(i) / trunk.size());
        trunk[i] = p + Vec2{22 * way.x, 10 * way.y - 18} * s;
    }
    item.draw_colored_polygon(trunk, body);
    closed(trunk, edge, 1.8 * s);
    const Vec2 head = at(24, -28);
    circle(head, 12 * s, body);
    item.draw_ring(head, 12 * s, edge, 1.8 * s);
    part(std::array{at(32, -32), at(48, -26), at(32, -20)});
    for (const int e : {-1, 1})
        part(std::array{at(21 + 4 * e, -36), at(24 + 4 * e, -50), at(28 + 4 * e, -36)});
    circle(at(28, -31), 2.4 * s, {1, 0.9F, 0.3F, alpha(a)});
}
