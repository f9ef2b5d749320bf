/*
 * Moves marches through the parts of their life that need no order from the player.
 * `offer_marches` looks at every march and offers the next event with its time, handler and place
 * in the list; the handler then starts a fight, gathering, a search or a stand, asks the world, or
 * brings the army home. A place holds only for that event, so the handlers pass ids on to code
 * that may change the list. A march whose wait can never end is sent home instead of hanging
 * forever. When predicting for a server, doubtful outcomes are left waiting.
 */
#include "game/march/arrivals.h"

#include "base/format.h"
#include "game/city/resources.h"
#include "game/city/sight.h"
#include "game/city/troops.h"
#include "game/march/fights.h"
#include "game/march/gathering.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/scouts.h"
#include "game/march/targets.h"
#include "game/untold.h"
#include "kingdom/kingdom.h"

namespace {

/// What comes of an arrival is decided elsewhere. Meanwhile the march waits: on a kingdom's client for the
/// server's next state, otherwise for the world's answer. What that leaves waiting goes home.
template <class Ask>
void let_world_decide(GameState& state, Id id, std::int64_t t, Ask ask) {
    // Set before the mode is checked, so that the march waits in both cases and is not offered as
    // an arrival again.
    rules::march_by_id(state, id)->phase = MarchPhase::srv;
    if (state.mode == GameState::Mode::predicting) return;
    ask(*state.world);
    // Looked up anew, because the world's answer may have removed the march or moved it in the
    // list. Only one still in the waiting phase is turned back; any other phase means that the
    // answer has dealt with it.
    March* const march = rules::march_by_id(state, id);
    if (march && march->phase == MarchPhase::srv) rules::start_return(state, *march, t);
}

// Expects a living object. Each kind either returns with its own action or breaks out of the
// switch, and then the march simply stands where it is.
void arrive_at(GameState& state, Id id, const MapObject& object, std::int64_t t) {
    const Id target = object.id;
    switch (object.kind) {
        case ObjectKind::camp:
        case ObjectKind::roam:
            return rules::begin_fight(state, id, target, t, AfterFight::camp);
        case ObjectKind::ai:
        case ObjectKind::boss:
            return rules::begin_fight(state, id, target, t, AfterFight::home);
        case ObjectKind::shrine:
            // A shrine that the player's own camp already holds is not fought for; the army stops
            // beside it.
            if (object.owner == state.war_camp) break;
            return rules::begin_fight(state, id, target, t, AfterFight::home);
        case ObjectKind::mana:
            // Guards must be beaten first, and gathering follows the fight; without any it starts
            // at once.
            if (object.guard) return rules::begin_fight(state, id, target, t, AfterFight::gather);
            return rules::start_gather(state, id, target, t);
        case ObjectKind::node:
            return rules::start_gather(state, id, target, t);
        case ObjectKind::ruins:
            return rules::start_search(state, id, t);
        case ObjectKind::player:
            return let_world_decide(state, id, t,
                                    [&](World& world) { world.arrive_player(state, id, target, t); });
        case ObjectKind::flag:
            return let_world_decide(state, id, t,
                                    [&](World& world) { world.arrive_flag(state, id, target, t); });
        case ObjectKind::afort:  // only armies of several players take these
        case ObjectKind::gate:
        case ObjectKind::holy:
        case ObjectKind::fort:
        case ObjectKind::march:
        case ObjectKind::plot:
            break;
    }
    rules::stand(state, *rules::march_by_id(state, id), t);
}

// The order of the checks counts. Scouts are handled before any fog is opened, save those sent to
// a player, who go on to the world's decision. Marches after another march, to a rally or to a
// bare cell are settled before the target object is needed, as they may have none.
void arrive(GameState& state, std::size_t place, std::int64_t t) {
    March& march = state.marches[place];
    const Id id = march.id;
    const MapObject* const object = rules::obj(state, march.target);
    const bool to_player = object && object->kind == ObjectKind::player;
    if (march.kind == MarchKind::scout && !to_player) return rules::arrive_scouts(state, id, t);
    rules::reveal_path(state, march);
    if (march.target.is_march())
        return let_world_decide(state, id, t, [&](World& world) { world.arrive_field(state, id, t); });
    if (march.kind == MarchKind::rally_go)
        return let_world_decide(state, id, t, [&](World& world) { world.arrive_rally(state, id, t); });
    if (march.kind == MarchKind::move) {
        // Copied first, so that the message names the cell reached whatever `stand` does to the
        // march.
        const Vec2 cell = march.to;
        rules::stand(state, march, t);
        return state.toast(
            text::filled("Отряд встал на клетке %d, %d", math::to_int(cell.x), math::to_int(cell.y)));
    }
    if (object && rules::obj_alive(*object)) return arrive_at(state, id, *object, t);
    // The target may exist on the server though this client lacks it, so the march waits for the
    // next state. The empty function is never called, since predicting returns before asking.
    if (!object && state.mode == GameState::Mode::predicting)  // he may not see it
        return let_world_decide(state, id, t, [](World&) {});
    rules::stand(state, march, t);
    state.toast("Цель пропала — отряд стоит на месте");
}

// Events carry a place in the list, while the rules for work take an id; this only translates.
void finish_work(GameState& state, std::size_t place, std::int64_t t) {
    rules::end_work(state, state.marches[place].id, t);
}

void turn_home(GameState& state, std::size_t place, std::int64_t t) {
    rules::start_return(state, state.marches[place], t);
}

// Scouts and market carts have their own words, whatever they carry. For the others an empty
// resource line means that there is no loot to name.
std::string welcome(const GameState& state, const March& march) {
    if (march.kind == MarchKind::scout) return "Разведчики вернулись";
    if (march.kind == MarchKind::cart) return state.bw("Повозка рынка вернулась");
    const std::string loot = data().res_line(march.cargo);
    return loot.empty() ? "Отряд вернулся в город" : text::filled("Отряд вернулся с добычей: %s", loot);
}

// The march is moved out and erased before anything else, so the world is told of one that is no
// longer in the list. Its troops and cargo are read from the local copy; `place` now points at the
// next march, if any, and must not be used again.
void come_home(GameState& state, std::size_t place, std::int64_t /*t*/) {
    const March march = std::move(state.marches[place]);
    state.marches.erase(state.marches.begin() + static_cast<std::ptrdiff_t>(place));
    rules::add_to(state.troops, march.troops);
    rules::add_res(state, march.cargo);
    state.world->march_gone(state, march.id);
    state.toast(welcome(state, march));
}

/// Whether nothing will ever call a march home, since the fight or the answer for which it waits is not
/// there.
bool is_stranded(const GameState& state, const March& march) {
    // What a client lacks its kingdom still has.
    if (state.mode == GameState::Mode::predicting) return false;
    // Every phase is listed without a default, so the compiler can warn when a new one has not
    // been thought of here.
    switch (march.phase) {
        case MarchPhase::fight:
            return !march.fight;
        case MarchPhase::fight_join: {
            // In a battle in the field it helps another player.
            if (!march.field_join.empty() && !state.is_offline()) return false;
            // A helper depends on its host's fight: if the host is gone or has left that phase,
            // nothing would release the helper.
            const March* const host = rules::march_by_id(state, march.fight_host);
            return !host || host->phase != MarchPhase::fight;
        }
        // `let_world_decide` already sends home what its world left unanswered, so outside of
        // prediction no answer is still to come for a march found like this.
        case MarchPhase::srv:
            return true;
        case MarchPhase::rally:
            return state.is_offline();
        case MarchPhase::out:
        case MarchPhase::idle:
        case MarchPhase::work:
        case MarchPhase::back:
        case MarchPhase::garrison:
            break;
    }
    return false;
}

}  // namespace

