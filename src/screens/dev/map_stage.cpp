/*
 * Brings a player to the map, moves the camera, and gathers moments of an animation on one sheet.
 * at_home prepares the land and leaves the rest to look_out, which returns only after the pictures
 * are there and some time has passed. A Film cuts out a piece of the canvas at each take and lays
 * the pieces out when it is destroyed.
 */
#include "screens/dev/map_stage.h"

#include "kingdom/offline_world.h"
#include "staging/land.h"

MapView& dev::look_out(Player& player) {
    MapView& map = player.screen.map_view();
    map.setup();
    player.screen.show_screen(View::map);
    player.wait_for_pictures();
    player.wait(3, 0.02);
    return map;
}

MapView& dev::at_home(Stage& stage, Race race, bool is_explored) {
    Player& player = stage.alone({"race=" + std::string(name_of(race))});
    auto land = std::make_unique<Kingdom>(7, Kingdom::BASE, 1);
    offline_world::generate(*land, race);
    player.game().settle_on(std::move(land));
    // Done before look_out, so that the map is first drawn without fog.
    if (is_explored) staging::reveal_all(player.game());
    return look_out(player);
}

void dev::wait_for_land(Stage& stage) { stage.player().wait(0.2, 0.02); }

void dev::zoom_to(Stage& stage, MapView& map, double zoom) {
    // The lens takes a factor, not a zoom, so the wanted zoom is divided by the present one: from
    // 0.5 to 1.6 is 3.2.
    map.set_camera(map.lens().zoomed(map.camera(), zoom / map.camera().zoom));
    wait_for_land(stage);
}

void dev::Film::take(Vec2 cell) {
    App& app = stage_.player().app;
    // Draws a frame, so that the snapshot shows the present state.
    app.frame(0.001);
    const Vec2 size = app.canvas.size(), middle = map_.to_canvas(cell);
    // Each piece is as large as its place on the sheet: a canvas 1200 wide with 4 columns gives
    // 150 to either side.
    const Vec2 half{size.x / columns_ / 2, size.y / rows_ / 2};
    const Texture all = app.canvas.snapshot();
    // The snapshot may have more pixels than the canvas has units; 2400 for 1200 gives 2, by which
    // the part is multiplied.
    const double scale = all.width() / size.x;
    const Rect part = Rect::around(middle - half, middle + half);
    pictures_.push_back(
        {all, {part.left * scale, part.top * scale, part.right * scale, part.bottom * scale}});
}

void dev::Film::take(std::initializer_list<double> pauses, Vec2 cell) {
    // Pauses add up: each is counted from the take before it.
    for (const double pause : pauses) {
        stage_.player().wait(pause, 0.05);
        take(cell);
    }
}

// The sheet belongs to the stage and stays after the Film is gone, so the stage must outlive it.
dev::Film::~Film() {
    const Vec2 size = stage_.player().app.canvas.size(), cell{size.x / columns_, size.y / rows_};
    const double gap = pictures_.size() > 1 ? 3 : 0;
    Item& sheet = stage_.sheets.emplace_back(stage_.player().app.canvas.add_layer(100));
    sheet.draw_rect(Rect::sized(0, 0, size.x, size.y), BLACK);
    // Fills row by row: with 4 columns, picture 5 lands in the second column of the second row.
    // More pictures than columns times rows would fall below the canvas.
    for (int i = 0; i < static_cast<int>(pictures_.size()); ++i) {
        const auto& [picture, part] = pictures_[static_cast<std::size_t>(i)];
        sheet.draw_texture_part(
            picture, Rect::sized(i % columns_ * cell.x, i / columns_ * cell.y, cell.x - gap, cell.y - gap),
            part);
    }
}
