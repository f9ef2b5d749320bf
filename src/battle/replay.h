#pragma once

#include "battle/result.h"

/// A group as a replay draws it. Counts are whole.
struct ReplayGroup {
    std::optional<Troop> key;  ///< none: a boss
    int initial = 0;
    int squad = 0;

    static constexpr Fields fields{field("key", &ReplayGroup::key, all_or_nothing),
                                   field("n0", &ReplayGroup::initial),
                                   field("squad", &ReplayGroup::squad, omit_empty)};
};

/// A battle that can be shown again, as one of its sides saw it: "a" is whoever looks.
struct Replay {
    std::vector<ReplayGroup> groups_a, groups_b;
    std::vector<BattleFrame> frames;  ///< one for each second, in whole numbers
    std::vector<BattleEvent> events;

    bool empty() const { return frames.empty(); }

    static constexpr Fields fields{field("groups_a", &Replay::groups_a, all_or_nothing),
                                   field("groups_b", &Replay::groups_b, all_or_nothing),
                                   field("frames", &Replay::frames), field("events", &Replay::events)};
};

/// What both sides have fought so far, seen from one of them.
Replay replay_of(const std::vector<BattleGroup>& att, const std::vector<BattleGroup>& def,
                 const std::vector<BattleFrame>& frames, const std::vector<BattleEvent>& events,
                 SideKey viewer);
inline Replay replay_of(const BattleResult& result, SideKey viewer) {
    return replay_of(result.att, result.def, result.frames, result.log, viewer);
}
