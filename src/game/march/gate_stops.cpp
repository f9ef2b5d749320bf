/*
 * Halts outbound marches whose remaining way leads through a gate that is shut to the player.
 * `gate_shut_check` first compares a hash of the gates' situation with the one kept in
 * `state.gates_seen`, and looks at marches only when it differs. For each march that can be
 * stopped it takes the way still ahead, finds the nearest shut gate with `gate_cross`, and
 * shortens the way to end just before it. The march then either stands at once or becomes a plain
 * move to that point, and the player gets an alert.
 */
#include "game/march/gate_stops.h"

#include "base/format.h"
#include "base/hash.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/speed.h"
#include "kingdom/gates.h"

namespace {

/// Whom the gates let through, as one number: while it stays, no march has to stop.
std::uint32_t situation(const GameState& state, std::int64_t t) {
    std::uint32_t sum = hash_of(state.alliance.text(), static_cast<int>(gates::throne_open(t)));
    for (const MapObject* const gate : state.kingdom->objects.of(ObjectKind::gate))
        sum = hash_of(sum, gate->alliance.text());
    return sum;
}

// Only a single army on its way out is stopped. Those going home, made of squads, belonging to a
// rally or scouting pass on.
bool stops_at_gates(const March& march) {
    return march.phase == MarchPhase::out && march.squads.empty() && march.rally.empty() &&
           !is_rally(march.kind) && march.kind != MarchKind::scout;
}

struct GateAhead {
    const MapObject* gate = nullptr;
    rules::GateCross cross;
};

/// The first shut gate on the rest of a march's way.
std::optional<GateAhead> gate_ahead(const GameState& state, const March& march, std::span<const Vec2> way,
                                    std::span<const MapObject* const> shut) {
    std::optional<GateAhead> first;
    for (const MapObject* const gate : shut) {
        const double radius = gates::cfg(gates::kind_of(*gate)).nav_r;
        // A gate that is itself the target does not block its march, nor does one whose circle the
        // march is already in.
        if (march.target == MarchTarget(gate->id) || gate->at().distance(way.front()) <= radius) continue;
        const auto cross = rules::gate_cross(way, gate->at(), radius, state.kingdom->terrain().zones);
        // Pairs compare by leg first, so 0.9 along leg 0 comes before 0.1 along leg 1.
        const auto place = [](const rules::GateCross& c) { return std::pair(c.leg, c.along); };
        if (cross && (!first || place(*cross) < place(first->cross))) first = GateAhead{gate, *cross};
    }
    return first;
}

/// A way without its last part.
std::vector<Vec2> cut_end(std::vector<Vec2> way, double length) {
    // Drops whole legs from the end until the rest of `length` fits within one. With legs of 5 and
    // 0.4 and a length of 1, the last leg goes and the first is cut by 0.6, to 4.4. A way no
    // longer than `length` shrinks to its first point.
    while (way.size() > 1) {
        const Vec2 before = way[way.size() - 2];
        const double leg = before.distance(way.back());
        if (leg > length) {
            way.back() = way.back().lerp(before, length / leg);
            break;
        }
        length -= leg;
        way.pop_back();
    }
    return way;
}

std::string stop_text(const MapObject& gate, bool at_once) {
    const GateKind kind = gates::kind_of(gate);
    const std::string& name = gates::cfg(kind).name;
    return text::filled("%s закрыт%s для вас · отряд %s у прохода", name.empty() ? "Проход" : name,
                        kind == GateKind::bridge2 ? "а" : "ы", at_once ? "встал" : "встанет");
}

/// Lets a march go on to a place before the gate, or stand at once where it is there already.
std::string stop_before(GameState& state, March& march, std::vector<Vec2> way, const GateAhead& ahead,
                        std::int64_t t) {
    constexpr double STOP_BACK = 1, NEAR = 0.3;
    // Keeps the points up to the start of the crossed leg, then ends the way where it enters the
    // circle.
    way.resize(ahead.cross.leg + 1);
    way.push_back(ahead.cross.at);
    way = cut_end(std::move(way), STOP_BACK);
    march.target_phase.reset();
    march.chase_at = 0;
    // `cut_end` may leave a single point, which means that there is no room left to move.
    const bool at_once = way.size() < 2 || way.front().distance(way.back()) < NEAR;
    if (at_once) {
        rules::stand(state, march, t);
    } else {
        march.kind = MarchKind::move;
        march.target = {};
        march.to = way.back();
        march.start = t;
        march.arrive =
            t + rules::travel_time(state, way, rules::army_speed(state, march.troops, march.hero), 1);
        march.path = std::move(way);
    }
    return stop_text(*ahead.gate, at_once);
}

}  // namespace

