#include "game/city/speedups.h"

#include "content/game.h"
#include "game/city/buildings.h"
#include "game/tick.h"

namespace {

template <class Entry, class State>
Entry* find_entry(State& state, QueueKind kind, BuildingId ref) {
    const auto in = [ref](auto& queue, auto key) -> Entry* {
        const auto found = std::ranges::find(queue, ref, key);
        return found == queue.end() ? nullptr : &*found;
    };
    const auto running = [](auto& entry) -> Entry* { return entry.empty() ? nullptr : &entry; };
    switch (kind) {
        case QueueKind::build:
            return in(state.build_queue, &BuildEntry::key);
        case QueueKind::train:
            return in(state.train_queue, &TrainEntry::building);
        case QueueKind::heal:
            return running(state.heal_queue);
        case QueueKind::research:
            return running(state.research_queue);
    }
    return nullptr;
}

}  // namespace

QueueEntry* rules::queue_ref(GameState& state, QueueKind kind, BuildingId ref) {
    return find_entry<QueueEntry>(state, kind, ref);
}

const QueueEntry* rules::queue_ref(const GameState& state, QueueKind kind, BuildingId ref) {
    return find_entry<const QueueEntry>(state, kind, ref);
}

void rules::end_sooner(QueueEntry& entry, std::int64_t seconds, std::int64_t now) {
    entry.end = std::min(entry.end, std::max(now, entry.end - seconds));
}

int rules::speedup_minutes(const GameState& state) {
    int minutes = 0;
    for (const auto& [size, count] : state.speedups) minutes += minutes_of(size) * count;
    return minutes;
}

bool rules::use_speedup(GameState& state, QueueKind kind, OrNone<BuildingId> ref, Speedup size) {
    QueueEntry* const entry = queue_ref(state, kind, ref);
    if (!entry || state.speedups.get(size) < 1) return false;
    --state.speedups[size];
    end_sooner(*entry, 60 * minutes_of(size), state.now());
    end_city_work(state, kind);
    state.commit();
    return true;
}

bool rules::can_finish_free(const GameState& state, BuildingId key) {
    const BuildEntry* const entry = building_queue_entry(state, key);
    return entry && static_cast<double>(entry->end - state.now()) <= data().game.free_finish_s;
}

bool rules::free_finish(GameState& state, BuildingId key) {
    // A tap can arrive when the work has just ended by itself.
    if (!building_queue_entry(state, key)) return true;
    if (!can_finish_free(state, key)) return false;
    QueueEntry* const entry = queue_ref(state, QueueKind::build, key);
    end_sooner(*entry, entry->end - entry->start, state.now());
    end_city_work(state, QueueKind::build);
    state.commit();
    return true;
}
