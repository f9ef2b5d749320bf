#include "screens/dev/picture_memory.h"

#include <fmt/core.h>

#include "engine/graphics_memory.h"
#include "kingdom/offline_world.h"
#include "mapview/pictures.h"
#include "screens/dev/map_stage.h"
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

std::string group_of(const std::string& what) {
    constexpr std::string_view SPRITES = "assets/sprites/";
    if (!what.starts_with(SPRITES)) return what;
    return what.substr(SPRITES.size(), what.find('/', SPRITES.size()) - SPRITES.size());
}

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
    do player.app.frame(0.1);
    while (Texture::any_loading() || Texture::any_arriving());
    player.app.frame(0.1);
}

}  // namespace

PictureMemory dev::city_memory(Stage& stage, Race race) {
    Player& player = grown_town(stage, race);
    draw_all(player);
    PictureMemory most;
    look(most, "city");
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

PictureMemory dev::map_memory(Stage& stage, bool is_painted) {
    constexpr std::int64_t PAINTED = 4242;  // comes with the game
    Player& player = stage.player();
    auto land = is_painted ? std::make_unique<Kingdom>(PAINTED, Kingdom::SIZE, 2)
                           : std::make_unique<Kingdom>(7, Kingdom::BASE, 1);
    if (!is_painted) offline_world::generate(*land, player.game().race);
    player.game().settle_on(std::move(land));
    staging::reveal_all(player.game());
    MapView& map = look_out(player);
    while (!map_pictures::ready()) player.wait(0.01, 0.01);

    PictureMemory most;
    const double near = MapLens::MAX_ZOOM, far = map.lens().min_zoom();
    constexpr int STEPS = 8;
    for (int step = 0; step <= STEPS; ++step) {
        const double zoom = near * std::pow(far / near, static_cast<double>(step) / STEPS);
        map.set_camera(map.lens().zoomed(map.camera(), zoom / map.camera().zoom));
        draw_all(player);
        look(most, fmt::format("zoom {:.2f}", zoom));
    }
    return most;
}
