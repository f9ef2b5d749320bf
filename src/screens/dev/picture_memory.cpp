/*
 * Measures how much graphics memory pictures take and keeps the moment with the highest total. One
 * measurement opens the windows of a city one by one, the others go through the zooms of a map,
 * plain or with painted ground. Before each look all pictures have to be read and drawn, since
 * otherwise the total would be too small. The result carries the total, the name of the moment and
 * the shares of the groups.
 */
#include "screens/dev/picture_memory.h"

#include <fmt/core.h>

#include <filesystem>
#include <set>

#include "base/files.h"
#include "base/json_reader.h"
#include "base/json_writer.h"
#include "engine/graphics_memory.h"
#include "kingdom/offline_world.h"
#include "mapview/pictures.h"
#include "screens/dev/kingdoms.h"
#include "screens/dev/scenes/city_windows.h"
#include "screens/windows/army/list.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/season/list.h"
#include "staging/land.h"

namespace {

using dev::CityWindow;
using dev::PictureMemory;
using dev::Player;

/// Windows of all subjects, beside those of the buildings.
constexpr CityWindow OTHERS[] = {
    {"heroes", [](Player& player) { player.windows().open(window::heroes, HeroId()); }},
    {"summon", [](Player& player) { player.windows().open(window::summon, std::optional<Chest>()); }},
    {"items", [](Player& player) { player.windows().open(window::items); }},
    {"shop", [](Player& player) { player.windows().open(window::shop, ShopTab::shop); }},
    {"profile",
     [](Player& player) { player.windows().open(window::profile, std::optional<PublicProfile>()); }},
    {"avatar", [](Player& player) { player.windows().open(window::avatar); }},
    {"army", [](Player& player) { player.windows().open(window::army); }},
    {"reports", [](Player& player) { player.windows().open(window::reports); }},
    {"rookie", [](Player& player) { player.windows().open(window::rookie, 1); }},
    {"calendar", [](Player& player) { player.windows().open(window::events, EventsTab::calendar); }},
    {"expedition", [](Player& player) { player.windows().open(window::events, EventsTab::expedition); }},
};

// "assets/sprites/heroes/a.png" belongs to "heroes": the prefix has 15 characters, the next slash
// is at 21, and 6 characters are taken. Painted ground is asked for first, wherever it lies, and
// what is outside of the sprites keeps its full name.
std::string group_of(const std::string& what) {
    constexpr std::string_view SPRITES = "assets/sprites/";
    if (what.ends_with(".ctex")) return "painted ground";
    if (!what.starts_with(SPRITES)) return what;
    return what.substr(SPRITES.size(), what.find('/', SPRITES.size()) - SPRITES.size());
}

// An equal or smaller total changes nothing. A larger one replaces everything, so the groups
// always belong to the same moment as the total.
void look(PictureMemory& most, std::string moment) {
    const std::size_t bytes = graphics_memory::total();
    if (bytes <= most.bytes) return;
    most = {bytes, std::move(moment), {}};
    for (const graphics_memory::Use& use : graphics_memory::uses())
        most.groups[group_of(use.what)] += use.bytes;
}

/// Until all that is seen has been read, and has reached the graphics chip with the last frame.
void draw_all(Player& player) {
    player.wait(0.3);
    player.app.frame(0.1);
    player.wait_for_pictures();
    player.app.frame(0.1);
}

/// From near to far.
PictureMemory memory_of_zooms(Player& player, MapView& map) {
    while (!map_pictures::ready()) player.wait(0.01, 0.01);
    PictureMemory most;
    const double near = MapLens::MAX_ZOOM, far = map.lens().min_zoom();
    constexpr int STEPS = 8, UNSEEN = 10;  // frames, after which a picture can make room
    // Each step multiplies the zoom by the same factor, and both ends are included. From 2 to 0.5
    // the middle step, 4 of 8, is at 1.
    for (int step = 0; step <= STEPS; ++step) {
        const double zoom = near * std::pow(far / near, static_cast<double>(step) / STEPS);
        // zoomed() is given a factor and not a zoom, hence the division by what the camera has
        // now.
        map.set_camera(map.lens().zoomed(map.camera(), zoom / map.camera().zoom));
        player.wait(0.1, 0.05);
        map.ground_paint().finish();
        draw_all(player);
        for (int i = 0; i < UNSEEN; ++i) player.app.frame(0.02);
        look(most, fmt::format("zoom {:.2f}", zoom));
    }
    return most;
}

/// The holy site with the most different pictures around it.
Vec2 busiest_place(const Kingdom& kingdom) {
    // Half the width and height, in cells, of the part around a site that is counted.
    constexpr Vec2 HALF{70, 32};  // of what is seen where the near ground begins
    Vec2 place = kingdom.center();
    std::size_t most = 0;
    for (const MapObject* const site : kingdom.objects.of(ObjectKind::holy)) {
        std::set<std::tuple<ObjectKind, std::string_view, Race>> kinds;
        for (const MapObject* const object :
             kingdom.objects.in(Rect::around(site->at() - HALF, site->at() + HALF)))
            kinds.emplace(object->kind, object->sub.text(), object->race);
        // Different pictures count, not objects: twenty equal camps are one entry in the set.
        // Among equals the first site stays, and without any site the middle of the kingdom does.
        if (kinds.size() <= most) continue;
        most = kinds.size();
        place = site->at();
    }
    return place;
}

/// Tiles that are not painted weigh as much as the others.
void fill_up(const std::string& set, const Kingdom& kingdom) {
    PaintedLand land;
    const std::string manifest = set + "/manifest.json";
    if (json::parse(files::read(manifest), land)) return;
    const auto painted =
        std::ranges::find_if(land.files, [](const auto& file) { return file.first.starts_with("t_"); });
    // Copies, not references, because the same container grows in the loops below.
    const auto [first, weight] = *painted;
    // A tile counts as soon as its first cell lies within the kingdom, so the last one may reach
    // over the edge.
    for (int y = 0; y * PaintedLand::TILE < kingdom.size(); ++y)
        for (int x = 0; x * PaintedLand::TILE < kingdom.size(); ++x) {
            const std::string name = fmt::format("t_{}_{}.ctex", x, y);
            if (land.files.contains(name)) continue;
            // A hard link gives the tile a name of its own without writing its content once more.
            std::filesystem::create_hard_link(set + '/' + first, set + '/' + name);
            land.files[name] = weight;
        }
    // Written after the links, so that the manifest names no tile before its file is there.
    files::replace(manifest, json::text(land));
}

}  // namespace

