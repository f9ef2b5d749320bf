#include "battle/replay.h"

#include <numeric>

#include "battle/battle_sim.h"

namespace {

std::vector<ReplayGroup> brief(const std::vector<BattleGroup>& groups) {
    std::vector<ReplayGroup> brief;
    for (const BattleGroup& group : groups)
        brief.push_back({group.key, math::to_int(math::round(group.n0)), group.squad});
    return brief;
}

/// The sum of what is drawn, so that a side's number and its figures agree.
double total(const std::vector<int>& groups, double side) {
    return groups.empty() ? math::round(side) : std::accumulate(groups.begin(), groups.end(), 0.0);
}

BattleFrame seen(const BattleFrame& frame, bool swap) {
    BattleFrame seen{.t = frame.t,
                     .a = total(frame.ga, frame.a),
                     .b = total(frame.gb, frame.b),
                     .ga = frame.ga,
                     .gb = frame.gb};
    if (swap) {
        std::swap(seen.a, seen.b);
        std::swap(seen.ga, seen.gb);
    }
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
