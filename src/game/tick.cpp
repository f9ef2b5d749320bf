#include "game/tick.h"

#include "base/format.h"
#include "game/city/buildings.h"
#include "game/city/resources.h"
#include "game/city/troops.h"

namespace {

constexpr int MOST_EVENTS = 500;
constexpr std::int64_t NEVER = std::numeric_limits<std::int64_t>::max();

/// Something that happens to the player by itself.
struct Event {
    std::int64_t t = NEVER;
    void (*run)(GameState&, std::size_t place, std::int64_t t) = nullptr;
    std::size_t place = 0;  ///< in its list
};

template <class Entry>
Entry take(std::vector<Entry>& queue, std::size_t place) {
    const auto at = queue.begin() + static_cast<std::ptrdiff_t>(place);
    Entry entry = std::move(*at);
    queue.erase(at);
    return entry;
}

void end_build(GameState& state, std::size_t place, std::int64_t t) {
    const BuildEntry entry = take(state.build_queue, place);
    state.buildings[entry.key] = entry.level;
    if (rules::is_production(entry.key)) state.collected_at[entry.key] = t;
    state.toast(text::filled("Готово: %s, %d ур.", data().building_name(entry.key, state.race), entry.level));
    state.sound("built");
}

void end_train(GameState& state, std::size_t place, std::int64_t) {
    const TrainEntry entry = take(state.train_queue, place);
    state.troops[entry.key] += entry.n;
    state.stats["trained"_id] += entry.n;
    state.toast(text::filled("Обучено: %s × %d", data().troop_name(entry.key.type, state.race), entry.n));
    state.sound("done");
}

void end_heal(GameState& state, std::size_t, std::int64_t) {
    const Army healed = std::exchange(state.heal_queue, {}).troops;
    const std::int64_t total = rules::troops_total(healed);
    rules::add_to(state.troops, healed);
    state.stats["healed"_id] += static_cast<double>(total);
    state.toast(state.bw(text::filled("Госпиталь: вылечено %d", total)));
}

void end_research(GameState& state, std::size_t, std::int64_t) {
    const ResearchEntry entry = std::exchange(state.research_queue, {});
    state.research[entry.id] = entry.level;
    state.stats["research"_id] += 1;
    const std::string& name = data().research.list.at(entry.id).name;
    state.toast(text::filled("Исследование: %s, %d ур.", name, entry.level));
}

/// The next event. Of several in the same second the first one here goes first: buildings, training, healing,
/// research, and after them what happens outside the city.
Event next_event(const GameState& state) {
    Event next;
    const auto offer = [&next](std::int64_t t, auto run, std::size_t place = 0) {
        if (t < next.t) next = {t, run, place};
    };
    for (std::size_t i = 0; i < state.build_queue.size(); ++i) offer(state.build_queue[i].end, end_build, i);
    for (std::size_t i = 0; i < state.train_queue.size(); ++i) offer(state.train_queue[i].end, end_train, i);
    if (!state.heal_queue.empty()) offer(state.heal_queue.end, end_heal);
    if (!state.research_queue.empty()) offer(state.research_queue.end, end_research);
    return next;
}

}  // namespace

bool EventBudget::allows() {
    if (std::exchange(first_, false) || clocks::steady() + estimate_ <= deadline_) return true;
    estimate_ /= 2;
    return false;
}

void EventBudget::spent(double seconds) { estimate_ = std::min(MOST, std::max(seconds, estimate_ * 7 / 8)); }

bool rules::tick(GameState& state, std::int64_t now, EventBudget* budget) {
    now = std::max(now, state.last_seen);
    if (now < state.due) {
        state.last_seen = now;
        return true;
    }
    if (!state.has_game() || state.ticking) return true;
    state.ticking = true;
    bool in_time = true;
    int events = 0;
    Event next = next_event(state);
    for (; next.t <= now && events < MOST_EVENTS; next = next_event(state)) {
        in_time = !budget || budget->allows();
        if (!in_time) break;
        const double start = budget ? clocks::steady() : 0;
        next.run(state, next.place, next.t);
        if (budget) budget->spent(clocks::steady() - start);
        ++events;
    }
    state.ticking = false;
    state.last_seen = now;
    state.due = next.t;
    if (events > 0) state.commit();
    return in_time;
}
