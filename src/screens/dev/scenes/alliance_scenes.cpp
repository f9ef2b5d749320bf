#include "base/format.h"
#include "kingdom/kingdom.h"
#include "screens/dev/scenes.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/army/list.h"

namespace {

using dev::Player;
using dev::Stage;

constexpr double APPEARS = 1;
const std::string LONGEST_NAME = "ЩЩЩЩЩЩЩЩЩЩЩЩЩЩЩЩ";

/// Somebody who has just come to his city.
Player& settle(Stage& stage, Race race = Race::humans) {
    Player& player = stage.settle(race);
    const auto reads = [] { return Texture::any_loading() || Texture::any_arriving(); };
    while (!player.seen("nav_bottom") || reads()) player.app.frame(0.02);
    return player;
}

void open(Player& player) {
    player.windows().open(window::alliance);
    player.wait(APPEARS);
}

void ways_in(Stage& stage, const StandIn::Manner& manner = {}) {
    Player& player = settle(stage);
    stage.kingdom.seen.alliances = {{"a1"_id, "Стражи Севера", "СЕВ", 50, 50},
                                    {"a2"_id, "Вольные", "ВОЛЯ", 12, 50},
                                    {"a3"_id, "Щит и меч королевства Т", "ЩИТ", 49, 50}};
    stage.kingdom.orders = manner;
    open(player);
}

/// A member, with as many allies as there can be.
Player& member(Stage& stage, Race race = Race::humans) {
    constexpr int MEMBERS = 50;
    Player& player = settle(stage, race);
    StandIn::Seen& seen = stage.kingdom.seen;
    seen.group = {"a1", "Стражи Севера", "СЕВ", MEMBERS};
    seen.alliance = {.id = "a1"_id, .tag = "СЕВ", .help = 3};
    for (int i = 0; i < MEMBERS; ++i) {
        seen.alliance.members.push_back({.uid = Id(text::filled("ally_%d", i)),
                                         .name = i == 0 ? LONGEST_NAME : text::filled("Правитель %d", i),
                                         .power = 1'250'000 - 20'000 * i,
                                         .level = 25 - i / 2,
                                         .race = RACE_KEYS[static_cast<std::size_t>(i) % RACE_KEYS.size()],
                                         .map = i % 4 == 3 ? MapName::war : MapName::home,
                                         .x = 20.0 + i,
                                         .y = 30,
                                         .online = i % 3 == 0});
    }
    stage.kingdom.city()->alliance = "a1"_id;
    stage.kingdom.city()->touch();
    player.wait(APPEARS);
    return player;
}

void rallies(Stage& stage) {
    Player& player = member(stage);
    const auto launch = static_cast<std::int64_t>(player.game().now()) + 290;
    stage.kingdom.seen.alliance.rallies = {{.id = "r1"_id,
                                            .boss = "boss"_id,
                                            .boss_name = "Логово дракона",
                                            .leader_name = LONGEST_NAME,
                                            .launch_at = launch,
                                            .members = 3},
                                           {.id = "r2"_id,
                                            .boss = "boss"_id,
                                            .boss_name = "Каменный тролль",
                                            .leader_name = "Рагнар",
                                            .launch_at = launch + 1500,
                                            .members = 1,
                                            .joined = true}};
    open(player);
}

/// Something that alliances fight for, beside the player's city.
Id site(Player& player, ObjectKind kind, Id holder) {
    GameState& game = player.game();
    const Vec2 place = game.home_pos() + Vec2{6, 0};
    game.kingdom->objects.put({.id = "site"_id,
                               .kind = kind,
                               .x = place.x,
                               .y = place.y,
                               .alliance = holder,
                               .tag = "СЕВ",
                               .durability = 9000,
                               .durability_max = 10000});
    return "site"_id;
}

void fort(Stage& stage, Id holder) {
    Player& player = member(stage);
    player.windows().open(window::object, site(player, ObjectKind::afort, holder), std::vector<Id>());
    player.wait(APPEARS);
}

}  // namespace

dev::Scenes dev::alliance_scenes() {
    return {
        {"alliance_none", [](Stage& stage) { ways_in(stage); }},
        {"alliance_loading", [](Stage& stage) { ways_in(stage, {.after = 60}); }},
        {"alliance_not_loaded", [](Stage& stage) { ways_in(stage, {.lost = true}); }},
        {"alliance_members", [](Stage& stage) { open(member(stage)); }},
        {"alliance_leaving",
         [](Stage& stage) {
             Player& player = member(stage);
             stage.kingdom.seen.alliance.members.resize(1);
             open(player);
             player.press("leave");
             player.wait(APPEARS);
         }},
        {"alliance_rallies", &rallies},
        {"alliance_rally_call",
         [](Stage& stage) {
             Player& player = member(stage);
             player.windows().open(window::rally, site(player, ObjectKind::afort, "a2"_id));
             player.wait(APPEARS);
         }},
        {"alliance_fort", [](Stage& stage) { fort(stage, "a1"_id); }},
        {"alliance_fort_of_others", [](Stage& stage) { fort(stage, "a2"_id); }},
        {"alliance_garrison",
         [](Stage& stage) {
             Player& player = member(stage, Race::orcs);
             player.windows().open(window::garrison, site(player, ObjectKind::afort, "a1"_id));
             player.wait(APPEARS);
         }},
    };
}
