#include "base/format.h"
#include "content/heroes.h"
#include "content/research.h"
#include "content/world.h"
#include "engine/frames.h"
#include "game/city/hospital.h"
#include "game/march/battle_report.h"
#include "game/march/reports.h"
#include "game/progress/quests.h"
#include "screens/dev/map_stage.h"
#include "screens/dev/scenes.h"
#include "screens/hud/shield_card.h"
#include "screens/shell/guide.h"
#include "screens/shell/popup.h"

namespace {

using dev::Player;
using dev::Stage;

// The one troop kind that the garrison, the armies, the wounded, the raid and the reports here
// share.
constexpr Troop FOOT{TroopType::infantry, 1};
// Adjacent literals are joined, so the first piece must end with its comma; without it,
// mage_tower:5 and hospital:6 would run together.
constexpr const char* GROWN =
    "blv=town_hall:9,farm:8,sawmill:8,quarry:8,mine:7,academy:8,barracks:7,archery:7,stable:6,mage_tower:5,"
    "hospital:6,market:4,embassy:4,watchtower:4,wall:8";

// Both numbers count from now, one back and one ahead: 300 done and 900 left make an entry of 1200
// that is a quarter through.
QueueEntry under_way(const GameState& game, int done, int left) {
    return {.start = game.now() - done, .end = game.now() + left};
}

// Takes the bare race and puts "race=" before it; what is not set here stays as stage.alone()
// gives it.
Player& young(Stage& stage, const char* race = "humans") {
    return stage.alone({"race=" + std::string(race)});
}

/// Somebody with everything, but nothing to do.
Player& grown(Stage& stage) {
    Player& player =
        stage.alone({"race=humans", GROWN, "queues=2", "resv=1234567,87654321,9999,100000,88888"});
    GameState& game = player.game();
    game.gems = 1240;
    game.chapter = 3;
    game.daily.streak = 12;
    // Yesterday, reckoned from today's number, so the streak of 12 days runs up to the day before,
    // whatever day it is.
    game.daily.last = {game.today().number - 1};
    // operator[] makes the record of a hero who isn't there yet, so the whole list is owned at
    // level 12.
    for (const Hero* const hero : data().race_heroes(game.race)) game.heroes[hero->id].level = 12;
    game.troops = {{FOOT, 20'000}};
    // Comes after buildings, heroes and troops, because progress is judged by the state of the
    // game. Only tasks that are already fulfilled are marked as claimed; the others stay open.
    for (const QuestTask& task : rules::current_chapter(game)->tasks)
        if (rules::quest_progress(game, task).done()) game.quest_claimed[task.id] = true;
    game.touch();
    return player;
}

// Fills building, training, healing and research at once, at different stages, and replaces what
// was queued before.
void fill_queues(GameState& game) {
    // Both go from level 8 in GROWN to 9, and fill the two queues that grown() asks for. The order
    // counts: scenes that use build_queue.back() or pop_back() mean the quarry.
    game.build_queue = {{under_way(game, 4000, 9000), "sawmill", 9},
                        {under_way(game, 3000, 200), "quarry", 9}};
    game.train_queue = {{under_way(game, 300, 900), "barracks", FOOT, 1500},
                        {under_way(game, 300, 700), "archery", {TroopType::archer, 2}, 800},
                        {under_way(game, 100, 5000), "stable", {TroopType::cavalry, 2}, 400},
                        {under_way(game, 100, 80), "mage_tower", {TroopType::mage, 1}, 90}};
    game.heal_queue = {under_way(game, 60, 1200), {{FOOT, 450}}};
    // Takes whichever research comes first in the data, so no id has to be kept up to date here.
    game.research_queue = {under_way(game, 6000, 20'000), data().research.list.begin()->id, 3};
    game.touch();
}

/// `count` armies in all phases, as far as the list shows them.
void add_armies(GameState& game, int count) {
    constexpr MarchPhase PHASES[] = {MarchPhase::out, MarchPhase::work, MarchPhase::back, MarchPhase::idle};
    const auto& heroes = data().race_heroes(game.race);
    for (int i = 0; i < count; ++i) {
        March march;
        // Ids run from m900 upwards; hud_map_order finds the first army's button by this id.
        march.id = Id("m" + std::to_string(900 + i));
        march.phase = PHASES[i % 4];
        march.kind = march.phase == MarchPhase::work ? MarchKind::gather : MarchKind::move;
        // Starts again from the first hero when there are more armies than heroes, so one hero may
        // then lead two of them.
        march.hero = heroes[static_cast<std::size_t>(i) % heroes.size()]->id;
        march.troops = {{FOOT, 300.0 * (i + 1)}};
        // Troops are 300 and the initial number 400 for each step of i, so a quarter of every army
        // is gone: the second has 600 of 800.
        march.initial = 400 * (i + 1);
        march.from = game.home_pos();
        // The targets stand in a column 6 to the side and 3 apart: y is -6 for the first army, 0
        // for the third and 3 for the fourth.
        march.to = game.home_pos() + Vec2{6, 3.0 * i - 6};
        march.path = {march.from, march.to};
        march.back_path = {march.to, march.from};
        // All three legs get the same start and end, so the times are running whichever phase the
        // army is in. Each end is 60 later than the one before: 600, 660, 720.
        march.start = march.work_start = march.back_start = game.now() - 100;
        march.arrive = march.work_end = march.back_end = game.now() + 600 + 60 * i;
        // Goes with the kind chosen above: only an army at work gathers, which is the second of
        // every four.
        if (march.phase == MarchPhase::work) march.gather = Gathering{Resource::food, 4000};
        game.marches.push_back(march);
    }
    game.touch();
}

/// A newcomer, with an army on its way home, who has done all that came before this task.
void lead_to(Stage& stage, Id wanted) {
    Player& player = young(stage);
    GameState& game = player.game();
    // Moves one chapter on for each one that lacks the task, so the count must start at the first
    // chapter. The task has to be in one of them; otherwise the loop would run past the last.
    for (const QuestChapter& chapter : data().quests.chapters) {
        if (std::ranges::find(chapter.tasks, wanted, &QuestTask::id) != chapter.tasks.end()) break;
        ++game.chapter;
    }
    // Claims the tasks in front of the wanted one and stops there, which leaves it the first open
    // task of its chapter.
    for (const QuestTask& task : rules::current_chapter(game)->tasks) {
        if (task.id == wanted) break;
        game.quest_claimed[task.id] = true;
    }
    add_armies(game, 1);
    player.screen.hud_parts().start();
    player.city().go_to("farm");  // where he has just been
    player.wait(1);
}

// The raid set out 600 ago and arrives in the given number of seconds. It replaces any other raid,
// and comes from the first computer city in the data.
void add_raid(GameState& game, int seconds) {
    game.incoming = {{.id = "i1",
                      .ai = data().world.ai_cities.begin()->id,
                      .army = {{FOOT, 1234}},
                      .start = game.now() - 600,
                      .arrive = game.now() + seconds,
                      .why = "Ответный удар"}};
    game.touch();
}

// Only builds the report. The caller decides where it goes: to wall_fight() for a fight at the
// wall, or to report_added() for a card.
Report fight(const GameState& game, bool win) {
    Report report;
    report.id = "r900";
    report.kind = ReportKind::camp;
    report.side = ReportSide::attack;
    report.win = win;
    report.title = win ? "Победа" : "Поражение";
    report.target = "Дозор гоблинов";
    report.time = game.now();
    report.loss_kind = LossKind::pve;
    report.light = {{FOOT, 14}};
    if (win) report.loot = {{Resource::food, 1200}, {Resource::wood, 800}};
    // emplace() makes the battle inside the report and gives a reference to it, so what follows is
    // written into the report itself.
    BattleReport& battle = report.battle.emplace();
    // Three frames without content: the replay is not empty, though there is nothing in it to
    // tell.
    battle.replay.frames.resize(3);
    // Only a defeat lists the player's own losses, and only a victory has loot.
    if (!win) battle.troops_me = {{.key = FOOT, .initial = 900, .wounded = 120, .dead = 14}};
    return report;
}

// The time is a template argument so that each moment can be its own entry in the table; 300
// becomes 0.3 seconds.
template <int MILLISECONDS>
void wait(Player& player) {
    player.wait(MILLISECONDS / 1000.0, 0.02);
}

// Four different kinds in one gift: a resource, a speedup, a key and tokens.
const Reward CHEST{{RewardKind::food, 12'000.0},
                   {RewardKind::speedup_15, 2.0},
                   {RewardKind::key_gold, 1.0},
                   {RewardKind::token_epic, 5.0}};

// Hands the gift straight to the guide, without opening a chest, and stops at the given moment of
// its display.
template <int MILLISECONDS>
void receive(Stage& stage) {
    Player& player = grown(stage);
    player.screen.parts().guide.show_received(CHEST, "Сундук 60 очков", "chest_silver");
    wait<MILLISECONDS>(player);
}

// Shows the third hero of the humans, the race that grown() plays.
template <int MILLISECONDS>
void meet_hero(Stage& stage) {
    Player& player = grown(stage);
    player.screen.parts().guide.show_hero_splash(data().race_heroes(Race::humans).at(2)->id, {});
    wait<MILLISECONDS>(player);
}

/// Beside the map, with so many armies; the first ones are selected.
template <int ARMIES, int SELECTED>
Player& beside_map(Stage& stage) {
    MapView& map = dev::at_home(stage, Race::humans, true);
    Player& player = stage.player();
    GameState& game = player.game();
    // Raised by hand after the player is at home, which can bring up the level notice that is
    // closed below.
    game.buildings["town_hall"] = 9;
    for (const Hero* const hero : data().race_heroes(game.race)) game.heroes[hero->id].level = 12;
    add_armies(game, ARMIES);
    std::vector<Id> selected;
    // SELECTED must not be larger than ARMIES, as the first marches are taken by their index.
    for (int i = 0; i < SELECTED; ++i) selected.push_back(game.marches[static_cast<std::size_t>(i)].id);
    player.wait(1);
    // The notice appears during the wait above, if at all. It is closed before the armies are
    // selected, so that it doesn't lie over the map.
    if (player.seen("ThLevelup")) player.back();
    map.select(selected);
    player.wait(1, 0.05);
    return player;
}

/// In a kingdom, with an alliance and everything that others do.
Player& in_kingdom(Stage& stage) {
    Player& player = stage.settle();
    GameState& game = player.game();
    StandIn::Seen& seen = stage.kingdom.seen;
    seen.chat[ChatRoom::world] = {
        {.text = "Кто идёт на тролля? Сбор у северных ворот через десять минут, возьмите лучников",
         .ruler = "Рагнар",
         .time = "1"},
        {.text = "Продаю каменоломню, дорого", .ruler = "Полный Мешок", .time = "2"}};
    seen.chat[ChatRoom::alliance] = {{.text = "Форт «Северный» под атакой!", .time = "3", .system = true}};
    // Only the number of calls matters: 120 empty messages are counted as heard, while the chat
    // itself lists two.
    for (int i = 0; i < 120; ++i) stage.kingdom.chat_notes.heard(ChatRoom::world, {});
    seen.alliance.help = 3;
    game.uid = "u7";
    game.alliance = "a1";
    // 71 hours, one less than three full days.
    game.shield_until = game.now() + 71 * 3600;
    game.buildings["watchtower"] = 4;
    player.wait(1);
    return player;
}

/// The name alone would fill the banner.
Player& attacked(Stage& stage) {
    Player& player = in_kingdom(stage);
    GameState& game = player.game();
    OtherMarch attack{.uid = "u2",
                      .id = "m1",
                      .name = "Рагнар Кровавый Топор Неугомонный",
                      .hero = "Зугра",
                      .tag = "ВОЛК",
                      .count = 12'345};
    // Gives "p_u7", the player's own city, so the march counts as an attack on him. The uid must
    // have been set before, which in_kingdom() does.
    attack.target = Id("p_" + std::string(game.uid.text()));
    // About 49 seconds are left after the wait below.
    attack.arrive = game.now() + 50;
    stage.kingdom.seen.marches = {attack};
    player.wait(1);
    return player;
}

}  // namespace

// Short scenes are written as lambdas; as they capture nothing, they can stand beside plain
// functions such as &receive<300>. Numbers in the chest and hero names are milliseconds.
dev::Scenes dev::hud_scenes() {
    return {
        {"hud_young", [](Stage& stage) { young(stage).wait(1); }},
        {"hud_young_orcs", [](Stage& stage) { young(stage, "orcs").wait(1); }},
        {"hud_task_train", [](Stage& stage) { lead_to(stage, "c1_train"); }},
        {"hud_task_barracks", [](Stage& stage) { lead_to(stage, "c2_barracks"); }},
        {"hud_grown",
         [](Stage& stage) {
             Player& player = grown(stage);
             fill_queues(player.game());
             add_armies(player.game(), 4);
             player.wait(1);
         }},
        {"hud_rich",
         [](Stage& stage) {
             Player& player = grown(stage);
             GameState& game = player.game();
             game.gems = 999'999'999;
             for (const Resource resource : RES_KEYS) game.resources[resource] = 999'999'999;
             game.speedups[Speedup::min_60] = 12'345;
             add_armies(game, 4);
             // Long coordinates and seven-digit armies, to go with the large stocks. Only the
             // target changes; the paths stay as add_armies() laid them.
             for (March& march : game.marches) march.to = {1167, 1190}, march.troops = {{FOOT, 1'234'567}};
             game.touch();
             player.wait(1);
         }},
        {"hud_builders",
         [](Stage& stage) {
             Player& player = grown(stage);
             fill_queues(player.game());
             // Takes the quarry out and leaves the sawmill, so one of two builders is free. The
             // change comes after fill_queues() has called touch(), hence another call.
             player.game().build_queue.pop_back();
             player.game().touch();
             player.press("builder_btn");
             player.wait(1);
         }},
        {"hud_hospital",
         [](Stage& stage) {
             Player& player = grown(stage);
             // The number follows from the hospital's level: at a capacity of 1000 it would be
             // 950, just short of full.
             player.game().wounded = {{FOOT, 0.95 * rules::hospital_capacity(player.game())}};
             player.game().touch();
             player.wait(1);
         }},
        {"hud_raid",
         [](Stage& stage) {
             Player& player = grown(stage);
             add_raid(player.game(), 9);
             player.wait(1);
         }},
        {"hud_raid_question",
         [](Stage& stage) {
             Player& player = grown(stage);
             add_armies(player.game(), 2);
             add_raid(player.game(), 300);
             player.wait(1);
             player.press("incoming_banner");
         }},
        {"hud_wall_fight",
         [](Stage& stage) {
             Player& player = grown(stage);
             Report report = fight(player.game(), true);
             // Set on the finished report before it is handed over, so that the fight still holds
             // for 30 seconds.
             report.hold_until = player.game().now() + 30;
             player.game().wall_fight(report);
             player.wait(1);
         }},
        {"hud_burning",
         [](Stage& stage) {
             Player& player = grown(stage);
             GameState& game = player.game();
             // Durability is given as of now, and the fire has 900 seconds left, far longer than
             // the scene lasts.
             game.wall_s = {.durability = 900, .at = game.now(), .burns_until = game.now() + 900};
             game.touch();
             player.screen.show_screen(View::map);
             player.wait(1);
         }},
        {"hud_card_won",
         [](Stage& stage) {
             Player& player = grown(stage);
             player.game().report_added(fight(player.game(), true));
             player.wait(1);
         }},
        {"hud_card_lost",
         [](Stage& stage) {
             Player& player = grown(stage);
             player.game().report_added(fight(player.game(), false));
             player.wait(1);
         }},
        {"hud_map_1", [](Stage& stage) { beside_map<1, 1>(stage); }},
        {"hud_map_3", [](Stage& stage) { beside_map<3, 2>(stage); }},
        {"hud_map_9", [](Stage& stage) { beside_map<9, 1>(stage); }},
        {"hud_map_order",
         [](Stage& stage) {
             Player& player = beside_map<3, 1>(stage);
             const Vec2 from = player.seen("slot_m900")->on_canvas().center();
             player.touch(InputEvent::Kind::PRESS, from);
             // Moves a tenth, half and then all of the way to the goal. No release follows, so the
             // scene ends with the order still in the player's hand.
             for (const double k : {0.1, 0.5, 1.0})
                 player.touch(InputEvent::Kind::MOVE, from.lerp({700, 300}, k));
         }},
        {"hud_map_ready",
         [](Stage& stage) {
             Player& player = beside_map<2, 0>(stage);
             GameState& game = player.game();
             fill_queues(game);
             // The quarry has 2 seconds left and the scene waits 4, so it is finished while the
             // map is shown.
             game.build_queue.back().end = game.now() + 2;
             game.touch();
             player.wait(4);
         }},
        {"hud_map_queues",
         [](Stage& stage) {
             Player& player = beside_map<2, 0>(stage);
             fill_queues(player.game());
             player.wait(1);
             player.press("queue_chip");
             player.wait(1);
         }},
        {"hud_story",
         [](Stage& stage) {
             // Must be set before settle(), which is where the story would begin.
             stage.tells_story = true;
             stage.settle(Race::elves).wait(1);
         }},
        {"hud_town_hall",
         [](Stage& stage) {
             Player& player = stage.alone({"race=humans", "blv=town_hall:2"});
             // The city starts with level 2 and is raised afterwards, so the new level comes as a
             // change in a running game.
             player.game().buildings["town_hall"] = 3;
             player.game().touch();
             player.wait(1);
         }},
        {"hud_shield",
         [](Stage& stage) {
             in_kingdom(stage).windows().open(window::shield);
             stage.player().wait(1);
         }},
        {"hud_kingdom", [](Stage& stage) { in_kingdom(stage); }},
        {"hud_attack", [](Stage& stage) { attacked(stage); }},
        {"hud_lost",
         [](Stage& stage) {
             Player& player = attacked(stage);
             // The connection is cut only after the attack has been seen, so the screen has
             // something to show when it goes.
             stage.kingdom.cut();
             player.wait(1);
         }},
        {"hud_recall",
         [](Stage& stage) {
             Player& player = grown(stage);
             add_armies(player.game(), 3);
             // The ids are copied first, so the list handed to the guide doesn't depend on the
             // marches.
             std::vector<Id> all;
             for (const March& march : player.game().marches) all.push_back(march.id);
             player.screen.parts().guide.recall(all, {1200, 400}, true, {});
             player.wait(0.2);
         }},
        {"hud_chest_0300", &receive<300>},
        {"hud_chest_0800", &receive<800>},
        {"hud_chest_1200", &receive<1200>},
        {"hud_chest_2500", &receive<2500>},
        {"hud_hero_0200", &meet_hero<200>},
        {"hud_hero_1500", &meet_hero<1500>},
    };
}
