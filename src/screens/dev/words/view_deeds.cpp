#include "base/text.h"
#include "content/quests.h"
#include "engine/device.h"
#include "game/city/buildings.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"

namespace {

std::optional<Rect> rect_of(const std::vector<std::string>& parts) {
    if (parts.size() != 4) return std::nullopt;
    double numbers[4];
    for (int i = 0; i < 4; ++i) numbers[i] = std::strtod(parts[static_cast<std::size_t>(i)].c_str(), nullptr);
    return Rect::sized(numbers[0], numbers[1], numbers[2], numbers[3]);
}

/// The insets that a phone with this hole reports.
Sides insets_beside(const Rect& hole, Vec2 screen) {
    Sides insets{};
    if (hole.left <= 1) insets.left = hole.right;
    if (hole.right >= screen.x - 1) insets.right = screen.x - hole.left;
    return insets;
}

}  // namespace

void dev::set_zoom(MapView& map, double zoom) {
    Camera camera = map.camera();
    camera.zoom = zoom;
    map.set_camera(camera);
    map.zoom_level_changed(map.zoom_level());
}

bool dev::is_place(Vec2 cell) {
    constexpr double FARTHEST = 10'000;
    return std::abs(cell.x) <= FARTHEST && std::abs(cell.y) <= FARTHEST;
}

bool dev::is_zoom(double zoom) { return zoom >= 0.001 && zoom <= 1000; }

/// As if the screen had a hole there. A negative x counts from its right edge.
void dev::cut_screen(Player& player, const Said& said) {
    std::optional<Rect> hole = rect_of(said.list());
    if (!hole) return;
    Canvas& canvas = player.app.canvas;
    const Vec2 screen = canvas.size();
    if (hole->left < 0) hole = hole->moved({screen.x, 0});
    const double pixels = canvas.scale();
    const Sides insets = insets_beside(*hole, screen);
    device().cutouts = {
        {hole->left * pixels, hole->top * pixels, hole->right * pixels, hole->bottom * pixels}};
    device().safe_area = {insets.left * pixels, 0, insets.right * pixels, 0};
    player.sheet = canvas.add_layer(100);
    player.sheet.draw_box(
        *hole,
        {.fill = BLACK, .radius = Box::Corners(std::trunc(std::min(hole->width(), hole->height()) / 2))});
    player.screen.parts().hud.fit();
}

/// The client celebrates it.
void dev::raise_building(Player& player, const Said& said) {
    const auto key = said.is_on() ? rules::TOWN_HALL : BuildingId::known(said.text());
    if (!key || !player.game().buildings.contains(*key)) return;
    ++player.game().buildings[*key];
    player.game().touch();
}

void dev::look(Player& player, const staging::Sight& sight) {
    MapView& map = player.screen.map_view();
    player.screen.parts().guide.focus_map(sight.cell);
    if (sight.level) set_zoom(map, map.lens().level_zoom(*sight.level));
    if (sight.zoom > 0) set_zoom(map, sight.zoom);
    map.select(sight.selected);
    if (!sight.order || sight.selected.empty()) return;
    const Id army = sight.selected.front();
    const Vec2 from =
        map.to_canvas(rules::march_pos(player.game(), *rules::march_by_id(player.game(), army)));
    if (map.column_order_begin(army, from)) map.column_order_move(map.to_canvas(*sight.order));
}

void dev::focus(Player& player, const Said& said) {
    const std::vector<std::string> place = said.list();
    if (place.size() < 2) return;
    const Vec2 cell{std::strtod(place[0].c_str(), nullptr), std::strtod(place[1].c_str(), nullptr)};
    if (is_place(cell)) player.screen.parts().guide.focus_map(cell);
}

void dev::zoom(Player& player, const Said& said) {
    MapView& map = player.screen.map_view();
    const double wanted = std::max(said.real(), map.lens().min_zoom());
    if (!is_zoom(wanted)) return;
    set_zoom(map, wanted);
    map.set_camera(map.lens().clamped(map.camera()));
}

void dev::go_to_task(Player& player, const Said& said) {
    const std::vector<std::string> words = said.list();
    const auto type = words.empty() ? std::nullopt : kind_named<TaskType>(words[0]);
    if (!type) return;
    const QuestTask task{.type = *type, .key = rules::TOWN_HALL};
    player.screen.parts().guide.goto_quest(task);
    if (words.size() > 1 && words[1] == "close") player.windows().close();
}
