#include "game/march/chase.h"

#include "base/format.h"
#include "content/game.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/routes.h"
#include "game/march/speed.h"
#include "game/march/targets.h"
#include "kingdom/gates.h"

namespace {

/// By the reason why the target has gone.
constexpr std::array GONE{"Цель укрылась в городе · отряд возвращается",
                          "Цель укрылась в городе союзника · отряд возвращается",
                          "Цель разбита · отряд встал", "Цель исчезла с карты · отряд встал"};

bool is_chase(const GameState& state, const March& march) {
    if (march.phase != MarchPhase::out || march.kind != MarchKind::attack || !march.squads.empty())
        return false;
    const MapObject* const object = rules::obj(state, march.target);
    return march.target.is_march() || (object && object->kind == ObjectKind::roam);
}

std::int64_t chase_pause() {
    return std::max<std::int64_t>(1, math::to_int<std::int64_t>(data().game.nav.chase_s));
}

/// The shut gate through which the target has gone, if it has.
const MapObject* gate_between(const GameState& state, Vec2 here, Vec2 there, std::int64_t t) {
    const Terrain& terrain = state.kingdom->terrain();
    if (!terrain.is_ring()) return nullptr;
    const auto barrier = gates::ring_block(*state.kingdom, state.alliance, t, terrain.zones.zone_of(here),
                                           terrain.zones.zone_of(there));
    return barrier ? gates::nearest_shut(*state.kingdom, state.alliance, t, there, barrier->sub) : nullptr;
}

/// Leads a march to where its target is now. `beside` is an object at which that target works.
void turn_after(GameState& state, March& march, Vec2 there, Id beside, std::int64_t t) {
    const Vec2 here = rules::march_pos(state, march, static_cast<double>(t));
    std::vector<Id> free = rules::free_for(march.target);
    if (!beside.empty()) free.insert(free.begin(), beside);
    const Route route = rules::edge_path_to(state, rules::march_route(state, here, there, march.troops, free),
                                            march.troops, march.target);
    const double speed = rules::army_speed(state, march.troops, march.hero);
    march.path = route.points;
    march.to = there;
    march.start = t;
    march.arrive = t + rules::travel_time(state, march.path, speed, 1);
}

void go_after(GameState& state, Id id, Vec2 there, Id beside, std::int64_t t) {
    March& march = *rules::march_by_id(state, id);
    march.chase_at = t;
    if (state.mode == GameState::Mode::deciding && march.target.is_march()) {
        const Vec2 here = rules::march_pos(state, march, static_cast<double>(t));
        if (const MapObject* const gate = gate_between(state, here, there, t))
            return rules::chase_gate(state, id, gate->id, t);
    }
    turn_after(state, march, there, beside, t);
    state.touch();
}

void follow(GameState& state, Id id, Vec2 there, Id beside, std::int64_t t) {
    constexpr double MOVED = 0.6, FAR = 0.05;  // from far away, small steps of the target don't matter yet
    const March& march = *rules::march_by_id(state, id);
    if (t - march.chase_at < chase_pause() || there.distance(march.to) < MOVED) return;
    const Vec2 here = rules::march_pos(state, march, static_cast<double>(t));
    if (there.distance(march.to) >= FAR * there.distance(here)) go_after(state, id, there, beside, t);
}

/// After another player's march.
void follow_march(GameState& state, Id id, std::int64_t t) {
    const MarchTarget target = rules::march_by_id(state, id)->target;
    const std::optional<FieldMarch> prey = state.world->field_obj(state, target);
    March* const march = rules::march_by_id(state, id);
    if (!march) return;
    if (!prey) return rules::chase_lost(state, id, t);
    if (march->target_phase && march->target_phase != prey->phase) march->chase_at = 0;
    march->target_phase = prey->phase;
    if (prey->alive) return follow(state, id, prey->pos, prey->works_at, t);
    rules::chase_lost(state, id, t);
}

}  // namespace

void rules::chase(GameState& state, std::int64_t t) {
    // A client knows too late where others' armies are, and looks at other moments than its kingdom, from
    // which it hears each new way.
    if (state.mode == GameState::Mode::predicting) return;
    for (const Id id : march_ids(state)) {
        const March* const march = march_by_id(state, id);
        if (!march || !is_chase(state, *march)) continue;
        if (march->target.is_march()) {
            follow_march(state, id, t);
        } else if (const MapObject& band = *obj(state, march->target); obj_alive(band)) {
            follow(state, id, band.position_at(static_cast<double>(t)), {}, t);
        }
    }
}

std::int64_t rules::next_chase(const GameState& state, std::int64_t t) {
    const bool any =
        std::ranges::any_of(state.marches, [&](const March& march) { return is_chase(state, march); });
    return any ? t + chase_pause() : NEVER;
}

void rules::chase_on(GameState& state, Id id, const FieldMarch& prey, std::int64_t t) {
    go_after(state, id, prey.pos, prey.works_at, t);
    if (March& march = *march_by_id(state, id); march.phase == MarchPhase::srv) march.phase = MarchPhase::out;
}

void rules::chase_lost(GameState& state, Id id, std::int64_t t) {
    const March* const chasing = march_by_id(state, id);
    if (!chasing) return;
    const GoneWhy why = state.world->gone_why(MarchTarget(chasing->target), chasing->target_phase);
    March* const march = march_by_id(state, id);
    if (!march) return;
    march->target_phase.reset();
    march->chase_at = 0;
    const bool is_hidden = why == GoneWhy::home || why == GoneWhy::ally;
    if (is_hidden)
        start_return(state, *march, t);
    else
        stand(state, *march, t);
    state.world->alert(state, GONE[static_cast<std::size_t>(why)]);
    state.commit();
}

void rules::chase_gate(GameState& state, Id id, Id gate_id, std::int64_t t) {
    March* const march = march_by_id(state, id);
    const MapObject* const gate = state.kingdom->objects.find(gate_id);
    if (!march || !gate) return;
    march->target_phase.reset();
    march->chase_at = 0;
    stand(state, *march, t);
    const std::string name = gate->name.empty() ? "проход" : gate->name;
    const std::string holder = gate->tag.empty() ? "" : text::filled(" альянса [%s]", gate->tag);
    state.world->alert(state, text::filled("Цель ушла за %s%s · отряд встал", name, holder));
    state.commit();
}
