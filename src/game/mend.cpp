#include "game/mend.h"

#include "content/buildings.h"
#include "content/data.h"
#include "content/research.h"
#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "game/numbered.h"
#include "kingdom/farthest.h"

namespace {

void fit_to_tables(SaveState& state) {
    const auto levels = std::exchange(state.buildings, {});
    for (const Building& building : data().buildings)
        state.buildings[building.id] = std::clamp(levels.get(building.id), 0, building.levels.top());
    std::erase_if(state.build_queue, [](const BuildEntry& entry) { return !data().building(entry.key); });
    if (!data().research_item(state.research_queue.id)) state.research_queue = {};
}

constexpr int MOST = 1'000'000'000;  ///< of anything that is counted in whole numbers

/// Nothing new may get the id of something that is still there.
void raise_next_id(SaveState& state) {
    if (state.next_id < 1 || state.next_id > MOST) state.next_id = 1;
    const auto pass = [&](const auto& all) {
        for (const auto& each : all) state.next_id = std::max(state.next_id, number_in(each.id) + 1);
    };
    pass(state.marches);
    pass(state.reports);
    pass(state.incoming);
}

/// Rules walk along ways step by step, so these must not leave the world.
void hold(Vec2& place) {
    place = {math::clamp(place.x, -FARTHEST_PLACE, FARTHEST_PLACE),
             math::clamp(place.y, -FARTHEST_PLACE, FARTHEST_PLACE)};
}

void hold(std::vector<Vec2>& way) {
    for (Vec2& point : way) hold(point);
}

/// Whether a battle knows the soldiers of the march that fights it.
bool has_soldiers_of(const BattleState& battle, const March& march) {
    const auto& groups = battle.side(SideKey::a).groups;
    const auto squads = static_cast<int>(std::max<std::size_t>(1, march.squads.size()));
    return std::ranges::any_of(groups, [&](const BattleGroup& group) { return group.march == march.id; }) &&
           std::ranges::all_of(groups, [&](const BattleGroup& group) {
               return group.march != march.id || march.squads.empty() ||
                      (group.squad >= 0 && group.squad < squads);
           });
}

void mend_march(March& march) {
    for (Vec2* const place : {&march.from, &march.to, &march.back_from}) hold(*place);
    hold(march.path);
    hold(march.back_path);
    // Who has no battle comes home.
    if (march.fight && !has_soldiers_of(march.fight->state, march)) march.fight.reset();
}

}  // namespace

void mend(SaveState& state) {
    fit_to_tables(state);
    raise_next_id(state);
    for (int* const count : {&state.medals, &state.gems, &state.gems_spent})
        *count = std::clamp(*count, 0, MOST);
    if (state.home_cell) hold(*state.home_cell);
    for (March& march : state.marches) mend_march(march);
    for (IncomingRaid& raid : state.incoming) hold(raid.from), hold(raid.path);
}
