#include "game/march/fight_counts.h"

#include <algorithm>

#include "game/city/troops.h"
#include "game/march/fights.h"
#include "game/march/reports.h"

double FightCounts::soldiers(const GameState& state, const March& march) {
    // Others may fight in the same army.
    if (const BattleFrame* const watched = rules::watched_second(state, march))
        return std::min<double>(watched->troops_a, march.initial);
    const Fight* const stored = rules::fight_of(state, march);
    if (!stored) return static_cast<double>(rules::troops_total(march.troops));
    const Id host = march.phase == MarchPhase::fight_join ? march.fight_host : march.id;
    double left = 0;
    for (const BattleSide& side : played(state, host, *stored).state.sides)
        for (const BattleGroup& group : side.groups)
            if (group.march == march.id && (group.player.empty() || group.player == state.uid))
                left += group.count;
    return left;
}

const Fight& FightCounts::played(const GameState& state, Id host, const Fight& stored) {
    constexpr std::int64_t FORGOTTEN = 5;  // seconds after nobody has asked
    const std::int64_t now = state.now();
    std::erase_if(fights_, [&](const Watched& one) {
        if (one.host != host) return one.asked < now - FORGOTTEN;
        return one.fight.start != stored.start || one.joined != stored.joined.size() || one.asked > now;
    });
    auto found = std::ranges::find(fights_, host, &Watched::host);
    if (found == fights_.end())
        found =
            fights_.insert(fights_.end(), {.host = host, .joined = stored.joined.size(), .fight = stored});
    found->asked = now;
    rules::play_until(found->fight, now);
    return found->fight;
}
