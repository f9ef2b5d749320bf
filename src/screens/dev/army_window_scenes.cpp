/*
 * Fills a table of named scenes that show either the window of a map object or the march window.
 * Behind each name, at_home makes a lone player with a generated land and an open map, nearest
 * finds the object closest to his city, and the window is opened on it. The object scenes share
 * one template and differ by kind; the march scenes also choose race, starting words and order.
 */
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "kingdom/offline_world.h"
#include "screens/dev/dev_kingdom.h"
#include "screens/dev/scenes.h"
#include "screens/windows/list.h"

namespace {

using dev::Player;
using dev::Stage;

/// Somebody who plays alone, always in the same land, of which he has seen all.
Player& at_home(Stage& stage, Race race, const char* state = "setup=army") {
    Player& player = stage.alone({"race=" + std::string(name_of(race)), state});
    auto land = std::make_unique<Kingdom>(7, Kingdom::BASE, 1);
    offline_world::generate(*land, race);
    player.game().settle_on(std::move(land));
    // Comes after settle_on, because reveal_all fits the fog to the game it is given before
    // opening it.
    dev::reveal_all(player.game());
    player.screen.map_view().setup();
    player.screen.show_screen(View::map);
    while (Texture::any_loading()) player.wait(0.01, 0.01);
    player.wait(0.5);
    return player;
}

/// The nearest one of a kind, and of that sort where one is named.
Id nearest(const GameState& game, ObjectKind kind, Id sub = {}) {
    // Walks through the objects of the kind and keeps the closest to the home city. The comparison
    // is strict, so of two equally near ones the first stays. Without a match the result is an
    // empty Id, which the callers pass on to the window as it is.
    const MapObject* found = nullptr;
    for (const MapObject* const object : game.kingdom->objects.of(kind)) {
        if (!sub.empty() && object->sub != sub) continue;
        if (!found || object->at().distance(game.home_pos()) < found->at().distance(game.home_pos()))
            found = object;
    }
    return found ? found->id : Id();
}

template <ObjectKind KIND>
void object_there(Stage& stage) {
    Player& player = at_home(stage, Race::humans);
    player.windows().open(window::object, nearest(player.game(), KIND), std::vector<Id>());
    player.wait(0.5);
}

void march_out(Stage& stage, Race race, const char* state, ObjectKind kind, MarchKind order) {
    Player& player = at_home(stage, race, state);
    player.windows().open(window::march, nearest(player.game(), kind), order, Vec2());
    player.wait(0.5);
}

}  // namespace

// "fresh" without "setup" asks for a new game without the grown town, so march_newcomer differs
// from march_full in its troops as well as its race.
dev::Scenes dev::army_window_scenes() {
    using enum ObjectKind;
    return {
        {"object_camp", &object_there<camp>},
        {"object_roam", &object_there<roam>},
        {"object_mana", &object_there<mana>},
        {"object_node", &object_there<node>},
        {"object_ruins", &object_there<ruins>},
        {"object_boss", &object_there<boss>},
        {"object_ai", &object_there<ai>},
        {"march_newcomer",
         [](Stage& stage) { march_out(stage, Race::humans, "fresh", camp, MarchKind::attack); }},
        {"march_full",
         [](Stage& stage) { march_out(stage, Race::elves, "setup=army", camp, MarchKind::attack); }},
        {"march_boss",
         [](Stage& stage) { march_out(stage, Race::orcs, "setup=army", boss, MarchKind::attack); }},
    };
}
