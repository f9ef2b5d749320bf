#include "game/march/prospects.h"

#include "content/game.h"
#include "game/city/troops.h"
#include "game/heroes/forces.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/routes.h"
#include "game/march/send_path.h"
#include "game/march/sending.h"
#include "game/march/speed.h"
#include "game/march/squads.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"

namespace {

std::string refusal_of(GameState& state, const MarchTarget& target, MarchKind kind,
                       const std::vector<Squad>& squads, bool is_rally) {
    if (is_rally) {
        std::vector<SquadOrder> orders;
        for (const Squad& squad : squads) orders.push_back({squad.hero, squad.troops});
        return rules::rally_block(state, target, orders);
    }
    const Squad squad = squads.empty() ? Squad{} : squads.front();
    return rules::march_block(state, target, squad.troops, squad.hero, kind, squad.hero2);
}

/// Per cent by which own land speeds up the way. A few steps before the own gate don't count.
int faster_by(const GameState& state, std::span<const Vec2> path) {
    constexpr double LEAST = 0.5;
    const double on_own_land = path_bonus(path, rules::territory_of(state)) * geometry::length(path);
    return on_own_land < LEAST ? 0 : math::to_int(math::round(data().game.kingdom.land_speed * 100));
}

}  // namespace

Crossings crossings_of(const GameState& state, std::span<const Vec2> way) {
    const Terrain& terrain = state.kingdom->terrain();
    Crossings crossings;
    for (std::size_t i = 1; i < way.size(); ++i) {
        const auto met = terrain.water().crossings(way[i - 1], way[i]);
        if (met.empty()) continue;
        const bool is_river = std::ranges::any_of(
            met, [&](const Water::Crossing& at) { return at.line < terrain.rivers().size(); });
        ++(is_river ? crossings.bridges : crossings.passes);
    }
    return crossings;
}

ScoutWay scout_way(GameState& state, Vec2 cell) {
    const Route way = rules::path_for(state, {}, {}, cell);
    return {static_cast<double>(rules::send_time(state, way.points, {}, {})),
            crossings_of(state, way.points).bridges > 0, way.fallback};
}

const MarchProspect& Prospects::of(GameState& state, const MarchTarget& target, MarchKind kind, Vec2 to,
                                   const std::vector<Squad>& squads, bool is_rally) {
    Question question{state.now(), target, kind, to, squads, is_rally};
    if (asked_ == question) return prospect_;
    asked_ = std::move(question);

    const Army army = rules::merge(squads);
    const HeroId hero = squads.empty() ? HeroId() : squads.front().hero;
    prospect_.soldiers = static_cast<double>(rules::troops_total(army));
    prospect_.power = rules::army_power(army);
    prospect_.load = rules::army_load(state, army, hero);
    prospect_.refusal = refusal_of(state, target, kind, squads, is_rally);
    if (gathers_at_)
        see_way(state, gathers_at_->first, gathers_at_->second, army, hero);
    else
        see_way(state, target, target.empty() ? to : rules::obj_pos(state, target, state.sys_time()), army,
                hero);
    if (prospect_.refusal.empty() && !prospect_.seconds && !is_rally) prospect_.refusal = rules::NO_PATH;
    see_fight(state, target, kind, squads);
    return prospect_;
}

void Prospects::see_way(GameState& state, const MarchTarget& target, std::optional<Vec2> there,
                        const Army& army, HeroId hero) {
    prospect_.seconds.reset();
    prospect_.faster = 0;
    prospect_.crossings = {};
    prospect_.flies = rules::army_flies(army);
    if (prospect_.soldiers <= 0 || !there) return;
    if (!way_) way_.emplace();
    const Route& route = way_->path(state, army, target, *there);
    if (route.fallback) return;
    prospect_.seconds = static_cast<double>(rules::send_time(state, route.points, army, hero));
    prospect_.faster = faster_by(state, route.points);
    if (!prospect_.flies) prospect_.crossings = crossings_of(state, route.points);

    const MapObject* const band = rules::obj(state, target);
    if (!band || band->kind != ObjectKind::roam) return;
    const std::tuple chase{state.now(), target, rules::army_speed(state, army, hero)};
    if (chased_ != chase)
        chase_seconds_ = rules::roam_chase_eta(state, *band, route.points, army, hero).seconds;
    chased_ = chase;
    prospect_.seconds = chase_seconds_;
}

void Prospects::see_fight(const GameState& state, const MarchTarget& target, MarchKind kind,
                          const std::vector<Squad>& squads) {
    if (target.is_march()) {
        const std::optional<FieldMarch> march = state.world->field_obj(state, target);
        prospect_.fight = march ? rules::fight_warn(squads, *march, kind) : FightWarning{};
        return;
    }
    const MapObject* const object = rules::obj(state, target);
    const double enemy = object ? rules::army_power(rules::obj_army(state, *object)) : 0;
    const std::tuple question{target, kind, enemy, squads};
    if (warned_ == question) return;
    warned_ = question;
    prospect_.fight = object ? rules::fight_warn(state, squads, *object, kind) : FightWarning{};
}
