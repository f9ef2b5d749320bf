/*
 * Builds moments on the map with armies under way, seen from several zooms. The table at the end
 * names each scene and the percent of zoom it is shown at. A scene first sets up a strong player,
 * then sends three marches from his city, lets them walk for a while, chooses the first and zooms
 * last.
 */
#include "content/heroes.h"
#include "game/actions.h"
#include "game/march/marches.h"
#include "screens/dev/map_stage.h"
#include "screens/dev/scenes.h"

namespace {

using dev::Stage;

constexpr Troop FOOT{TroopType::infantry, 1}, HORSE{TroopType::cavalry, 1};

/// The nearest one of a kind around the city, or of one level.
const MapObject& nearest(const GameState& game, ObjectKind kind, int level = 0) {
    const MapObject* found = nullptr;
    // A level of 0 takes every level. Of two that are equally near the first one stays, since only
    // a smaller distance replaces it.
    for (const MapObject* const object : game.kingdom->objects.of(kind))
        if ((level == 0 || object->level == level) && !object->is_waiting() &&
            (!found || object->at().distance(game.home_pos()) < found->at().distance(game.home_pos())))
            found = object;
    return *found;
}

/// Somebody with several heroes and thousands of soldiers, who looks out at his land.
MapView& with_armies(Stage& stage, Race race = Race::humans) {
    MapView& map = dev::at_home(stage, race, true);
    GameState& game = stage.player().game();
    game.buildings["town_hall"] = 15;
    game.troops = {{FOOT, 20'000}, {HORSE, 20'000}};
    for (const Hero* const hero : data().race_heroes(race)) game.heroes[hero->id].level = 12;
    game.touch();
    return map;
}

// The army is infantry only, led by the hero at this index among those of the race. A refused
// order throws with its own text, so a scene cannot go on without its march.
Id send(GameState& game, std::size_t hero, const MarchTarget& target, MarchKind kind, double soldiers,
        OrderPoint to = {}) {
    const HeroId leader = data().race_heroes(game.race).at(hero)->id;
    const ActionResult sent =
        action::send_march(game, target, Army{{FOOT, soldiers}}, OrNone<HeroId>(leader), kind, to);
    if (!sent) throw std::logic_error(sent.text);
    return game.marches.back().id;
}

/// Some armies on their ways, and one of them chosen.
template <int PERCENT>
void on_the_way(Stage& stage) {
    MapView& map = with_armies(stage);
    GameState& game = stage.player().game();
    const Id first = send(game, 0, nearest(game, ObjectKind::node).id, MarchKind::gather, 900);
    send(game, 1, nearest(game, ObjectKind::camp).id, MarchKind::attack, 2400);
    send(game, 2, {}, MarchKind::move, 300, game.home_pos() + Vec2{14, 6});
    stage.player().wait(12);
    map.select({first});
    // 60 becomes a zoom of 0.6, and 0 asks for a zoom of 0.
    dev::zoom_to(stage, map, PERCENT / 100.0);
}

}  // namespace

dev::Scenes dev::march_scenes() {
    return {
        {"march_ways_near", &on_the_way<100>},
        {"march_ways_land", &on_the_way<60>},
        {"march_ways_wide", &on_the_way<45>},
        {"march_ways_far", &on_the_way<0>},
    };
}
