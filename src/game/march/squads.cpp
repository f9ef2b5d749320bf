#include "game/march/squads.h"

#include "content/data.h"
#include "content/game.h"

namespace {

int for_behemoth(const OrderedMap<BehemothId, int>& table, const MapObject& object, int otherwise) {
    return object.kind == ObjectKind::boss ? table.get(BehemothId(object.sub), otherwise) : otherwise;
}

}  // namespace

int rules::rally_size(const MapObject& object) { return for_behemoth(data().game.rally.squads, object, 1); }

int rules::rally_hero_level(const MapObject& object) {
    return for_behemoth(data().game.rally.hero_level, object, 0);
}

bool rules::is_own(const GameState& state, const Squad& squad) {
    return squad.owner.empty() || squad.owner == state.uid;
}

Army rules::own_troops(const GameState& state, const March& march) {
    if (march.squads.empty()) return march.troops;
    std::vector<Squad> own;
    std::ranges::copy_if(march.squads, std::back_inserter(own),
                         [&](const Squad& squad) { return is_own(state, squad); });
    return merge(own);
}

Army rules::merge(std::span<const Squad> squads) {
    Army army;
    for (const Squad& squad : squads)
        for (const auto& [troop, count] : squad.troops)
            if (count >= 1) army[troop] += std::floor(count);
    return army;
}
