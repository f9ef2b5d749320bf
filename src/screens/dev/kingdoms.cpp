/*
 * Keeps kingdoms full of rulers and alliances, puts a player into one of them, and paints ground
 * into a temporary folder. settled builds a kingdom at the first call for a side and hands out the
 * same one afterwards; in_kingdom lends it to the player's game together with a navigation grid
 * kept in the same way.
 */
#include "screens/dev/kingdoms.h"

#include <filesystem>

#include "base/files.h"
#include "kingdom/settled_kingdom.h"
#include "nav/nav_grid.h"
#include "paint/kingdom_painter.h"
#include "staging/land.h"

Kingdom& dev::settled(int side) {
    constexpr const char* TAGS[] = {"ЛИС", "ВОЛК", "ЯСТ"};
    static std::map<int, std::unique_ptr<SettledKingdom>> all;
    std::unique_ptr<SettledKingdom>& life = all[side];
    if (life) return life->kingdom;
    life = std::make_unique<SettledKingdom>(42, side, 2);
    life->settle(side > 300 ? 1500 : 60);
    MapObjects& objects = life->kingdom.objects;
    // Ids are gathered first, so that the list is not being walked while change works on the
    // objects.
    std::vector<Id> cities;
    for (const MapObject* const city : objects.of(ObjectKind::player)) cities.push_back(city->id);
    for (std::size_t i = 0; i < cities.size(); ++i)
        objects.change(cities[i], [&](MapObject& city) {
            city.name = "Правитель " + std::to_string(i + 1);
            city.level = static_cast<int>(3 + i % 12);
            // Rulers with an even index stay without an alliance. The odd ones take turns: 1 joins
            // a1, 3 joins a0, 5 joins a2, each with the tag of the same index.
            if (i % 2 == 0) return;
            city.alliance = Id("a" + std::to_string(i % 3));
            city.tag = TAGS[i % 3];
        });
    for (const ObjectKind kind : {ObjectKind::gate, ObjectKind::holy}) {
        std::vector<Id> ids;
        for (const MapObject* const object : objects.of(kind)) ids.push_back(object->id);
        // Every second object is held, the first included; the ones between stay free.
        for (std::size_t i = 0; i < ids.size(); i += 2)
            objects.change(ids[i], [&](MapObject& object) {
                object.alliance = Id("a" + std::to_string(i % 3));
                object.tag = TAGS[i % 3];
            });
    }
    return life->kingdom;
}

MapView& dev::in_kingdom(Stage& stage, int side) {
    Player& player = stage.alone({"race=humans"});
    GameState& game = player.game();
    static std::map<int, NavGrid> grids;
    Kingdom& land = settled(side);
    // try_emplace builds the grid only when this side has none yet. Land and grid are static, so
    // they outlive the game that borrows them.
    game.settle_on(land, grids.try_emplace(side, land).first->second);
    const MapObject& city = *game.kingdom->objects.of(ObjectKind::player).front();
    game.uid = city.uid;
    game.home_cell = city.at();
    // Must agree with settled, where a1 goes with the second tag, or the player's allies would not
    // be recognised as his.
    game.alliance = "a1";
    game.alliance_tag = "ВОЛК";
    staging::reveal_all(game);
    return look_out(player);
}

dev::PaintedPlace::PaintedPlace(const Kingdom& kingdom, Vec2 place)
    : folder_(std::filesystem::temp_directory_path() / "painted.XXXXXX") {
    // mkdtemp writes the real name over the six X in place, so folder_ is the true path from here
    // on.
    if (!mkdtemp(folder_.data())) throw files::Error(folder_, errno);
    paint::paint_kingdom(kingdom, {.folder = folder_, .around = place});
}

dev::PaintedPlace::~PaintedPlace() { std::filesystem::remove_all(folder_); }

// Takes the first entry the painter left in the folder, so there must be one.
std::string dev::PaintedPlace::set() const { return folder_ + '/' + files::list(folder_).front(); }
