#include "mapview/selection.h"

#include "game/march/marches.h"

namespace {

std::vector<Id> those(const GameState& game, Id lead, const std::function<bool(const March&)>& are_meant) {
    std::vector<Id> chosen;
    if (rules::march_by_id(game, lead)) chosen.push_back(lead);
    for (const March& march : game.marches)
        if (march.id != lead && selection::takes_orders(march) && are_meant(march))
            chosen.push_back(march.id);
    return chosen;
}

bool is_gathering(const March& march) { return march.phase == MarchPhase::work && march.gather; }

}  // namespace

bool selection::is_touched(const March& march) {
    return march.kind != MarchKind::scout && !rules::in_rally_army(march);
}

bool selection::takes_orders(const March& march) { return is_touched(march) && march.squads.empty(); }

std::vector<Id> selection::all(const GameState& game, Id lead) {
    return those(game, lead,
                 [](const March& march) { return march.phase != MarchPhase::back && !is_gathering(march); });
}

std::vector<Id> selection::in_sight(const GameState& game, Id lead,
                                    const std::function<bool(const March&)>& is_seen) {
    return those(game, lead, [&](const March& march) {
        return march.phase != MarchPhase::back && march.phase != MarchPhase::work &&
               march.phase != MarchPhase::garrison && is_seen(march);
    });
}
