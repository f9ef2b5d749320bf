/*
 * Shows a boss's attacks as a cycle that follows from the clock alone, so nothing is kept between
 * frames. The pose and the effects on the ground use the same phase limits, which keeps the
 * picture in step with the warning and the blow. Each cycle aims at the next squad in turn.
 */
#include "effects/boss.h"

#include <algorithm>

#include "effects/particles.h"
#include "effects/steps.h"

namespace {

// Seconds from the start of a cycle. The warning shows from 1 to 2.5, and the boss draws back at
// 2, while it still shows.
constexpr double THREAT = 1, DRAWS_BACK = 2, STRIKES = 2.5;

void draw_triangle(Item& item, Vec2 a, Vec2 b, Vec2 c, const Colour& colour) {
    const Vec2 points[] = {a, b, c};
    item.draw_colored_polygon(points, colour);
}

// The pale triangle shows the whole area from the start, and a stronger one grows in it from the
// mouth until `k` = 1 fills it.
void draw_cone(Item& item, Vec2 from, Vec2 hit, double k, double pulse) {
    constexpr double BEYOND = 60, WIDE = 90;
    const Vec2 d = (hit - from).normalised(), side = Vec2{-d.y, d.x} * WIDE, far = hit + d * BEYOND;
    const Vec2 outline[] = {from, far + side, far - side, from};
    draw_triangle(item, from, far + side, far - side, {1, 0.15F, 0.05F, alpha(0.12 + 0.18 * k)});
    if (k > 0.03)
        draw_triangle(item, from, from.lerp(far + side, k), from.lerp(far - side, k),
                      {1, 0.25F, 0.05F, alpha(0.22 + 0.1 * pulse)});
    item.draw_polyline(outline, {1, 0.3F, 0.2F, 0.8F}, 3, true);
}

void draw_ground_ring(Item& item, Vec2 hit, double k, double pulse) {
    constexpr double R = 95;
    // Squashed to 0.45 of their height, the circles seem to lie on the ground. The transform has
    // to be reset afterwards, or what the item draws next would be moved and squashed too.
    item.draw_set_transform(hit + Vec2{0, 12}, 0, {1, 0.45});
    item.draw_circle({}, R, {1, 0.15F, 0.05F, alpha(0.12 + 0.12 * k)});
    item.draw_circle({}, R * k, {1, 0.25F, 0.05F, alpha(0.22 + 0.1 * pulse)});
    item.draw_ring({}, R, {1, 0.3F, 0.2F, 0.85F}, 4);
    item.draw_set_transform({});
}

}  // namespace

int boss_pose(double t) {
    // Rounding down keeps times below zero in the cycle as well: t = -1 gives 2.
    const double passed = t - std::floor(t / BOSS_CYCLE) * BOSS_CYCLE;
    return passed < DRAWS_BACK ? 0 : passed < STRIKES ? 1 : 2;
}

Vec2 dragon_mouth(double size) { return Vec2{-0.03, 0.03} * size; }

double draw_boss_hits(Item& item, Vec2 T, std::span<const BattleSquad> squads, double size, double t,
                      std::string_view sub) {
    if (squads.empty()) return 0;
    const double turn = std::floor(t / BOSS_CYCLE), passed = t - turn * BOSS_CYCLE;
    if (passed < THREAT) return 0;
    const auto count = static_cast<std::int64_t>(squads.size());
    // The second remainder keeps the index valid for negative turns: with three squads, turn -1
    // gives -1, then 2.
    const BattleSquad& squad =
        squads[static_cast<std::size_t>(((static_cast<std::int64_t>(turn) % count) + count) % count)];
    const Vec2 hit = squad.place.lerp(squad.blow, 0.35), from = T + dragon_mouth(size);
    const bool breathes = sub == "dragon";
    if (passed < STRIKES) {
        const double k = (passed - THREAT) / (STRIKES - THREAT), pulse = 0.5 + 0.5 * math::sin(14 * t);
        if (breathes)
            draw_cone(item, from, hit, k, pulse);
        else
            draw_ground_ring(item, hit, k, pulse);
        return 0;
    }
    const double fading = 1 - (passed - STRIKES) / (BOSS_CYCLE - STRIKES);
    if (breathes) draw_breath(item, from, hit, (passed - STRIKES) * 1.2);
    draw_soft(item, hit, {140, 100}, {1, 0.75F, 0.5F, alpha(0.6 * fading)});
    // The ground trembles only in the first 0.2 seconds of the strike, falling from 0.4 to 0.24.
    return fading > 0.6 ? 0.4 * fading : 0;
}

void draw_breath(Item& item, Vec2 from, Vec2 to, double age) {
    constexpr double LASTS = 1.2;
    if (age > LASTS) return;
    const double a = 1 - age / LASTS;
    // The fire reaches its target after a third of a second and then only fades.
    const Vec2 way = to - from, far = from + way * std::min(1.0, 3 * age);
    const Vec2 side = Vec2{-way.y, way.x}.normalised();
    draw_triangle(item, from, far + side * 38, far - side * 38, {1, 0.45F, 0.1F, alpha(0.55 * a)});
    draw_triangle(item, from, far + side * 18, far - side * 18, {1, 0.85F, 0.3F, alpha(0.6 * a)});
}
