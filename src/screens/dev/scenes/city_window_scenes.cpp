#include "base/format.h"
#include "content/buildings.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/research.h"
#include "content/world.h"
#include "engine/scroll_area.h"
#include "game/city/hospital.h"
#include "game/city/resources.h"
#include "game/progress/activity.h"
#include "game/progress/quests.h"
#include "screens/dev/scenes.h"
#include "screens/dev/scenes/city_windows.h"
#include "screens/windows/city/list.h"

namespace {

using dev::Player;

constexpr Troop WARRIOR{TroopType::infantry, 1}, ARCHER{TroopType::archer, 2};

void look_at(Player& player, BuildingId key) { player.windows().open(window::building, key); }

template <class Change>
void look_at(Player& player, BuildingId key, Change change) {
    change(player.game());
    player.game().touch();
    look_at(player, key);
}

QueueEntry hour(const GameState& game) { return {.start = game.now() - 1200, .end = game.now() + 2400}; }

/// Everything is under way at once.
void keep_busy(GameState& game) {
    const QueueEntry time = hour(game);
    game.build_queue = {{time, "farm", 7}};
    game.train_queue = {{time, "barracks", WARRIOR, 120}};
    game.heal_queue = {time, {{ARCHER, 45}, {WARRIOR, 220}}};
    game.research_queue = {time, data().research.list.begin()->id, 1};
}

void speed_up(Player& player, QueueKind kind, BuildingId ref = {}) {
    keep_busy(player.game());
    player.game().touch();
    player.windows().open(window::speedup, kind, ref);
}

void make_poor(GameState& game) {
    game.resources = {{Resource::food, 120}, {Resource::wood, 60}};
    game.speedups.clear();
    game.gems = 7;
}

/// The first minute of a game.
void make_new(GameState& game) {
    for (auto& [key, level] : game.buildings) level = data().game.start.buildings.get(key);
    game.resources = data().game.start.resources;
}

void make_great(GameState& game) {
    for (auto& [key, level] : game.buildings) level = data().buildings.at(key).max_level;
    for (const ResearchItem& item : data().research.list) game.research[item.id] = item.max;
}

void burn(GameState& game) {
    game.wall_s = {.durability = 400, .at = game.now(), .burns_until = game.now() + 900, .hit_from = {}};
}

void hurt(GameState& game) { game.wounded = {{WARRIOR, rules::hospital_capacity(game) * 0.9}, {ARCHER, 60}}; }

void open_quests(Player& player, int chapter) {
    GameState& game = player.game();
    game.chapter = chapter;
    game.stats[Counter::collect] = 5;
    if (const QuestChapter* const now = rules::current_chapter(game))
        game.quest_claimed = {{now->tasks[0].id, true}};
    game.touch();
    player.windows().open(window::quests);
}

/// `days` in a row, the last of them yesterday, or today when the reward `is_taken`.
void open_daily(Player& player, int days, bool is_taken, bool is_busy) {
    GameState& game = player.game();
    game.daily.streak = days;
    game.daily.last = {game.today().number - !is_taken};
    rules::begin_day(game);
    if (is_busy)
        for (const ActivityTask& task : data().game.activity.tasks)
            if (task.id != "help"_id && task.id != "train"_id) game.stats[task.stat] += task.need;
    game.stats[Counter::camps_1] += is_busy ? 10 : 0;
    game.stats[Counter::trained] += 320;
    if (is_busy) game.daily.activity->opened.add(0);
    game.touch();
    player.windows().open(window::daily);
}

void scroll_down(Player& player) {
    player.wait(0.1);
    for (ScrollArea* const area : player.windows().window()->all<ScrollArea>()) area->set_offset(1e9);
}

/// A city in a kingdom, with an alliance, a shield and an enemy on his way. `show` opens one of its windows.
template <class Show>
void in_kingdom(dev::Stage& stage, Show show) {
    Player& player = stage.settle();
    GameState& city = *stage.kingdom.city();
    city.uid = "u1";
    city.alliance = "a1";
    city.shield_until = city.now() + 5000;
    for (const auto& [key, level] : {std::pair{"embassy", 3}, {"watchtower", 5}}) city.buildings[key] = level;
    city.build_queue = {{hour(city), "farm", 2}};
    OtherMarch enemy;
    enemy.id = "m1";
    enemy.name = "Владислава";
    enemy.tag = "ВОЛК";
    enemy.hero = "Эдгар";
    enemy.count = 1234;
    enemy.target.object = Id("p_" + std::string(city.uid.text()));
    enemy.arrive = city.now() + 250;
    stage.kingdom.seen.marches = {enemy};
    city.touch();
    player.wait(2);
    show(player);
    player.wait(0.6);
}

constexpr dev::CityWindow IN_KINGDOM[] = {
    {"settings", [](Player& player) { player.windows().open(window::settings); }},
    {"embassy", [](Player& player) { look_at(player, "embassy"); }},
    {"watchtower", [](Player& player) { look_at(player, "watchtower"); }},
    {"speedup",
     [](Player& player) { player.windows().open(window::speedup, QueueKind::build, BuildingId("farm")); }},
};

constexpr dev::CityWindow WINDOWS[] = {
    {"town_hall_new", [](Player& player) { look_at(player, "town_hall", make_new); }},
    {"town_hall", [](Player& player) { look_at(player, "town_hall"); }},
    {"town_hall_last", [](Player& player) { look_at(player, "town_hall", make_great); }},
    {"farm_new", [](Player& player) { look_at(player, "farm", make_new); }},
    {"farm_poor", [](Player& player) { look_at(player, "farm", make_poor); }},
    {"farm_busy", [](Player& player) { look_at(player, "farm", keep_busy); }},
    {"farm_nearly_done",
     [](Player& player) {
         look_at(player, "farm", [](GameState& game) {
             game.build_queue = {{{game.now() - 3600, game.now() + 50}, "farm", 7}};
         });
     }},
    {"mine_closed", [](Player& player) { look_at(player, "mine", make_new); }},
    {"barracks_new", [](Player& player) { look_at(player, "barracks", make_new); }},
    {"barracks", [](Player& player) { look_at(player, "barracks"); }},
    {"barracks_poor", [](Player& player) { look_at(player, "barracks", make_poor); }},
    {"barracks_busy", [](Player& player) { look_at(player, "barracks", keep_busy); }},
    {"barracks_last", [](Player& player) { look_at(player, "barracks", make_great); }},
    {"academy_closed", [](Player& player) { look_at(player, "academy", make_new); }},
    {"academy", [](Player& player) { look_at(player, "academy"); }},
    {"academy_busy", [](Player& player) { look_at(player, "academy", keep_busy); }},
    {"academy_last", [](Player& player) { look_at(player, "academy", make_great); }},
    {"hospital", [](Player& player) { look_at(player, "hospital"); }},
    {"hospital_full", [](Player& player) { look_at(player, "hospital", hurt); }},
    {"hospital_poor",
     [](Player& player) {
         look_at(player, "hospital", [](GameState& game) {
             hurt(game);
             game.resources[Resource::food] = 900;
         });
     }},
    {"hospital_busy", [](Player& player) { look_at(player, "hospital", keep_busy); }},
    {"wall", [](Player& player) { look_at(player, "wall"); }},
    {"wall_burning", [](Player& player) { look_at(player, "wall", burn); }},
    {"wall_burning_poor",
     [](Player& player) {
         look_at(player, "wall", [](GameState& game) {
             burn(game);
             make_poor(game);
         });
     }},
    {"wall_hurt",
     [](Player& player) {
         look_at(player, "wall", [](GameState& game) {
             game.wall_s = {.durability = 2000, .at = game.now(), .burns_until = game.now(), .hit_from = {}};
         });
     }},
    {"embassy", [](Player& player) { look_at(player, "embassy"); }},
    {"embassy_guests",
     [](Player& player) {
         look_at(player, "embassy", [](GameState& game) {
             const Hero& hero = *data().race_heroes(game.race).front();
             game.reinf_in = {{"u1",
                               "Владислава Бесстрашная",
                               "m1",
                               hero.id,
                               hero.name,
                               game.race,
                               {{WARRIOR, 320}, {ARCHER, 120}}},
                              {"u2", "Ждан", "m1", {}, "", Race::orcs, {{WARRIOR, 90}}}};
         });
     }},
    {"watchtower", [](Player& player) { look_at(player, "watchtower"); }},
    {"watchtower_raid",
     [](Player& player) {
         look_at(player, "watchtower", [](GameState& game) {
             const std::int64_t now = game.now();
             game.incoming = {{.id = "i1",
                               .ai = data().world.ai_cities.begin()->id,
                               .army = {{WARRIOR, 1234}},
                               .start = now,
                               .arrive = now + 300,
                               .from = {},
                               .why = "Ответный удар",
                               .path = {}}};
         });
     }},
    {"market_closed", [](Player& player) { look_at(player, "market", make_new); }},
    {"market", [](Player& player) { look_at(player, "market"); }},
    {"speedup_build", [](Player& player) { speed_up(player, QueueKind::build, "farm"); }},
    {"speedup_train", [](Player& player) { speed_up(player, QueueKind::train, "barracks"); }},
    {"speedup_heal", [](Player& player) { speed_up(player, QueueKind::heal); }},
    {"speedup_research", [](Player& player) { speed_up(player, QueueKind::research); }},
    {"speedup_poor",
     [](Player& player) {
         make_poor(player.game());
         speed_up(player, QueueKind::build, "farm");
     }},
    {"quests_new", [](Player& player) { open_quests(player, 0); }},
    {"quests", [](Player& player) { open_quests(player, 1); }},
    {"quests_long", [](Player& player) { open_quests(player, 5); }},
    {"quests_over", [](Player& player) { open_quests(player, 99); }},
    {"daily_new", [](Player& player) { open_daily(player, 0, false, false); }},
    {"daily", [](Player& player) { open_daily(player, 3, false, true); }},
    {"daily_taken", [](Player& player) { open_daily(player, 7, true, false); }},
    {"daily_end",
     [](Player& player) {
         open_daily(player, 3, false, true);
         scroll_down(player);
     }},
    {"barracks_end",
     [](Player& player) {
         look_at(player, "barracks");
         scroll_down(player);
     }},
    {"settings", [](Player& player) { player.windows().open(window::settings); }},
    {"speedup_done",
     [](Player& player) {
         speed_up(player, QueueKind::heal);
         player.wait(0.2);
         player.game().heal_queue = {};
         player.game().touch();
     }},
};

}  // namespace