int rules::gate_shut_check(GameState& state, std::int64_t t) {
    const auto& all = state.kingdom->objects.of(ObjectKind::gate);
    if (state.marches.empty() || all.empty()) return 0;
    const std::uint32_t now = situation(state, t);
    // The new value is stored even if no march has to stop. The return above leaves it alone, so a
    // change that happens while there are no marches is still noticed later.
    if (std::exchange(state.gates_seen, now) == now) return 0;
    int stopped = 0;
    for (const Id id : march_ids(state)) {
        March* const march = march_by_id(state, id);
        if (!march || !stops_at_gates(*march)) continue;
        std::vector<const MapObject*> shut;
        std::ranges::copy_if(all, std::back_inserter(shut), [&](const MapObject* gate) {
            return !gates::open_for(*state.kingdom, *gate, state.alliance, t);
        });
        std::vector<Vec2> way = march_path_left(state, *march, static_cast<double>(t));
        // `gate_ahead` reads the first point, so a way without a leg must not reach it.
        const auto ahead = way.size() < 2 ? std::nullopt : gate_ahead(state, *march, way, shut);
        if (!ahead) continue;
        // `ahead->cross.leg` is an index into this very `way`, so the way must be handed over
        // unchanged.
        const std::string text = stop_before(state, *march, std::move(way), *ahead, t);
        ++stopped;
        state.world->alert(state, text);
    }
    if (stopped > 0) state.commit();
    return stopped;
}

// Touching the circle is not enough: the way must also come out in another zone than the one where
// it entered.
std::optional<rules::GateCross> rules::gate_cross(std::span<const Vec2> way, Vec2 gate, double radius,
                                                  const Zones& zones) {
    constexpr double BEYOND = 0.5;
    for (std::size_t leg = 0; leg + 1 < way.size(); ++leg) {
        const Vec2 from = way[leg], along = way[leg + 1] - from;
        if (geometry::segment_distance(gate, from, way[leg + 1]) > radius) continue;
        const double a = along.length_squared();
        const double b = 2 * (from - gate).dot(along);
        const double d = b * b - 4 * a * ((from - gate).length_squared() - radius * radius);
        // The smaller root of the quadratic for the distance to the gate is the entry. From (0,0)
        // to (10,0), with a gate at (5,0) and radius 3, a = 100, b = -100, d = 3600, so `enter` is
        // 0.2 and the entry (2,0). A start within the circle gives a negative root, clamped to 0;
        // a leg of almost no length gives 0 without dividing.
        const double enter = a < 1e-9 || d < 0 ? 0 : math::clamp((-b - std::sqrt(d)) / (2 * a), 0, 1);
        const GateCross cross{leg, enter, from + along * enter};
        // Only the points of the way are tested, from the end of this leg on. If none lies clear
        // of the circle, the way ends at the gate and does not cross it.
        const auto behind = std::find_if(way.begin() + static_cast<std::ptrdiff_t>(leg) + 1, way.end(),
                                         [&](Vec2 p) { return p.distance(gate) > radius + BEYOND; });
        if (behind != way.end() && zones.zone_of(*behind) != zones.zone_of(cross.at)) return cross;
    }
    return std::nullopt;
}
