#pragma once

#include "content/ids.h"
#include "content/kinds.h"

// What a city is busy with. Times are game time in whole seconds.

enum class QueueKind : std::uint8_t { build, train, heal, research };
template <>
inline constexpr auto names_of<QueueKind> = std::array{"build", "train", "heal", "research"};

/// Work that is done at `end`. Speedups and the help of allies move that earlier.
struct QueueEntry {
    std::int64_t start = 0, end = 0;
};

/// Takes one entry out of its queue.
template <class Entry>
Entry take_entry(std::vector<Entry>& queue, std::size_t place) {
    const auto at = queue.begin() + static_cast<std::ptrdiff_t>(place);
    Entry entry = std::move(*at);
    queue.erase(at);
    return entry;
}

struct BuildEntry : QueueEntry {
    BuildingId key;
    int level = 0;  ///< that it will have

    // In a kingdom, allies can help when asked.
    bool help_ask = false;
    int helps = 0;
    std::vector<Id> helpers;

    static constexpr Fields fields{field("key", &BuildEntry::key, required),
                                   field("level", &BuildEntry::level, required),
                                   field("start", &BuildEntry::start, required),
                                   field("end", &BuildEntry::end, required),
                                   field("help_ask", &BuildEntry::help_ask, omit_empty),
                                   field("helps", &BuildEntry::helps, omit_empty),
                                   field("helpers", &BuildEntry::helpers, omit_empty)};
};

struct TrainEntry : QueueEntry {
    BuildingId building;
    Troop key;
    int count = 0;

    static constexpr Fields fields{
        field("building", &TrainEntry::building, required), field("key", &TrainEntry::key, required),
        field("n", &TrainEntry::count, required), field("start", &TrainEntry::start, required),
        field("end", &TrainEntry::end, required)};
};

struct HealEntry : QueueEntry {
    Army troops;

    bool empty() const { return troops.empty(); }

    static constexpr Fields fields{field("troops", &HealEntry::troops, omit_empty),
                                   field("start", &HealEntry::start, omit_empty),
                                   field("end", &HealEntry::end, omit_empty)};
};

struct ResearchEntry : QueueEntry {
    ResearchId id;
    int level = 0;

    bool empty() const { return id.empty(); }

    static constexpr Fields fields{
        field("id", &ResearchEntry::id, omit_empty), field("level", &ResearchEntry::level, omit_empty),
        field("start", &ResearchEntry::start, omit_empty), field("end", &ResearchEntry::end, omit_empty)};
};