std::span<const dev::CityWindow> dev::city_windows() { return WINDOWS; }

Player& dev::grown_town(Stage& stage, Race race) {
    Player& player = stage.alone({"fresh", "race=" + std::string(name_of(race)), "queues=2",
                                  "resv=84000,62000,41000,23500,900",
                                  "blv=town_hall:7,farm:6,sawmill:6,quarry:5,mine:4,barracks:5,archery:4,"
                                  "stable:3,hospital:4,academy:4,wall:5,watchtower:3,market:2,embassy:2"});
    GameState& game = player.game();
    game.speedups = {{Speedup::min_5, 7}, {Speedup::min_15, 4}, {Speedup::min_60, 1}};
    game.gems = 245;
    game.troops = {{WARRIOR, 1520}, {ARCHER, 340}};
    game.research = {{"harvest", 3}, {"weapons", 1}};
    game.touch();
    return player;
}

dev::Scenes dev::city_window_scenes() {
    Scenes scenes;
    for (const Race race : RACE_KEYS)
        for (const CityWindow& window : WINDOWS)
            scenes.push_back(
                {text::filled("%s_%s", name_of(race), window.name), [race, open = window.open](Stage& stage) {
                     open(grown_town(stage, race));
                     stage.player().wait(0.6);
                 }});
    for (const CityWindow& window : IN_KINGDOM)
        scenes.push_back({text::filled("kingdom_%s", window.name),
                          [open = window.open](Stage& stage) { in_kingdom(stage, open); }});
    return scenes;
}
