/*
 * Turns a battle's groups, frames and log into a replay in which the viewer is "a". For viewer b
 * the groups, the frames and the side of each event are exchanged alike; leaving one out would mix
 * up the sides. It works on copies, so the battle's own data stay as they are.
 */
#include "battle/replay.h"

#include <numeric>

#include "battle/battle_sim.h"

namespace {

std::vector<ReplayGroup> brief(const std::vector<BattleGroup>& groups) {
    std::vector<ReplayGroup> brief;
    for (const BattleGroup& group : groups)
        brief.push_back({group.key, math::to_int(math::round(group.initial)), group.squad});
    return brief;
}

/// The sum of what is drawn, so that a side's number and its figures agree.
double total(const std::vector<int>& groups, double side) {
    // Groups of 33, 33 and 33 give 99 even if the side's own count is 99.9; that count is used
    // only without groups.
    return groups.empty() ? math::round(side) : std::accumulate(groups.begin(), groups.end(), 0.0);
}

BattleFrame seen(const BattleFrame& frame, bool swap) {
    BattleFrame seen{.second = frame.second,
                     .troops_a = total(frame.groups_a, frame.troops_a),
                     .troops_b = total(frame.groups_b, frame.troops_b),
                     .groups_a = frame.groups_a,
                     .groups_b = frame.groups_b};
    if (swap) {
        std::swap(seen.troops_a, seen.troops_b);
        std::swap(seen.groups_a, seen.groups_b);
    }
    // The extras are still unset here, so they come from the unswapped frame together with the
    // flag. Rage is not carried over.
    return BattleSim::copy_x(seen, frame, swap);
}

}  // namespace

Replay replay_of(const std::vector<BattleGroup>& att, const std::vector<BattleGroup>& def,
                 const std::vector<BattleFrame>& frames, const std::vector<BattleEvent>& events,
                 SideKey viewer) {
    const bool swap = viewer == SideKey::b;
    Replay replay{.groups_a = brief(swap ? def : att), .groups_b = brief(swap ? att : def), .events = events};
    replay.frames.reserve(frames.size());
    for (const BattleFrame& frame : frames) replay.frames.push_back(seen(frame, swap));
    if (swap)
        for (BattleEvent& event : replay.events) event.side = other(event.side);
    return replay;
}
