/*
 * Works out what a building's next level costs and waits for, starts it, and puts it in place when
 * its time is over. `start_upgrade` goes ahead only if `upgrade_block` finds no reason against it,
 * then adds an entry to `build_queue`. `offer_builds` hands the end of each entry to the events,
 * together with `end_build`, which removes the entry and writes the new level. Until then all
 * costs, times and needs are still reckoned from the old level.
 */
#include "game/city/buildings.h"

#include "base/format.h"
#include "game/city/research.h"
#include "game/city/resources.h"
#include "game/defence/wall.h"
#include "game/untold.h"

namespace {

// Null when there is no such level. Callers must check: they take it as no cost, no time and no
// needs.
const BuildingLevel* next_level(const GameState& state, BuildingId key) {
    return data().building_level(key, rules::building_level(state, key) + 1);
}

/// The town hall that opens a building which does not stand yet; 0 once it is high enough.
int hall_to_open(const GameState& state, const Building& building) {
    // Matters only at level 0: a building that already stands is never held back by its opening
    // hall.
    const bool waits = rules::building_level(state, building.id) == 0 && !rules::unlocked(state, building.id);
    return waits ? building.unlock_town_hall : 0;
}

/// The town hall that must stand before the next level, since no building is higher; 0 when it does.
int hall_to_grow(const GameState& state, const Building& building) {
    // With the town hall at 5, a building at 5 wants 6 and gets 6 as the answer; one at 4 wants 5
    // and gets 0. The town hall itself is left out, or it would wait for itself forever.
    const int next = rules::building_level(state, building.id) + 1;
    const bool waits =
        building.id != rules::TOWN_HALL && next > rules::building_level(state, rules::TOWN_HALL);
    return waits ? next : 0;
}

/// What the next level needs of other buildings and does not have.
std::vector<Requirement> unmet_needs(const GameState& state, BuildingId key) {
    // Keeps the order in which the level lists its needs; `upgrade_block` names just the first of
    // them.
    std::vector<Requirement> unmet;
    if (const BuildingLevel* const next = next_level(state, key))
        std::ranges::copy_if(next->needs, std::back_inserter(unmet), [&](const Requirement& need) {
            return rules::building_level(state, need.key) < need.level;
        });
    return unmet;
}

// `place` is the index that `offer_builds` gave along, so it must still point to the same entry.
void end_build(GameState& state, std::size_t place, std::int64_t t) {
    const BuildEntry entry = take_entry(state.build_queue, place);
    // Has to be read before the new level is written, because `wall_grow` needs the maximum from
    // before.
    const double wall_before = rules::wall_max(state);
    state.buildings[entry.key] = entry.level;
    if (entry.key == rules::WALL) rules::wall_grow(state, wall_before, t);
    if (rules::is_production(entry.key)) state.collected_at[entry.key] = t;
    state.toast(text::filled(Toast::BUILT, data().building_name(entry.key, state.race), entry.level));
    state.sound("built");
}

}  // namespace

int rules::building_level(const GameState& state, BuildingId key) { return state.buildings.get(key); }

bool rules::unlocked(const GameState& state, BuildingId key) {
    return building_level(state, TOWN_HALL) >= data().buildings.at(key).unlock_town_hall;
}

// Points into the queue, so it holds only until the queue changes. A building has at most one
// entry from `start_upgrade`, since `upgrade_block` refuses a second.
const BuildEntry* rules::building_queue_entry(const GameState& state, BuildingId key) {
    const auto found = std::ranges::find(state.build_queue, key, &BuildEntry::key);
    return found == state.build_queue.end() ? nullptr : &*found;
}

Resources rules::build_cost(const GameState& state, BuildingId key) {
    const BuildingLevel* const next = next_level(state, key);
    Resources cost;
    if (next)
        for (const auto& [res, amount] : next->cost)
            if (amount > 0) cost[res] = amount;
    return cost;
}

std::int64_t rules::build_time(const GameState& state, BuildingId key) {
    const BuildingLevel* const next = next_level(state, key);
    // The two bonuses are added, not multiplied: with 0.1 and 0.15, a level of 101 s takes 75.75
    // s, rounded up to 76. A sum above 1 gives 0, never a negative time.
    const double faster = race_bonus(state, Bonus::build_speed) + research_bonus(state, Bonus::build_speed);
    return next ? math::to_int<std::int64_t>(math::round_up(next->time_s * std::max(0.0, 1 - faster))) : 0;
}

// The first reason that applies is the one shown, so the order counts. The highest level must be
// ruled out before the cost is looked at: beyond it `build_cost` is empty and the upgrade would
// seem free.
std::string rules::upgrade_block(const GameState& state, BuildingId key) {
    const Building& building = data().buildings.at(key);
    if (building_queue_entry(state, key)) return "Уже строится";
    if (building_level(state, key) >= building.max_level) return "Максимальный уровень";
    if (const int hall = hall_to_open(state, building))
        return state.bw(text::filled("Откроется на ратуше %d", hall));
    if (const int hall = hall_to_grow(state, building))
        return state.bw(text::filled("Сначала ратуша %d", hall));
    if (const auto unmet = unmet_needs(state, key); !unmet.empty())
        return text::filled("Нужно: %s %d", data().building_name(unmet[0].key, state.race), unmet[0].level);
    if (static_cast<int>(state.build_queue.size()) >= state.queues_max) return "Очередь стройки занята";
    if (!can_afford(state, build_cost(state, key))) return "Не хватает ресурсов";
    return "";
}

std::vector<Requirement> rules::missing_requirements(const GameState& state, BuildingId key) {
    const Building& building = data().buildings.at(key);
    std::vector<Requirement> missing;
    // At most one hall is named here, and the one that opens the building goes before the one that
    // lets it grow. Unlike `upgrade_block`, this says nothing of the queue or the stock.
    const int to_open = hall_to_open(state, building);
    if (const int hall = to_open ? to_open : hall_to_grow(state, building))
        missing.push_back({TOWN_HALL, hall});
    if (building_level(state, key) < building.max_level)
        std::ranges::copy(unmet_needs(state, key), std::back_inserter(missing));
    return missing;
}

bool rules::start_upgrade(GameState& state, BuildingId key) {
    if (!upgrade_block(state, key).empty()) return false;
    // Collected before the build begins, because `end_build` moves `collected_at` to the build's
    // end and would skip whatever still lay there.
    if (is_production(key)) collect(state, key, true);
    pay(state, build_cost(state, key));
    state.stats[Counter::builds] += 1;
    const std::int64_t now = state.now();
    // The end is fixed now: started at 1000 with 76 s to go, it stays 1076 even if a bonus changes
    // meanwhile.
    state.build_queue.push_back({{now, now + build_time(state, key)}, key, building_level(state, key) + 1});
    state.sound("build");
    state.commit();
    return true;
}

void rules::offer_builds(const GameState& state, NextEvent& next) {
    // The index is good only while the queue keeps its order; once an entry is taken out, those
    // behind it move up and must be offered anew.
    for (std::size_t i = 0; i < state.build_queue.size(); ++i)
        if (!is_untold(state, state.build_queue[i])) next.offer(state.build_queue[i].end, end_build, i);
}
