/*
 * Runs one research at a time. `start_research` pays and fills `research_queue` once
 * `research_block` has nothing against it, `offer_research` hands its end to the events, and
 * `end_research` empties the queue and writes the level. Cost, time and needed academy follow from
 * the level reached so far.
 */
#include "game/city/research.h"

#include "base/format.h"
#include "content/research.h"
#include "game/city/buildings.h"
#include "game/city/resources.h"
#include "game/untold.h"

namespace {

void end_research(GameState& state, std::size_t, std::int64_t) {
    const ResearchEntry entry = std::exchange(state.research_queue, {});
    state.research[entry.id] = entry.level;
    state.stats[Counter::research] += 1;
    const std::string& name = data().research.list.at(entry.id).name;
    state.toast(text::filled(Toast::RESEARCHED, name, entry.level));
}

}  // namespace

int rules::research_level(const GameState& state, ResearchId id) { return state.research.get(id); }

double rules::research_bonus(const GameState& state, Bonus effect) {
    // Adds up over all items with this effect: level 3 at 0.02 and level 2 at 0.05 give 0.16.
    // Items that the content doesn't know are passed over.
    double bonus = 0;
    for (const auto& [id, level] : state.research) {
        const ResearchItem* const item = data().research_item(id);
        if (item && item->effect == effect) bonus += item->per_level * level;
    }
    return bonus;
}

Resources rules::research_cost(const GameState& state, ResearchId id) {
    // Level 0 pays the base price. At growth 1.5 and level 2, a base of 100 becomes 225, which is
    // rounded up to the next ten: 230.
    const double growth = math::pow(data().research.cost_growth, research_level(state, id));
    Resources cost;
    for (const auto& [res, base] : data().research.list.at(id).cost)
        cost[res] = math::round_up(base * growth / 10) * 10;
    return cost;
}

std::int64_t rules::research_time(const GameState& state, ResearchId id) {
    const std::vector<double>& times = data().research.time_s;
    // Levels beyond the list take its last time: with three times, level 5 uses the third. The
    // list must not be empty, or `size() - 1` wraps around.
    const std::size_t place = std::min(static_cast<std::size_t>(research_level(state, id)), times.size() - 1);
    // Only the race's bonus shortens this; `build_time` also counts what was researched.
    const double share = std::max(0.0, 1 - race_bonus(state, Bonus::build_speed));
    return math::to_int<std::int64_t>(math::round_up(times[place] * share));
}

int rules::research_need_academy(const GameState& state, ResearchId id) {
    // Each level asks for one more: an item that begins at academy 3 needs 5 once its level is 2.
    return data().research.list.at(id).academy + research_level(state, id);
}

std::string rules::research_block(const GameState& state, ResearchId id) {
    const int academy = building_level(state, ACADEMY);
    if (academy < 1) return state.bw("Постройте академию");
    if (research_level(state, id) >= data().research.list.at(id).max) return "Изучено полностью";
    // A busy academy is named before one that is too low or a stock that is too small.
    if (!state.research_queue.empty()) return state.bw(ACAD_BUSY);
    if (const int needed = research_need_academy(state, id); academy < needed)
        return text::filled("Нужно: %s %d", data().building_name(ACADEMY, state.race), needed);
    if (!can_afford(state, research_cost(state, id))) return "Не хватает ресурсов";
    return "";
}

bool rules::start_research(GameState& state, ResearchId id) {
    if (!research_block(state, id).empty()) return false;
    pay(state, research_cost(state, id));
    const std::int64_t now = state.now();
    // Cost, time and level are all read before `end_research` raises the level, so they belong to
    // the same step.
    state.research_queue = {{now, now + research_time(state, id)}, id, research_level(state, id) + 1};
    state.commit();
    return true;
}

void rules::offer_research(const GameState& state, NextEvent& next) {
    if (!state.research_queue.empty() && !is_untold(state, state.research_queue))
        next.offer(state.research_queue.end, end_research);
}
