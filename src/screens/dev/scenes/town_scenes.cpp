/*
 * Scenes of the city for four peoples: young, grown, building, burning and five camera views,
 * which makes nine for each people and 36 together. Each starts a lone player through `town`, then
 * changes his state or moves his camera, and waits for the picture to follow.
 */
#include "screens/city/camera.h"
#include "screens/dev/scenes.h"

namespace {

using dev::Player;
using dev::Stage;

constexpr const char* GROWN =
    "blv=town_hall:9,farm:8,sawmill:8,quarry:8,mine:7,academy:8,barracks:7,archery:7,stable:6,mage_tower:5,"
    "hospital:6,market:4,embassy:4,watchtower:4,aerie:3,wall:8";

void look_at(Player& player, Vec2 cell, double zoom) {
    // A copy: nothing moves until `set_camera`. Position and zoom are both set before `clamped`
    // sees them.
    Camera camera = player.city().camera();
    camera.position = city::iso(cell);
    camera.zoom = zoom;
    player.city().set_camera(city::clamped(camera));
    player.wait(0.2);
}

Player& town(Stage& stage, Race race, const char* buildings = GROWN) {
    Player& player = stage.alone({"race=" + std::string(name_of(race)), buildings});
    player.wait(1);
    return player;
}

void build(Player& player) {
    GameState& game = player.game();
    // Begun 600 s ago with 900 s to go, so the work is 600 / 1500 = 40% done.
    const QueueEntry under_way{.start = game.now() - 600, .end = game.now() + 900};
    game.build_queue = {{under_way, "sawmill", 9}, {under_way, "hospital", 9}};
    game.touch();
    player.wait(1);
}

void burn(Player& player) {
    GameState& game = player.game();
    // Burns for 900 s from now, so the three seconds of waiting below don't see its end.
    game.wall_s = {.durability = 900, .at = game.now(), .burns_until = game.now() + 900};
    game.touch();
    player.wait(3);
}

}  // namespace

dev::Scenes dev::town_scenes() {
    constexpr struct {
        const char* name;
        Vec2 cell;
        double zoom;
    } VIEWS[] = {{"far", city::CENTRE, city::LEAST_ZOOM},
                 {"hall", city::CENTRE, city::MOST_ZOOM},
                 {"wall", {13, 26}, city::MOST_ZOOM},
                 {"back_wall", {13, 0}, city::MOST_ZOOM},
                 {"gate", city::GATE, city::MOST_ZOOM}};
    Scenes all;
    for (const Race race : {Race::humans, Race::elves, Race::dwarves, Race::orcs}) {
        const std::string name = "town_" + std::string(name_of(race)) + "_";
        all.push_back({name + "young", [race](Stage& stage) { town(stage, race, "blv=town_hall:1"); }});
        all.push_back({name + "grown", [race](Stage& stage) { town(stage, race); }});
        all.push_back({name + "building", [race](Stage& stage) { build(town(stage, race)); }});
        all.push_back({name + "burning", [race](Stage& stage) { burn(town(stage, race)); }});
        // The lambda copies `race` and `view`, because it runs after this function has returned
        // and `VIEWS` is gone.
        for (const auto& view : VIEWS)
            all.push_back({name + view.name,
                           [race, view](Stage& stage) { look_at(town(stage, race), view.cell, view.zoom); }});
    }
    return all;
}