void rules::offer_marches(const GameState& state, NextEvent& next) {
    // Fights first: who arrives in the second in which one ends finds the enemy beaten, and wins no second
    // prize.
    for (std::size_t i = 0; i < state.marches.size(); ++i) {
        // Battles in the field are not offered here. A march in the fight phase without a fight is
        // skipped too, but the second loop finds it stranded.
        const March& march = state.marches[i];
        if (march.phase == MarchPhase::fight && march.fight && !march.fight->field_battle)
            offer_fight(state, i, next);
    }
    for (std::size_t i = 0; i < state.marches.size(); ++i) {
        const March& march = state.marches[i];
        // Offered at the last second seen, so it is due at once and not at some later time of its
        // own.
        if (is_stranded(state, march)) next.offer(state.last_seen, turn_home, i);
        if (march.phase == MarchPhase::out && !rules::is_untold(state, march.start))
            next.offer(march.arrive, arrive, i);
        if (march.phase == MarchPhase::work) next.offer(march.work_end, finish_work, i);
        if (march.phase == MarchPhase::back && !rules::is_untold(state, march.back_start))
            next.offer(march.back_end, come_home, i);
    }
}

// Reveals circles at evenly spaced points along the path, or along the straight line when the
// march has no path.
void rules::reveal_path(GameState& state, const March& march) {
    constexpr double STEP = 4, RADIUS = 3;
    if (state.mode == GameState::Mode::predicting) return;  // his army may have taken another way
    const std::vector<Vec2> way = march.path.empty() ? std::vector{march.from, march.to} : march.path;
    const double length = geometry::length(way);
    // One step more than the length needs, so it is never 0 and the division below holds. A way of
    // length 8 gives 3 steps and 4 points, at 0, 2.67, 5.33 and 8; a way of length 0 opens its one
    // spot twice. With gaps smaller than the radius no fog stays between the points.
    const int steps = math::to_int(length / STEP) + 1;
    for (int i = 0; i <= steps; ++i) reveal(state, geometry::point_along(way, length * i / steps), RADIUS);
}
