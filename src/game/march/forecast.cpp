/*
 * Prepares battles against objects on the map and tells how they are likely to go. `fight_setup`
 * builds both armies and the options, for real fights as well as for forecasts. `fight_warn` first
 * compares plain army power; only if the order can lead to a fight does it ask `fight_forecast`,
 * which plays the battle several times and counts the wins. The share of wins, or the power alone
 * when there is no forecast, sets the warning level. `enemy_info` separately gathers how the enemy
 * is presented.
 */
#include "game/march/forecast.h"

#include <numeric>

#include "base/format.h"
#include "base/hash.h"
#include "content/game.h"
#include "content/object_traits.h"
#include "content/world.h"
#include "game/city/troops.h"
#include "game/heroes/forces.h"
#include "game/march/fight_places.h"
#include "game/march/forecast_log.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "nav/fight_spot.h"

namespace {

// A boss that has been hurt enters with the health it has left, otherwise with its full health.
// For an unknown `sub` the setup stays as it was, with no defenders.
void add_behemoth(FightSetup& setup, const MapObject& object) {
    const Behemoth* const behemoth = data().behemoth(object.sub);
    if (!behemoth) return;
    auto [force, boss] = BattleSim::boss_setup(*behemoth, object.hp_left.value_or(behemoth->hp), data().game);
    setup.def = std::move(force);
    setup.options.boss = std::move(boss);
    setup.options.max_t = data().game.boss_max_rounds;
}

/// Who leads monsters, in words.
std::string leader_of(const MapObject& object) {
    // Tested before the kind, so a camp or a roaming band with an undead name gets this leader
    // too.
    if (is_undead(rules::obj_name(object))) return "Некромант склепа";
    if (object.kind == ObjectKind::camp) return "Вожак стоянки";
    return object.kind == ObjectKind::roam ? "Вожак налётчиков" : "Страж источника";
}

std::string holder_of(const MapObject& object, const char* neutral) {
    return object.alliance.empty() ? neutral : text::filled("Комендант [%s]", object.tag);
}

Race camp_race(Id war_camp) {
    if (war_camp == "k2"_id) return Race::orcs;
    return war_camp == "k3"_id ? Race::elves : Race::humans;
}

/// The strength of both sides.
FightWarning strengths(std::span<const Squad> squads, double enemy) {
    // `mine` is the sum over all squads, without heroes; `enemy` is handed in ready.
    FightWarning warning{.enemy = enemy};
    for (const Squad& squad : squads) warning.mine += rules::army_power(squad.troops);
    return warning;
}

/// Whether an order can end in a fight for which the army may be too weak.
bool is_risk(const FightWarning& warning, MarchKind kind) {
    const bool is_peaceful = kind == MarchKind::reinforce || kind == MarchKind::rally_join ||
                             kind == MarchKind::scout || kind == MarchKind::move;
    // With no power on either side there is nothing to compare, so an empty army or an undefended
    // object raises no warning.
    return !is_peaceful && warning.mine > 0 && warning.enemy > 0;
}

FightWarning::Level level_of(const FightWarning& warning) {
    // Equal power gives no warning.
    return warning.mine < warning.enemy ? FightWarning::Level::low : FightWarning::Level::none;
}

FightWarning::Level level_of(const FightForecast& forecast) {
    // Low up to 40 percent of wins, compared in whole numbers to avoid a division. Of 20 runs, 8
    // wins are low (40 <= 40), 9 to 19 are medium, and 20 give no warning.
    if (forecast.wins * 5 <= forecast.runs * 2) return FightWarning::Level::low;
    return forecast.wins < forecast.runs ? FightWarning::Level::medium : FightWarning::Level::none;
}

}  // namespace

// A march without a squad list becomes a single squad of its own heroes and troops, so callers can
// treat both forms alike.
std::vector<Squad> rules::squads_of(const March& march) {
    if (!march.squads.empty()) return march.squads;
    return {{.hero = march.hero, .hero2 = march.hero2, .troops = march.troops}};
}

FightSetup rules::fight_setup(const GameState& state, std::span<const Squad> squads, const MapObject& object,
                              Id march, std::uint32_t seed) {
    FightSetup setup{.options = {.seed = seed, .garrison_b = traits_of(object.kind).has_walls}};
    // The index in `squads` becomes the squad's number in the battle. The units in the options
    // refer to squads by these numbers, so the order must stay the same.
    for (std::size_t i = 0; i < squads.size(); ++i)
        add_squad(state, setup.att, squads[i].troops, squads[i].hero, squads[i].hero2, static_cast<int>(i),
                  march);
    switch (object.kind) {
        case ObjectKind::boss:
            add_behemoth(setup, object);
            break;
        case ObjectKind::ai: {
            const AiCityId city(object.sub);
            // An AI city defends with its current garrison and a wall bonus of its own.
            setup.def.groups = npc_groups(ai_garrison(state, city), data().game.ai.wall_def_bonus.get(city));
            break;
        }
        default:
            setup.def.groups = npc_groups(obj_army(state, object));
    }
    return setup;
}

