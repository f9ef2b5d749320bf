#include "game/march/fight_counts.h"

#include <algorithm>

#include "game/city/troops.h"
#include "game/march/fights.h"
#include "game/march/marches.h"

double FightCounts::soldiers(const GameState& state, const March& march) {
    const bool helps = march.phase == MarchPhase::fight_join;
    const March* const host = helps ? rules::march_by_id(state, march.fight_host) : &march;
    if ((!helps && march.phase != MarchPhase::fight) || !host || !host->fight)
        return static_cast<double>(rules::troops_total(march.troops));
    double left = 0;
    for (const BattleGroup& group : played(state, *host).state.sides[place_of(SideKey::a)].groups)
        if (group.mid == march.id || (!helps && group.mid.empty())) left += group.n;
    return left;
}

const Fight& FightCounts::played(const GameState& state, const March& host) {
    const std::int64_t now = state.now();
    std::erase_if(fights, [&](const Watched& one) {
        const bool is_this = one.host == host.id;
        const bool is_other_fight =
            one.fight.start != host.fight->start || one.joined != host.fight->joined.size();
        return is_this ? is_other_fight : one.asked < now - 5;
    });
    auto found = std::ranges::find(fights, host.id, &Watched::host);
    if (found == fights.end())
        found = fights.insert(fights.end(), {host.id, host.fight->joined.size(), *host.fight});
    found->asked = now;
    rules::play_until(found->fight, now);
    return found->fight;
}
