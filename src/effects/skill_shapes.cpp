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

void SkillShapes::trail(Vec2 end, Vec2 head, const Colour& colour, double width) const {
    const Vec2 half = (head - end).normalised().normal() * (width * sc / 2);
    const Colour none = colour.with_alpha(0);
    item.draw_triangles(std::array{end, head + half, head, end, head, head - half},
                        std::array{none, none, colour, none, colour, none});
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

/// A drop whose tip sways.
void SkillShapes::flame(Vec2 p, double height, double a) const {
    if (height < 2) return;
    constexpr int PARTS = 7;
    const Colour layers[] = {
        {0.85F, 0.25F, 0.05F, alpha(0.8 * a)}, {1, 0.55F, 0.1F, alpha(0.9 * a)}, {1, 0.92F, 0.5F, alpha(a)}};
    for (int j = 0; j < 3; ++j) {
        const double h = height * (1 - 0.3 * j);
        std::array<Vec2, 2 * PARTS> rim;
        for (int i = 0; i < PARTS; ++i) {
            const double up = (i + 0.2) / (PARTS - 0.8);  // the last one is the tip
            const double half = 0.62 * h * std::sqrt(up) * (1 - up) * (1.3 - 0.3 * up);
            const Vec2 middle =
                p + Vec2{0.16 * h * up * up * math::sin(11 * age + 0.1 * p.x), 0.1 * h - up * h};
            rim[static_cast<std::size_t>(i)] = middle + Vec2{half, 0};
            rim[static_cast<std::size_t>(2 * PARTS - 1 - i)] = middle - Vec2{half, 0};
        }
        item.draw_colored_polygon(rim, layers[j]);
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
    constexpr Colour WHITE_FEATHERS{0.97F, 0.98F, 1, 0.97F}, GREY_FEATHERS{0.72F, 0.82F, 0.95F, 0.97F},
        EDGE{0.3F, 0.42F, 0.65F, 0.9F}, BEAK = Colour::hex("ffb22a");
    constexpr Vec2 WING[] = {{13, 3},   {10, 14},  {15, 30},  {9, 46},   {-4, 62},  {-8, 50},  {-17, 58},
                             {-18, 45}, {-27, 50}, {-25, 37}, {-34, 38}, {-28, 24}, {-27, 11}, {-16, 3}};
    constexpr Vec2 SHOULDER[] = {{13, 3},  {10, 14}, {15, 30},  {9, 46},
                                 {-1, 40}, {-8, 26}, {-12, 12}, {-10, 3}};
    constexpr Vec2 TAIL[] = {{-18, -4}, {-40, -13}, {-43, -5}, {-46, 0}, {-43, 5}, {-40, 13}, {-18, 4}};
    constexpr Vec2 BODY[] = {{29, 0},  {25, -6}, {12, -8}, {-8, -7}, {-24, -3},
                             {-24, 3}, {-8, 7},  {12, 8},  {25, 6}};
    const double spread = 0.8 + 0.2 * std::abs(math::sin(18 * age));
    const auto part = [&](std::span<const Vec2> outline, const Colour& feathers, double width = 1) {
        std::vector<Vec2> points;
        for (const Vec2 point : outline)
            points.push_back(p + (Vec2{point.x, point.y * width} * s).rotated(angle));
        item.draw_colored_polygon(points, feathers);
        closed(points, EDGE, 1.5 * s);
    };
    glow(p, 95 * s, {0.75F, 0.88F, 1, 0.6F});
    part(TAIL, GREY_FEATHERS);
    for (const double wing : {-spread, spread}) {
        part(WING, GREY_FEATHERS, wing);
        part(SHOULDER, WHITE_FEATHERS, wing);
    }
    part(std::array{Vec2{25, -4}, Vec2{39, 0}, Vec2{25, 4}}, BEAK);
    part(BODY, WHITE_FEATHERS);
}

/// A running ghost. `run` turns once with each of its steps.
void SkillShapes::wolf(Vec2 p, double s, bool to_the_right, double a, double run) const {
    if (a <= 0) return;
    const Colour body{0.7F, 0.82F, 1, alpha(0.9 * a)}, edge = WHITE.with_alpha(alpha(a));
    const auto at = [&](double x, double y) { return p + Vec2{to_the_right ? x : -x, y} * s; };
    glow(p - Vec2{0, 18 * s}, 46 * s, {0.6F, 0.75F, 1, alpha(0.45 * a)});
    constexpr double HIPS[] = {-21, 10, -15, 15};  // the two legs behind first
    for (int i = 0; i < 4; ++i) {
        const double step = run + 1.3 * i, swing = 12 * math::sin(step);
        const Vec2 leg[] = {at(HIPS[i], -20), at(HIPS[i] + 0.3 * swing - 3, -10),
                            at(HIPS[i] + swing, -5 * std::max(0.0, math::cos(step)))};
        item.draw_polyline(leg, i < 2 ? body.darkened(0.2F) : body, 6 * s, true);
    }
    const double wag = 3 * math::sin(run);
    const std::array outline{
        at(43, -30),        at(35, -35),        at(30, -38),  at(27, -50),  at(23, -42),  at(19, -51),
        at(15, -41),        at(8, -40),         at(0, -36),   at(-12, -33), at(-26, -33), at(-38, -41 + wag),
        at(-53, -37 + wag), at(-40, -30 + wag), at(-28, -26), at(-24, -18), at(-15, -16), at(-6, -21),
        at(4, -18),         at(14, -14),        at(22, -20),  at(30, -25),  at(40, -26)};
    item.draw_colored_polygon(outline, body);
    closed(outline, edge, 1.5 * s);
    circle(at(30, -33), 2 * s, {1, 0.85F, 0.2F, alpha(a)});
}
