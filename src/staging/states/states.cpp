#include <stdexcept>

#include "base/format.h"
#include "content/heroes.h"
#include "content/races.h"
#include "content/talents.h"
#include "game/city/sight.h"
#include "game/heroes/talents.h"
#include "game/march/fights.h"
#include "game/march/marches.h"
#include "staging/states/parts.h"
#include "staging/town.h"

namespace {

/// With what all of them begin.
void begin(GameState& game) {
    staging::grow(game);
    const HeroId first = data().races[game.race].start_hero;
    if (const auto branches = rules::hero_branches(first); !branches.empty())
        rules::learn_talent(game, first, branches.front()->id, 0);
    if (const MapObject* const troll = staging::nearest(
            game, ObjectKind::boss, [](const MapObject& boss) { return boss.sub == "troll"_id; }))
        rules::reveal(game, troll->at(), 10);
    for (const WaterLine& river : game.kingdom->terrain().rivers())
        for (const Bridge& bridge : river.bridges) rules::reveal(game, bridge.p, 6);
}

const staging::State* state_called(std::string_view name) {
    const auto all = staging::states();
    const auto found = std::ranges::find(all, name, &staging::State::name);
    return found == all.end() ? nullptr : &*found;
}

}  // namespace

std::span<const staging::State> staging::states() {
    static const std::vector<State> ALL = [] {
        std::vector<State> all;
        for (const auto some : {army_states(), fight_states(), rally_states(), city_states()})
            all.insert(all.end(), some.begin(), some.end());
        return all;
    }();
    return ALL;
}

void staging::set_up(Staged& staged, std::string_view name) {
    begin(staged.game);
    const State* const state =
        state_called(name.starts_with("rally") && !state_called(name) ? "rally" : name);
    try {
        if (state) state->stage(staged);
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(text::filled("setup=%s: %s", name, error.what()));
    }
    staged.game.touch();
}

void staging::settle_fights(GameState& game) {
    for (const Id id : rules::march_ids(game)) {
        March* const march = rules::march_by_id(game, id);
        if (!march || march->phase != MarchPhase::fight || !march->fight || march->fight->field_battle)
            continue;
        rules::play_until(*march->fight, NEVER);
        rules::finish_fight(game, id, game.now());
    }
    game.touch();
}
