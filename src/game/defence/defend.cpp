#include "game/defence/defend.h"

#include "base/format.h"
#include "base/hash.h"
#include "battle/battle_sim.h"
#include "content/game.h"
#include "content/world.h"
#include "game/city/buildings.h"
#include "game/city/troops.h"
#include "game/defence/raids.h"
#include "game/defence/wall.h"
#include "game/defence/wall_fight.h"
#include "game/heroes/forces.h"
#include "game/heroes/heroes.h"
#include "game/heroes/levels.h"
#include "game/heroes/talents.h"
#include "game/march/fight_places.h"
#include "game/march/reports.h"
#include "game/march/targets.h"
#include "nav/fight_spot.h"

namespace {

constexpr std::int64_t HOUR = 3600;

/// Raiders who find nobody still take some seconds to get in.
BattleResult walk_in(std::vector<BattleGroup> raiders) {
    constexpr int SECONDS = 10;
    BattleState battle = BattleSim::start({.groups = std::move(raiders)}, {}, {});
    while (!battle.over) BattleSim::step(battle);
    BattleResult result = BattleSim::result(std::move(battle));
    BattleFrame last = result.frames.back();
    last.extras_a = last.extras_b = {};
    while (static_cast<int>(result.frames.size()) < SECONDS) {
        last.second = static_cast<int>(result.frames.size());
        result.frames.push_back(last);
    }
    result.why = BattleEnd::empty;
    result.log.clear();
    return result;
}

/// What the raiders carry off.
Resources plunder(GameState& state, double share) {
    const double hidden =
        data().game.ai.protected_per_town_hall * rules::building_level(state, rules::TOWN_HALL);
    Resources loot;
    for (const Resource res : {Resource::food, Resource::wood, Resource::stone, Resource::gold}) {
        const double taken = math::round_down(std::max(0.0, state.resources.get(res) - hidden) * share);
        if (taken <= 0) continue;
        state.resources[res] -= taken;
        loot[res] = taken;
    }
    return loot;
}

EnemyInfo raiders_of(const GameState& state, const AiCity& city) {
    const AiCityState* const known = state.ai.find(city.id);
    return {.kind = ObjectKind::ai,
            .sub = city.id,
            .name = city.name,
            .level = city.level,
            .race = known ? known->race : AiCity{}.race,
            .commander = "Воевода гарнизона"};
}

void lose(GameState& state, const AiCity& city, Report& report) {
    const double hours = data().game.ai.player_shield_h;
    report.loot = plunder(state, city.loot_share);
    state.shield_until = report.time + math::to_int<std::int64_t>(hours * HOUR);
    if (report.loot.empty()) report.extra.push_back(rules::loot_none(state.race));
    report.extra.push_back(text::filled("Щит на %d ч", math::to_int(hours)));
}

}  // namespace

HeroId rules::defending_hero(const GameState& state) {
    for (const auto& [id, record] : state.heroes)
        if (own_hero(state, id) && !hero_busy(state, id)) return id;
    return {};
}

BattleForce rules::city_force(const GameState& state, HeroId hero) {
    BattleForce force{.groups = player_groups(state, state.troops, hero, true)};
    std::erase_if(force.groups, [](const BattleGroup& group) { return group.count < 1; });
    hero_opts(state, hero, force);
    return force;
}

void rules::settle_defenders(GameState& state, const std::vector<BattleGroup>& groups, HeroId hero,
                             Report& report) {
    Army lost;
    for (const BattleGroup& group : groups) {
        if (!group.key || group.owner) continue;
        state.troops[*group.key] = math::round(group.count);
        if (const double fell = math::round(group.initial) - math::round(group.count); fell > 0)
            lost[*group.key] += fell;
    }
    const LossSplit split = loss_split(lost, LossKind::home, talent(state, hero, Bonus::wounded));
    add_to(state.troops, split.light);
    state.troops.erase_if([](const auto& entry) { return entry.second < 1; });
    report.lost = split.heavy;
    report.wounded = split.wounded;
    report.dead_no_bed = add_wounded(state, split.wounded, LossKind::home);
    report.back_city = state.last_back_city;
    loss_fields(report, split, LossKind::home);
}

void rules::defend(GameState& state, const IncomingRaid& raid, std::int64_t t) {
    constexpr double EXP = 800;
    const AiCity* const city = data().ai_city(raid.ai);
    if (!city) return;
    if (t < state.shield_until) {
        state.toast(text::filled("Щит отразил атаку: %s", city->name));
        return;
    }
    HeroId hero = defending_hero(state);
    BattleForce defenders = city_force(state, hero);
    const bool is_empty = defenders.groups.empty();
    if (is_empty) hero = {};
    std::vector<BattleGroup> raiders = npc_groups(raid.army);
    const BattleResult result = is_empty
                                    ? walk_in(std::move(raiders))
                                    : BattleSim::fight({.groups = std::move(raiders)}, std::move(defenders),
                                                       {.seed = hash_of(raid.id.text())});
    const bool held = !is_empty && !result.att_win;

    Report report{.kind = ReportKind::defense,
                  .side = ReportSide::defense,
                  .time = t,
                  .win = held,
                  .target = city->name,
                  .hero = hero,
                  .pos = state.home_pos()};
    settle_defenders(state, result.def, hero, report);
    if (held)
        state.stats[Counter::defends] += 1;
    else
        lose(state, *city, report);
    report.title = std::string(defense_title(held, !report.loot.empty())) + city->name;

    BattleReport battle = battle_report(
        report, result, {.side = SideKey::b, .race = state.race, .enemy = raiders_of(state, *city)});
    if (is_empty)
        battle.key_moment = "В городе не было войск — набег вошёл без боя. Обучите войска, пока стоит щит.";
    battle.slots = {{.dir = slot_dir((incoming_edge(state, raid) - state.home_pos()).normalised())}};
    battle.ring = fight_spot::fight_ring(ObjectKind::player);
    battle.outer = SideKey::b;
    report.battle = std::move(battle);
    wall_hold(report, t);
    if (!held) report.extra.push_back(wall_hit(state, result.att, 0, t, report.hold_until).line());

    state.touch();
    add_report(state, std::move(report));
    // Who leads depends on orders that the kingdom may not know yet: it tells what he has learnt.
    if (!held || state.mode == GameState::Mode::predicting) return;
    // Only now, so that his new level is told after the fight has been shown.
    if (add_hero_exp(state, hero, EXP) > 0) note_new_level(state, state.reports.front());
}
