#include "game/march/repath.h"

#include "content/game.h"
#include "game/march/position.h"
#include "game/march/routes.h"
#include "game/march/speed.h"
#include "kingdom/repair.h"

namespace {

double speed_of(const GameState& state, const March& march) {
    return rules::army_speed(state, march.troops, march.hero);
}

/// A new way out to a place, or to the march's target there.
void lead_out(GameState& state, March& march, Vec2 to, std::int64_t t) {
    const Vec2 from = rules::march_pos(state, march, static_cast<double>(t));
    Route route = rules::march_route(state, from, to, march.troops, rules::free_for(march.target));
    if (march.kind != MarchKind::scout)
        route = rules::edge_path_to(state, std::move(route), march.troops, march.target);
    march.path = std::move(route.points);
    march.start = march.repath_at = t;
    march.arrive = t + rules::travel_time(state, march.path, speed_of(state, march), 1);
}

void lead_home(GameState& state, March& march, std::int64_t t) {
    march.back_from = rules::march_pos(state, march, static_cast<double>(t));
    march.back_path = rules::home_path(state, march.back_from, march.troops, {}, march.id);
    march.back_start = march.repath_at = t;
    const bool is_there = march.back_path.size() < 2;
    march.back_end = is_there ? t : t + rules::travel_time(state, march.back_path, speed_of(state, march), 1);
}

}  // namespace

bool rules::repath_blocked(GameState& state, const Roadblocks& added, std::int64_t t) {
    if (added.empty()) return false;
    bool any = false;
    for (March& march : state.marches) {
        const bool is_out = march.phase == MarchPhase::out;
        if ((!is_out && march.phase != MarchPhase::back) || !march.squads.empty()) continue;
        const Id target = is_out ? march.target.object : Id();
        // Few ways are blocked at all. Only then it matters what of them still lies ahead.
        if (!added.block(is_out ? march.path : march.back_path, target)) continue;
        if (static_cast<double>(t - march.repath_at) < data().game.nav.repath_s) continue;
        if (!added.block(march_path_left(state, march, static_cast<double>(t)), target)) continue;
        if (is_out)
            lead_out(state, march, obj_pos(state, march.target, static_cast<double>(t)).value_or(march.to),
                     t);
        else
            lead_home(state, march, t);
        any = true;
    }
    if (any) state.touch();
    return any;
}

bool rules::repath_moved(GameState& state, std::span<const Id> moved, std::int64_t t) {
    bool any = false;
    for (March& march : state.marches) {
        if (march.phase != MarchPhase::out || !march.squads.empty()) continue;
        const MapObject* const target = state.kingdom->objects.find(march.target.object);
        if (!target || std::ranges::find(moved, target->id) == moved.end()) continue;
        march.to = target->at();
        lead_out(state, march, target->position_at(static_cast<double>(t)), t);
        any = true;
    }
    if (any) state.touch();
    return any;
}

std::vector<Id> rules::zone_skip(const GameState& state) {
    std::vector<Id> busy;
    for (const March& march : state.marches) switch (march.phase) {
            case MarchPhase::work:
            case MarchPhase::fight:
            case MarchPhase::fight_join:
            case MarchPhase::garrison:
            case MarchPhase::srv:
                busy.push_back(march.target.object);
                break;
            case MarchPhase::out:
            case MarchPhase::idle:
            case MarchPhase::back:
            case MarchPhase::rally:
                break;
        }
    return busy;
}

std::vector<Id> rules::fix_bridges(GameState& state) {
    Kingdom& land = *state.kingdom;
    const Vec2 home = state.home_pos();
    const repair::Busy city{home, data().game.nav.r[ObjectKind::player].value_or(4)};
    std::vector<Id> moved = repair::fix_bridges(land.objects, land.terrain(), {&city, 1}, {&home, 1});
    repath_moved(state, moved, state.now());
    return moved;
}

std::vector<Id> rules::fix_city_zone(GameState& state) {
    constexpr std::int64_t PAUSE = 30;
    Kingdom& land = *state.kingdom;
    const Vec2 home = state.home_pos();
    repair::ZoneFix fix = repair::fix_city_zone(land.objects, land.terrain(), {&home, 1}, zone_skip(state));
    state.zone_fix_at = fix.pending.empty() ? NextEvent::NEVER : state.now() + PAUSE;
    repath_moved(state, fix.moved, state.now());
    return std::move(fix.moved);
}

void rules::offer_city_zone(const GameState& state, NextEvent& next) {
    next.offer(state.zone_fix_at,
               [](GameState& player, std::size_t, std::int64_t) { fix_city_zone(player); });
}
