#include "screens/dev/map_stage.h"

#include "kingdom/offline_world.h"
#include "screens/dev/dev_kingdom.h"

MapView& dev::look_out(Player& player) {
    MapView& map = player.screen.map_view();
    map.setup();
    player.screen.show_screen(View::map);
    while (Texture::any_loading()) player.wait(0.01, 0.01);
    player.wait(3, 0.02);
    return map;
}

MapView& dev::at_home(Stage& stage, Race race, bool is_explored) {
    Player& player = stage.alone({"race=" + std::string(name_of(race))});
    auto land = std::make_unique<Kingdom>(7, Kingdom::BASE, 1);
    offline_world::generate(*land, race);
    player.game().settle_on(std::move(land));
    if (is_explored) reveal_all(player.game());
    return look_out(player);
}

void dev::wait_for_land(Stage& stage) { stage.player().wait(0.2, 0.02); }

void dev::zoom_to(Stage& stage, MapView& map, double zoom) {
    map.set_camera(map.lens().zoomed(map.camera(), zoom / map.camera().zoom));
    wait_for_land(stage);
}
