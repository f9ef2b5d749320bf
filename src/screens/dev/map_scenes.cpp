/*
 * Fills the table of map scenes, in two families. The first shows a lone player's land through
 * dev::at_home, under fog or explored, at a chosen zoom. The second shows a kingdom that has been
 * lived in: settled builds it once for each side, in_kingdom makes the player one of its rulers,
 * and the camera then zooms or moves to a gate or holy site. Race, side, zoom and place are
 * template arguments, so each scene is a plain function that needs no data of its own.
 */
#include "kingdom/settled_kingdom.h"
#include "screens/dev/dev_kingdom.h"
#include "screens/dev/map_stage.h"
#include "screens/dev/scenes.h"

namespace {

using dev::Player;
using dev::Stage;
using dev::wait_for_land;
using dev::zoom_to;

template <Race RACE>
void in_fog(Stage& stage) {
    dev::at_home(stage, RACE, false);
}
// The zoom is given in whole percent, as a template argument: 160 means 1.6 and 38 means 0.38.
template <Race RACE, int PERCENT>
void explored(Stage& stage) {
    zoom_to(stage, dev::at_home(stage, RACE, true), PERCENT / 100.0);
}

// The index is the number in the alliance's id: a1 has the second tag.
constexpr const char* TAGS[] = {"ЛИС", "ВОЛК", "ЯСТ"};

/// Kingdoms in which people have lived for a while. Some belong to alliances, which hold a gate and a holy
/// site.
Kingdom& settled(int side) {
    // Building is slow enough to be done once for each side; the pointers keep every kingdom in
    // place while the map grows.
    static std::map<int, std::unique_ptr<SettledKingdom>> all;
    std::unique_ptr<SettledKingdom>& life = all[side];
    if (life) return life->kingdom;
    life = std::make_unique<SettledKingdom>(42, side, 2);
    life->settle(side > 300 ? 1500 : 60);
    MapObjects& objects = life->kingdom.objects;
    std::vector<Id> cities;
    // Only ids are kept, as the objects themselves are changed in the next loop.
    for (const MapObject* const city : objects.of(ObjectKind::player)) cities.push_back(city->id);
    for (std::size_t i = 0; i < cities.size(); ++i)
        objects.change(cities[i], [i](MapObject& city) {
            city.name = "Правитель " + std::to_string(i + 1);
            // Levels run from 3 to 14 and begin again, so neighbours in the list look different.
            city.level = static_cast<int>(3 + i % 12);
            if (i % 2 == 0) return;
            city.aid = Id("a" + std::to_string(i % 3));
            city.tag = TAGS[i % 3];
        });
    for (const ObjectKind kind : {ObjectKind::gate, ObjectKind::holy}) {
        std::vector<Id> ids;
        for (const MapObject* const object : objects.of(kind)) ids.push_back(object->id);
        // Steps by two, so half of the sites stay free; indices 0, 2 and 4 go to a0, a2 and a1.
        for (std::size_t i = 0; i < ids.size(); i += 2)
            objects.change(ids[i], [i](MapObject& object) {
                object.aid = Id("a" + std::to_string(i % 3));
                object.tag = TAGS[i % 3];
            });
    }
    return life->kingdom;
}

/// One of those who live there.
MapView& in_kingdom(Stage& stage, int side) {
    Player& player = stage.alone({"race=humans"});
    GameState& game = player.game();
    // The game only points at the shared kingdom. What one scene changes there is seen by later
    // scenes of the same side.
    game.kingdom = &settled(side);
    // The kingdom must have at least one city; its first ruler becomes the player, with the uid
    // and place of that city.
    const MapObject& city = *game.kingdom->objects.of(ObjectKind::player).front();
    game.uid = city.uid;
    game.home_cell = city.at();
    game.alliance = "a1";
    game.alliance_tag = "ВОЛК";
    dev::reveal_all(game);
    return dev::look_out(player);
}

// Thousandths are used here because a large kingdom needs finer steps than percent: 121 means
// 0.121.
template <int SIDE, int PERMILLE>
void home_in(Stage& stage) {
    zoom_to(stage, in_kingdom(stage, SIDE), PERMILLE / 1000.0);
}

/// At the nth gate or holy site.
template <int SIDE, ObjectKind KIND, int N>
void before(Stage& stage) {
    MapView& map = in_kingdom(stage, SIDE);
    // The same kingdom the player is in, since settled returns the stored one.
    const auto& all = settled(SIDE).objects.of(KIND);
    // N is held to the last object, so with ten gates a request for index 13 shows index 9.
    map.center_on(all.at(std::min<std::size_t>(N, all.size() - 1))->at());
    // Moving the camera brings other ground into view, which needs time to appear.
    wait_for_land(stage);
}

}  // namespace

dev::Scenes dev::map_scenes() {
    using enum Race;
    return {
        {"map_humans_fog", &in_fog<humans>},
        {"map_humans_near", &explored<humans, 160>},
        {"map_humans_land", &explored<humans, 60>},
        {"map_humans_wide", &explored<humans, 38>},
        {"map_humans_far", &explored<humans, 0>},
        {"map_elves_fog", &in_fog<elves>},
        {"map_elves_land", &explored<elves, 100>},
        {"map_dwarves_land", &explored<dwarves, 45>},
        {"map_dwarves_far", &explored<dwarves, 0>},
        {"map_orcs_land", &explored<orcs, 70>},
        {"map_kingdom240", &home_in<240, 600>},
        {"map_kingdom240_wide", &home_in<240, 280>},
        {"map_kingdom240_far", &home_in<240, 0>},
        {"map_kingdom240_pass", &before<240, ObjectKind::gate, 0>},
        {"map_kingdom240_bridge", &before<240, ObjectKind::gate, 9>},
        {"map_kingdom240_throne", &before<240, ObjectKind::gate, 13>},
        {"map_kingdom240_holy", &before<240, ObjectKind::holy, 0>},
        {"map_kingdom1200", &home_in<1200, 600>},
        {"map_kingdom1200_wide", &home_in<1200, 121>},
        {"map_kingdom1200_far", &home_in<1200, 60>},
        {"map_kingdom1200_whole", &home_in<1200, 0>},
    };
}
