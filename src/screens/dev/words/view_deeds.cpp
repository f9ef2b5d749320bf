/*
 * Carries out developer words on the running client: it fakes a screen cutout, lowers the frame
 * detail, raises a building, moves the map's view or follows a quest task. Words without the
 * numbers or name they need return before changing anything, except for zoom, which falls back to
 * the smallest. Changes of zoom go through set_zoom, while the arena is watched by a task of its
 * own, frame after frame.
 */
#include "content/quests.h"
#include "engine/device.h"
#include "engine/frame_detail.h"
#include "engine/frames.h"
#include "game/city/buildings.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"
#include "screens/windows/season/arena_replay.h"
#include "staging/town.h"

namespace {

/// The insets that a phone with this hole reports.
Sides insets_beside(const Rect& hole, Vec2 screen) {
    // Only a hole within one unit of a side edge counts: on a screen 800 wide, one from 760 to 800
    // gives a right inset of 40, while one from 300 to 340 gives none.
    Sides insets{};
    if (hole.left <= 1) insets.left = hole.right;
    if (hole.right >= screen.x - 1) insets.right = screen.x - hole.left;
    return insets;
}

}  // namespace

// The level is read back after the camera is set, so that the map is told the one that belongs to
// the new zoom.
void dev::set_zoom(MapView& map, double zoom) {
    Camera camera = map.camera();
    camera.zoom = zoom;
    map.set_camera(camera);
    map.zoom_level_changed(map.zoom_level());
}

/// As if the screen had a hole there. A negative x counts from its right edge.
void dev::cut_screen(Player& player, const Said& said) {
    const std::vector<double> place = said.numbers();
    if (place.size() != 4) return;
    Canvas& canvas = player.app.canvas;
    const Vec2 screen = canvas.size();
    const double left = place[0] < 0 ? screen.x + place[0] : place[0];
    const Rect hole = Rect::sized(left, place[1], std::max(0.0, place[2]), std::max(0.0, place[3]));
    const double pixels = canvas.scale();
    const Sides insets = insets_beside(hole, screen);
    // The hole is in canvas units and the device's values are in pixels, hence the factor. The HUD
    // is fitted last, once the new insets are in place.
    player.change(device().cutouts,
                  {{hole.left * pixels, hole.top * pixels, hole.right * pixels, hole.bottom * pixels}});
    player.change(device().safe_area, {insets.left * pixels, 0, insets.right * pixels, 0});
    player.sheet = canvas.add_layer(100);
    player.sheet.draw_box(
        hole, {.fill = BLACK, .radius = Box::Corners(std::trunc(std::min(hole.width(), hole.height()) / 2))});
    player.screen.parts().hud.fit();
}

void dev::thin_out(Player& player, const Said& said) {
    const std::vector<double> size = said.numbers("x");
    if (size.size() != 2) return;
    // The tighter side decides: half the design width with a third of its height gives a third.
    player.change(most_frame_detail, std::min(size[0] / Canvas::DESIGN.x, size[1] / Canvas::DESIGN.y));
    player.app.canvas.refresh();
}

// Runs without end, so the player must outlive the task. It acts only when the arena layer has
// appeared or vanished since the last frame; the continue still passes through the wait in the
// loop's header.
Task<> dev::hurry_arena(Player& player) {
    constexpr int FAST = 60;
    Pacing& pacing = player.screen.frame_rate();
    for (bool was_there = false;; co_await frames::ended()) {
        const bool is_there = arena::layer(player.app.controls) != nullptr;
        if (std::exchange(was_there, is_there) == is_there) continue;
        if (!is_there)
            pacing.try_out(pacing.tried());  // sets the display anew
        else if (device().set_refresh_rate)
            device().set_refresh_rate(FAST);
    }
}

/// The client celebrates it, unless it is as high as it can be.
void dev::raise_building(Player& player, const Said& said) {
    const auto key = said.is_on() ? rules::TOWN_HALL : BuildingId::known(said.text());
    GameState& game = player.game();
    if (!key || !game.buildings.contains(*key)) return;
    const int before = game.buildings[*key];
    staging::set_level(game, *key, before + 1);
    if (game.buildings[*key] == before) return;
    game.touch();
    // A staged city is shown as it is, without a celebration.
    if (!said.all.has("setup") && !said.all.has("rookie")) return;
    player.screen.hud_parts().refresh();
    if (*key == rules::TOWN_HALL) player.screen.hud_parts().celebrate_town_hall(0);
}

void dev::look(Player& player, const staging::Sight& sight) {
    MapView& map = player.screen.map_view();
    player.screen.parts().guide.focus_map(sight.cell);
    if (sight.level) set_zoom(map, map.lens().level_zoom(*sight.level));
    // Comes after the level, so an explicit zoom wins where a sight has both.
    if (sight.zoom > 0) set_zoom(map, sight.zoom);
    map.select(sight.selected);
    if (!sight.order || sight.selected.empty()) return;
    // The first selected id must be that of a march, as the lookup's result is dereferenced. The
    // order is begun and dragged to its target, but not ended here.
    const Id army = sight.selected.front();
    const Vec2 from =
        map.to_canvas(rules::march_pos(player.game(), *rules::march_by_id(player.game(), army)));
    if (map.column_order_begin(army, from)) map.column_order_move(map.to_canvas(*sight.order));
}

void dev::focus(Player& player, const Said& said) {
    const std::vector<double> place = said.numbers();
    if (place.size() < 2) return;
    player.screen.parts().guide.focus_map({place[0], place[1]});
}

void dev::zoom(Player& player, const Said& said) {
    MapView& map = player.screen.map_view();
    // What is no number counts as 0 and so becomes the smallest zoom. The camera is clamped
    // afterwards, with the new zoom in it.
    set_zoom(map, std::max(said.real(), map.lens().min_zoom()));
    map.set_camera(map.lens().clamped(map.camera()));
}

void dev::go_to_task(Player& player, const Said& said) {
    const std::vector<std::string> words = said.list();
    const auto type = words.empty() ? std::nullopt : kind_named<TaskType>(words[0]);
    if (!type) return;
    const QuestTask task{.type = *type, .key = rules::TOWN_HALL};
    player.screen.parts().guide.goto_quest(task);
    // Comes after goto_quest, so that a window which that has opened is closed too.
    if (words.size() > 1 && words[1] == "close") player.windows().close();
}
