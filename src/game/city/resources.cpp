#include "game/city/resources.h"

#include "base/format.h"
#include "base/text.h"
#include "content/game.h"
#include "content/races.h"
#include "content/resources.h"
#include "game/city/buildings.h"
#include "game/city/research.h"
#include "game/city/stock.h"

namespace {

/// What the races' weaknesses take from a bonus.
double race_malus(Race race, Bonus bonus) {
    if (race == Race::elves && bonus == Bonus::wall_hp) return 0.1;
    if (race == Race::dwarves && bonus == Bonus::march_speed) return 0.1;
    if (race == Race::orcs && bonus == Bonus::all_def) return 0.05;
    return 0;
}

/// Production and storage grow alike.
double production_factor(const GameState& state, Resource res) {
    const Bonus bonus = production_bonus(res);
    return data().game.prod_mult[res] *
           (1 + rules::race_bonus(state, bonus) + rules::research_bonus(state, bonus));
}

}  // namespace

bool rules::is_production(BuildingId key) { return std::ranges::find(PROD, key) != PROD.end(); }

double rules::race_bonus(const GameState& state, Bonus bonus) {
    if (!state.has_game()) return 0;
    return data().races[state.race].bonus.get(bonus) + state.war_buffs.get(bonus) +
           state.al_buffs.get(bonus) + state.holy_buffs.get(bonus) - race_malus(state.race, bonus);
}

bool rules::can_afford(const GameState& state, const Resources& cost) { return holds(state.resources, cost); }

void rules::pay(GameState& state, const Resources& cost) {
    for (const auto& [res, amount] : cost) state.resources[res] -= amount;
}

void rules::add_res(GameState& state, const Resources& gain, double mult) {
    for (const auto& [res, amount] : gain) state.resources[res] += amount * mult;
}

double rules::prod_rate(const GameState& state, BuildingId key) {
    return prod_rate(state, key, building_level(state, key));
}

double rules::prod_rate(const GameState& state, BuildingId key, int level) {
    const BuildingLevel* const values = data().building_level(key, level);
    return values && values->produces ? values->per_hour * production_factor(state, *values->produces) : 0;
}

double rules::prod_capacity(const GameState& state, BuildingId key) {
    return prod_capacity(state, key, building_level(state, key));
}

double rules::prod_capacity(const GameState& state, BuildingId key, int level) {
    const BuildingLevel* const values = data().building_level(key, level);
    return values && values->produces ? values->capacity * production_factor(state, *values->produces) : 0;
}

double rules::stored(const GameState& state, BuildingId key, std::int64_t at) {
    if (building_queue_entry(state, key)) return 0;
    const std::int64_t since = state.collected_at.get(key, at);
    const double hours = static_cast<double>(std::max<std::int64_t>(0, at - since)) / 3600;
    return std::min(prod_capacity(state, key), prod_rate(state, key) * hours);
}

double rules::collect(GameState& state, BuildingId key, bool silent) {
    const BuildingLevel* const values = data().building_level(key, building_level(state, key));
    if (!values || !values->produces) return 0;
    const Resource res = *values->produces;
    const std::int64_t now = state.now();
    const double amount = stored(state, key, now);
    state.collected_at[key] = now;
    if (amount < 1) return 0;
    state.resources[res] += amount;
    state.stats[Counter::collect] += 1;
    state.collected(key, res, amount);
    if (!silent) {
        const std::string name = text::lower(data().resources.resources[res].name);
        state.toast(text::filled("+%s %s", text::fmt(amount), name));
        state.sound("collect");
    }
    state.touch();
    return std::trunc(amount);
}

void rules::collect_all(GameState& state) {
    double total = 0;
    for (const BuildingId key : PROD) total += collect(state, key, true);
    if (total > 0) state.toast(text::filled("Собрано ресурсов: %s", text::fmt(total)));
}
