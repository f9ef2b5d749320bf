/*
 * Works out where a fight and the armies in it stand, using directions from the fight's centre. A
 * direction starts as the side a march comes from, may be turned away from the player's other
 * fights nearby, and is rounded before it is stored in a slot. `fight_slot` later turns a stored
 * slot back into a place through `on_fight_ring`, so both steps must share that one formula.
 */
#include "game/march/fight_places.h"

namespace {

/// The free gap between two fights beside each other.
constexpr double FIGHT_CLEAR = 3.2;

constexpr Vec2 LEFT{-1, 0};

/// What the player's other fights near a place already cover.
std::vector<Vec2> taken_near(const GameState& state, Vec2 centre, double ring, Id march, std::int64_t t) {
    std::vector<Vec2> taken;
    for (const March& other : state.marches) {
        const bool fights = other.phase == MarchPhase::fight && other.fight && other.fight->end > t;
        if (!fights || other.id == march) continue;
        // Both fights reach at most `ring` + 1 from their centres when their rings are equal, so
        // beyond 2 * `ring` + 2 + `FIGHT_CLEAR` they can't crowd each other.
        if (other.fight->pos.distance(centre) > 2 * ring + FIGHT_CLEAR + 2) continue;
        taken.push_back(other.fight->pos);
        taken.push_back(rules::fight_slot(*other.fight, other.id));
    }
    return taken;
}

}  // namespace

Vec2 rules::approach_dir(const March& march, Vec2 centre) {
    constexpr double NEAR = 0.5, HERE = 0.1;
    // Walks the path from its end and skips points within 0.5 of the centre, as these give no
    // useful direction.
    for (auto p = march.path.rbegin(); p != march.path.rend(); ++p)
        if (p->distance(centre) > NEAR) return (*p - centre).normalised();
    return march.from.distance(centre) > HERE ? (march.from - centre).normalised() : LEFT;
}

Vec2 rules::spread_dir(const GameState& state, Vec2 dir, Vec2 centre, double ring, Id march, std::int64_t t) {
    constexpr double STEP = math::to_radians(15);
    const std::vector<Vec2> taken = taken_near(state, centre, ring, march, t);
    if (taken.empty()) return dir;
    Vec2 best = dir;
    double widest = -1;
    // Turns of 0, 15, -15 and so on up to 60 degrees: the first with enough room wins, so the
    // march strays as little as it can. If none has, the widest gap wins, and the smaller turn on
    // a tie.
    for (const int step : {0, 1, -1, 2, -2, 3, -3, 4, -4}) {
        const Vec2 turned = dir.rotated(step * STEP);
        const Vec2 place = on_fight_ring(centre, turned, ring);
        double gap = std::numeric_limits<double>::max();
        for (const Vec2 other : taken) gap = std::min(gap, place.distance(other));
        if (gap >= FIGHT_CLEAR) return turned;
        if (gap > widest) {
            widest = gap;
            best = turned;
        }
    }
    return best;
}

Vec2 rules::fight_slot(const Fight& fight, Id march) {
    if (fight.slots.empty()) return fight.pos;
    // Searched from the back, so the latest slot of a march counts. A march without a slot gets
    // the direction of the first one.
    const auto own = std::find_if(fight.slots.rbegin(), fight.slots.rend(),
                                  [=](const FightSlot& slot) { return slot.march == march; });
    return on_fight_ring(fight.pos, own == fight.slots.rend() ? fight.slots.front().dir : own->dir,
                         fight.ring);
}

Vec2 rules::on_fight_ring(Vec2 centre, Vec2 dir, double ring) {
    // Directions with a negative y are pushed out by up to 1 more: with a ring of 3, {0, -1} lands
    // 4 away and {0, 1} lands 3 away.
    return centre + dir * (ring + std::max(0.0, -dir.y));
}

Vec2 rules::slot_dir(Vec2 dir) {
    return {math::round(dir.x * 1000) / 1000, math::round(dir.y * 1000) / 1000};
}