PictureMemory dev::city_memory(Stage& stage, Race race) {
    Player& player = grown_town(stage, race);
    draw_all(player);
    PictureMemory most;
    look(most, "city");
    // Each window is closed and the city drawn again before the next one opens, so that no two of
    // them are open together.
    const auto look_into = [&](const CityWindow& window) {
        window.open(player);
        draw_all(player);
        look(most, std::string(window.name));
        player.windows().close_all();
        draw_all(player);
    };
    for (const CityWindow& window : city_windows()) look_into(window);
    for (const CityWindow& window : OTHERS) look_into(window);
    return most;
}

PictureMemory dev::map_memory(Stage& stage) {
    Player& player = stage.player();
    auto land = std::make_unique<Kingdom>(7, Kingdom::BASE, 1);
    offline_world::generate(*land, player.game().race);
    // The land is generated before it is handed over, since the pointer is empty after the move.
    player.game().settle_on(std::move(land));
    staging::reveal_all(player.game());
    return memory_of_zooms(player, look_out(player));
}

PictureMemory dev::painted_memory(Stage& stage) {
    constexpr int SIDE = 1200;
    const Kingdom& kingdom = settled(SIDE);
    const Vec2 place = busiest_place(kingdom);
    const PaintedPlace ground(kingdom, place);
    fill_up(ground.set(), kingdom);
    MapView& map = in_kingdom(stage, SIDE);
    // Named before setup() and taken back after the last look, so that later scenes do not begin
    // with this ground.
    LandPaint::tried = ground.set();
    map.setup();
    map.center_on(place);
    const PictureMemory most = memory_of_zooms(stage.player(), map);
    LandPaint::tried.clear();
    return most;
}