// Starts from the object's own name; each kind then fills in what it has. Fields that a kind
// leaves alone, such as the race of monsters, keep their defaults.
EnemyInfo rules::enemy_info(const GameState& state, const MapObject& object) {
    EnemyInfo enemy{.kind = object.kind, .sub = object.sub, .name = obj_name(object)};
    switch (object.kind) {
        case ObjectKind::boss: {
            const Behemoth* const behemoth = data().behemoth(object.sub);
            enemy.name = enemy.commander = behemoth ? behemoth->name : enemy.name;
            break;
        }
        case ObjectKind::ai: {
            const AiCity* const city = data().ai_city(object.sub);
            const AiCityState* const known = state.ai.find(AiCityId(object.sub));
            enemy.name = city ? city->name : enemy.name;
            // A city missing from the data, or one with no known state, falls back to the defaults
            // of `AiCity`.
            enemy.level = city ? city->level : AiCity{}.level;
            enemy.race = known ? known->race : AiCity{}.race;
            enemy.commander = "Воевода гарнизона";
            break;
        }
        case ObjectKind::shrine:
            enemy.level = object.level;
            enemy.race = camp_race(object.owner);
            enemy.commander = "Страж святилища";
            break;
        case ObjectKind::afort:
            enemy.level = 1;
            enemy.race = Race::humans;
            enemy.commander = "Комендант крепости";
            break;
        case ObjectKind::holy:
            enemy.level = object.level;
            // A holy place without a race counts as human.
            enemy.race = object.race == Race::none ? Race::humans : object.race;
            enemy.commander = holder_of(object, "Страж святыни");
            break;
        case ObjectKind::gate:
            enemy.level = object.level;
            enemy.race = Race::humans;
            enemy.commander = holder_of(object, "Страж прохода");
            break;
        case ObjectKind::camp:
        case ObjectKind::roam:
        case ObjectKind::mana:
            enemy.level = object.level;
            enemy.commander = leader_of(object);
            break;
        case ObjectKind::node:
        case ObjectKind::ruins:
        case ObjectKind::player:
        case ObjectKind::flag:
        case ObjectKind::fort:
        case ObjectKind::march:
        case ObjectKind::plot:
            // These kinds have no commander here, and their `sub` is not passed on.
            enemy.sub = {};
    }
    return enemy;
}

// Gives nothing when no squad has troops or the object can't be fought.
std::optional<FightForecast> rules::fight_forecast(const GameState& state, std::span<const Squad> squads,
                                                   const MapObject& object, int runs) {
    const bool has_troops =
        std::ranges::any_of(squads, [](const Squad& squad) { return troops_total(squad.troops) > 0; });
    if (!has_troops || !fight_target(object)) return std::nullopt;
    // The clock is read only when somebody listens to the log.
    const double start = forecast_log ? clocks::steady() : 0;
    FightForecast forecast{.runs = runs};
    // The seed 0 is a placeholder: each run sets its own below.
    FightSetup setup = fight_setup(state, squads, object, "forecast", 0);
    const double ring = fight_spot::fight_ring(object.kind);
    std::vector<int> all(squads.size());
    std::iota(all.begin(), all.end(), 0);
    setup.options.quick = true;
    // All squads stand together as one unit just outside the ring, as the real direction of
    // approach isn't known here.
    setup.options.units = {{.id = "forecast", .pos = {0, ring + 1}, .squads = std::move(all)},
                           {.id = object.id, .side = SideKey::b, .name = obj_name(object)}};
    for (int i = 0; i < runs; ++i) {
        // The seed depends on the object and the run's number alone. The same question gets the
        // same answer, and different armies are measured against the same series of seeds.
        setup.options.seed = hash_of(object.id.text(), i);
        // The armies are passed without a move, since the next run needs them again.
        BattleState battle = BattleSim::start(setup.att, setup.def, setup.options);
        while (!battle.over) BattleSim::step(battle);
        forecast.wins += battle.winner == SideKey::a;
    }
    if (forecast_log) forecast_log(forecast, clocks::steady() - start);
    return forecast;
}

FightWarning rules::fight_warn(const GameState& state, std::span<const Squad> squads, const MapObject& object,
                               MarchKind kind) {
    FightWarning warning = strengths(squads, fight_target(object) ? army_power(obj_army(state, object)) : 0);
    if (!is_risk(warning, kind)) return warning;
    warning.forecast = fight_forecast(state, squads, object);
    // Without a forecast the bare comparison of power decides.
    warning.level = warning.forecast ? level_of(*warning.forecast) : level_of(warning);
    return warning;
}

FightWarning rules::fight_warn(std::span<const Squad> squads, const FieldMarch& march, MarchKind kind) {
    // Only the head count of a march in the field is used, so its power is that of `n` default
    // troops. There is no battle to play out, and the level rests on power alone.
    const Army enemy{{Troop{}, static_cast<double>(march.n)}};
    // For orders other than an attack the enemy counts as 0, which `is_risk` takes as no risk.
    FightWarning warning = strengths(squads, kind == MarchKind::attack ? army_power(enemy) : 0);
    if (is_risk(warning, kind)) warning.level = level_of(warning);
    return warning;
}
