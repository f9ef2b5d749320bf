#include "kingdom/offline_world.h"
#include "screens/dev/scenes.h"

namespace {

using dev::Player;
using dev::Stage;

/// Somebody who looks out of his town, always over the same land.
MapView& look_out(Stage& stage, const std::string& race) {
    Player& player = stage.alone({"race=" + race});
    auto land = std::make_unique<Kingdom>(7, Kingdom::BASE, 1);
    offline_world::generate(*land, player.game().race);
    player.game().settle_on(std::move(land));
    player.screen.map_view().setup();
    player.screen.show_screen(MainScreen::Screen::map);
    return player.screen.map_view();
}

}  // namespace

dev::Scenes dev::map_scenes() {
    return {
        {"map_land", [](Stage& stage) { look_out(stage, "humans"); }},
        {"map_land_far",
         [](Stage& stage) {
             MapView& map = look_out(stage, "humans");
             map.set_camera(map.lens().zoomed(map.camera(), 0.01));
         }},
    };
}
