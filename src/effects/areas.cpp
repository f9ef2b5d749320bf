/*
 * Draws the skills that act on a stretch of ground, and tells whom they hit and for how much. Each
 * of the three public functions starts from `live_areas`, which picks the events that still act at
 * the second of the view, so ground, light and numbers belong to the same skills. Nothing is kept
 * between calls: age and strength follow from the view's time alone. `each_hit` turns the targets
 * of an event into places on the screen.
 */
#include "effects/areas.h"

#include <algorithm>

#include "battle/battle_sim.h"
#include "effects/particles.h"
#include "effects/skill_fx.h"
#include "effects/steps.h"

namespace {

// Further areas would cover each other and the soldiers.
constexpr std::size_t AREA_MAX = 4;

Colour colour_of(std::string_view skill) {
    constexpr Colour DMG = Colour::hex("ff7a2a"), DOT = Colour::hex("e0402a"), STUN = Colour::hex("6ad06a"),
                     HEAL = Colour::hex("9cf0a0"), SHIELD = Colour::hex("7ac8ff"),
                     VULN = Colour::hex("b070ff");
    const SkillEffect* const effect = SkillFx::effect(skill);
    // A skill without a known effect counts as a burst and gets the colour of damage.
    switch (effect ? effect->kind : SkillKind::burst) {
        case SkillKind::dot:
            return DOT;
        case SkillKind::stun:
            return STUN;
        case SkillKind::heal:
            return HEAL;
        case SkillKind::shield:
        case SkillKind::fortify:
            return SHIELD;
        case SkillKind::armor_break:
            return VULN;
        default:
            return DMG;
    }
}

/// An area skill that still acts.
struct Live {
    // Points into the view's events, so a `Live` mustn't outlast the view.
    const BattleEvent* event;
    double age;
    float alpha;
    Colour colour;
};

std::vector<Live> live_areas(const BattleView& view) {
    std::vector<Live> live;
    for (const BattleEvent& event : view.events) {
        if (!event.area) continue;
        // Even a skill that acts for an instant is seen for 0.6 seconds.
        const double age = view.sec - event.second,
                     life = std::max(0.6, static_cast<double>(event.area->seconds));
        if (age < 0 || age > life) continue;
        // Fades in over 0.15 seconds and out over the last 0.4. One of 2 seconds is at half
        // strength at 0.075 and again at 1.8. The colour waits until it is known which areas stay.
        live.push_back({&event, age, alpha(share(age / 0.15) * share((life - age) / 0.4)), {}});
    }
    // Drops from the front, so the last four in the order of events remain.
    if (live.size() > AREA_MAX) live.erase(live.begin(), live.end() - AREA_MAX);
    for (Live& one : live) one.colour = colour_of(one.event->name);
    return live;
}

/// The outline of a circle, or of a fan that points from `c` to `to`.
std::vector<Vec2> outline(const BattleEventArea& area, Vec2 centre, double r) {
    std::vector<Vec2> points;
    // A fan without a target to point at becomes a circle.
    if (area.shape == AreaShape::fan && area.towards) {
        constexpr int RIM = 16;
        // To each side, so the fan spans 120 degrees and its 16 rim points lie 8 degrees apart.
        constexpr double HALF = math::PI / 3;
        const Vec2 way = *area.towards - area.centre;
        // A target on the centre itself gives no direction; the angle is then 0.
        const double angle = way.length() < 0.001 ? 0 : way.angle();
        points.push_back(centre);
        for (int i = 0; i < RIM; ++i)
            points.push_back(centre + Vec2::at_angle(angle - HALF + 2 * HALF * i / (RIM - 1)) * r);
        return points;
    }
    // The first point isn't repeated at the end; whoever needs a closed line has to add it.
    constexpr int POINTS = 32;
    for (int i = 0; i < POINTS; ++i) points.push_back(centre + Vec2::at_angle(math::TAU * i / POINTS) * r);
    return points;
}

/// Unbroken around the player's own.
void draw_outline(Item& item, const std::vector<Vec2>& points, const Colour& colour, double width, bool own) {
    if (own) {
        std::vector<Vec2> closed = points;
        closed.push_back(points.front());
        return item.draw_polyline(closed, colour, width, true);
    }
    // Each second edge is left out, which makes dashes. A fan has 17 points, so the last dash runs
    // from point 16 back to 0 and both straight sides are drawn; without the remainder it would
    // read past the end.
    for (std::size_t i = 0; i < points.size(); i += 2)
        item.draw_line(points[i], points[(i + 1) % points.size()], colour, width, true);
}

/// Whom it has hit, and what that has cost or brought each.
template <class Visit>
void each_hit(const Live& one, Vec2 T, const BattleView& view, Visit visit) {
    // Values are scaled by the fallen per point of damage: with a value of 200 and 50 killed, a
    // target that took 80 is told as 20. Healing, and damage without a count of the fallen, stays
    // as it is.
    const BattleEvent& event = *one.event;
    // Of damage it tells the soldiers who fell.
    const double k = event.killed && !event.heal && event.value > 0 ? *event.killed / event.value : 1;
    // Targets whose number isn't in the view are passed over.
    for (const auto& [unit, value] : event.area->targets)
        if (unit >= 0 && unit < std::ssize(view.units))
            visit(T + view.units[static_cast<std::size_t>(unit)] * view.tile, value * k);
}

}  // namespace

void draw_areas(Item& item, Vec2 T, const BattleView& view, double px) {
    for (const Live& one : live_areas(view)) {
        const BattleEventArea& area = *one.event->area;
        // The player's side is `a` or `b` depending on the view, so the two comparisons have to
        // agree.
        const bool own = (side_of(view, *one.event) == SideKey::a) == view.mine_outer;
        // Wider by a unit's radius, so that soldiers touched at the edge stand inside the line.
        const std::vector<Vec2> points =
            outline(area, T + area.centre * view.tile, (area.radius + BattleSim::UNIT_R) * view.tile);
        item.draw_colored_polygon(points, one.colour.with_alpha(0.22F * one.alpha));
        draw_outline(item, points, one.colour.with_alpha(0.85F * one.alpha), 3 * px, own);
    }
}

void draw_area_hits(Item& item, Vec2 T, const BattleView& view, double px) {
    constexpr double LASTS = 0.5;
    constexpr int MOST = 3;
    for (const Live& one : live_areas(view)) {
        if (one.age >= LASTS) continue;
        int drawn = 0;
        each_hit(one, T, view, [&](Vec2 p, double) {
            // Ends this visit only; the others still come but draw nothing.
            if (++drawn > MOST) return;
            draw_soft(item, p, Vec2{120, 80} * px,
                      one.colour.lightened(0.4F).with_alpha(alpha(0.55 * (1 - one.age / LASTS))));
        });
    }
}

std::vector<BattleSigns::Hit> area_hits(Vec2 T, const BattleView& view) {
    std::vector<BattleSigns::Hit> hits;
    for (const Live& one : live_areas(view)) {
        // Full for the first second, then gone by 1.6: at an age of 1.3 it is one half.
        const double seen = share(1 - (one.age - 1) / 0.6);
        if (seen <= 0) continue;
        const bool heals = one.event->heal;
        each_hit(one, T, view, [&](Vec2 p, double value) {
            // Less than one soldier or point isn't worth a number.
            if (value < 1) return;
            hits.push_back(
                {.p = p,
                 .age = one.age,
                 .number = (heals ? "+" : "−") + BattleSim::fmt(value),
                 .colour = (heals ? HEAL_GREEN : one.colour.lightened(0.3F)).with_alpha(alpha(seen))});
        });
    }
    return hits;
}
