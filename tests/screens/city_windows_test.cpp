#include "screens/dev/scenes/city_windows.h"

#include <gtest/gtest.h>

#include "base/format.h"
#include "content/game.h"
#include "engine/frames.h"
#include "game/city/buildings.h"
#include "game/city/troops.h"
#include "game/progress/activity.h"
#include "screens/windows/city/daily_parts.h"
#include "screens/windows/city/list.h"
#include "screens/windows/city/needs.h"
#include "screens/windows/city/speedup_texts.h"
#include "screens/windows/city/troop_texts.h"
#include "tests/screens/player.h"

namespace {

class CityWindows : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    dev::Player& come(const std::vector<std::string>& words) {
        dev::Player& player = stage.alone(words);
        for (const Resource res : RES_KEYS) player.game().resources[res] = 1e6;
        return player;
    }
    void open(BuildingId key) {
        stage.player().windows().open(window::building, key);
        stage.player().wait(0.2);
    }

    dev::Stage stage{session_app()};
};

TEST_F(CityWindows, train_soldiers_and_hurry_them) {
    dev::Player& player = come({"race=humans", "blv=town_hall:5,barracks:4"});
    GameState& game = player.game();
    game.speedups = {{Speedup::min_5, 1}, {Speedup::min_60, 2}};
    open("barracks");
    player.press_text("+");
    const double before = game.troops.get({TroopType::infantry, 1});
    player.press_text("Обучить");
    const TrainEntry* const work = rules::train_entry(game, "barracks");
    ASSERT_TRUE(work);
    const int trained = work->count;
    const auto end = work->end;
    EXPECT_EQ(player.times_read("Требушеты"), 0) << "the building is busy";

    player.press_text("Ускорить 5 мин");
    EXPECT_EQ(rules::train_entry(game, "barracks")->end, end - 300);
    player.windows().open(window::speedup, QueueKind::train, "barracks");
    player.wait(0.2);
    player.press("quick");
    EXPECT_EQ(game.troops.get({TroopType::infantry, 1}), before + trained);
    EXPECT_FALSE(player.windows().is_open());
    open("barracks");
    EXPECT_TRUE(player.reads("× " + std::to_string(trained))) << "the choice is remembered";
}

TEST_F(CityWindows, tick_off_a_need_that_comes_true_and_guard_the_finger_meanwhile) {
    dev::Player& player = come({"race=humans", "queues=2"});
    GameState& game = player.game();
    open("farm");
    ASSERT_TRUE(player.reads("Сначала ратуша 2"));
    game.buildings[rules::TOWN_HALL] = 2;
    game.touch();
    player.wait(0.2);
    EXPECT_TRUE(player.reads("✔ Ратуша 2"));
    player.press_text("Перейти");
    EXPECT_TRUE(player.reads("✔ Ратуша 2")) << "there is no way any more";
    player.press("upgrade");
    ASSERT_TRUE(rules::building_queue_entry(game, "farm"));

    game.build_queue[0].end = game.now() + 1;
    game.touch();
    while (rules::building_queue_entry(game, "farm")) player.wait(0.1);
    player.wait(0.1);
    game.buildings[rules::TOWN_HALL] = 3;
    game.touch();
    player.wait(0.1);
    ASSERT_TRUE(player.seen("upgrade"));
    player.press("upgrade");
    EXPECT_FALSE(rules::building_queue_entry(game, "farm")) << "the finger meant what lay there before";
    player.wait(1);
    player.press("upgrade");
    EXPECT_TRUE(rules::building_queue_entry(game, "farm"));
}

TEST_F(CityWindows, ask_before_they_spend_much_or_build_over_the_wounded) {
    dev::Player& player = come({"race=humans", "blv=town_hall:7,farm:6,hospital:2", "queues=3"});
    GameState& game = player.game();
    game.speedups = {{Speedup::min_60, 9}};
    game.heal_queue = {{game.now(), game.now() + 900}, {{{TroopType::archer, 1}, 12}}};
    open("hospital");
    player.press("upgrade");
    EXPECT_TRUE(player.reads("Идёт лечение 12 бойцов — оно продолжится"));
    player.tap({30, 450});
    EXPECT_TRUE(player.reads("Улучшение не начато — вопрос закрыт"));
    EXPECT_TRUE(game.build_queue.empty());
    player.press("upgrade");
    player.press_text("Улучшить");
    EXPECT_FALSE(game.build_queue.empty());

    open("farm");
    player.press("instant");
    EXPECT_TRUE(player.reads("Спишется: 5\u00A0×\u00A060\u00A0мин ускорений"));
    EXPECT_EQ(rules::building_level(game, "farm"), 6);
    player.press_text("Улучшить");
    EXPECT_EQ(rules::building_level(game, "farm"), 7);
    EXPECT_EQ(game.speedups.get(Speedup::min_60), 4);
}

TEST_F(CityWindows, offer_the_last_minute_for_free) {
    dev::Player& player = come({"race=humans", "blv=town_hall:3,farm:2", "build=farm"});
    GameState& game = player.game();
    open("farm");
    EXPECT_FALSE(player.button("Бесплатно"));
    game.build_queue[0].end = game.now() + data().game.free_finish_s + 2;
    game.touch();
    player.wait(0.2);
    EXPECT_FALSE(player.button("Бесплатно"));
    player.press("speed_up");
    player.wait(3);
    EXPECT_FALSE(player.seen("quick"));
    player.press_text("Бесплатно — закончить сейчас");
    EXPECT_EQ(rules::building_level(game, "farm"), 3);
    EXPECT_TRUE(player.reads("Уровень 3 / 10")) << "back in the building";
}

TEST_F(CityWindows, tell_that_work_ended_while_somebody_looked_on) {
    dev::Player& player = come({"race=humans"});
    GameState& game = player.game();
    game.heal_queue = {{game.now(), game.now() + 2}, {{{TroopType::infantry, 1}, 7}}};
    player.windows().open(window::speedup, QueueKind::heal, BuildingId());
    while (!game.heal_queue.empty()) player.wait(0.1);
    player.wait(0.2);
    EXPECT_TRUE(player.reads("Вылечено 7: Латники × 7"));
    EXPECT_FALSE(player.reads("Госпиталь: вылечено 7")) << "the window says it better";
    player.wait(2);
    EXPECT_FALSE(player.windows().is_open());

    player.windows().open(window::speedup, QueueKind::heal, BuildingId());
    player.wait(0.1);
    EXPECT_FALSE(player.windows().is_open()) << "there is nothing to hurry";
    EXPECT_TRUE(player.reads("Лечение закончено"));
}

TEST_F(CityWindows, reward_tasks_and_end_a_chapter) {
    dev::Player& player = come({"race=elves"});
    GameState& game = player.game();
    const QuestChapter& chapter = data().quests.chapters[0];
    game.buildings[rules::TOWN_HALL] = 2;
    game.touch();
    player.windows().open(window::quests);
    player.wait(0.2);
    EXPECT_FALSE(player.seen<Button>("finish_chapter")->enabled());
    player.press_text("Забрать");
    EXPECT_TRUE(game.quest_claimed.contains(chapter.tasks[0].id));
    EXPECT_TRUE(player.reads("✔ ")) << "it stays where it was";
    for (const QuestTask& task : chapter.tasks) game.quest_claimed[task.id] = true;
    game.touch();
    player.wait(0.2);
    player.press("finish_chapter");
    EXPECT_EQ(game.chapter, 1);
    EXPECT_TRUE(player.reads("Глава 2 из"));
}

TEST_F(CityWindows, reward_each_day) {
    dev::Player& player = come({"race=humans"});
    GameState& game = player.game();
    game.daily.streak = 5;
    game.daily.last = {game.today().number - 3};
    rules::begin_day(game);
    game.stats[Counter::camps_1] += 10;
    game.touch();
    player.windows().open(window::daily);
    player.wait(0.2);
    player.press("chest_4");
    EXPECT_TRUE(
        player.reads(text::filled("откроется при 100 очках (сейчас %d)", rules::activity_points(game))));
    player.press("chest_0");
    EXPECT_TRUE(game.daily.activity->opened.has(0));
    EXPECT_TRUE(player.reads("Сундук"));
    player.wait(2);
    player.back();  // takes the splash away
    EXPECT_TRUE(player.reads("откроется при 100 очках")) << "what was asked stays open";
    player.press("claim_streak");
    EXPECT_EQ(game.daily.streak, 1);
    EXPECT_TRUE(player.reads("Серия 5 дн. прервалась — день пропущен. Новая серия: 1 день"));
    EXPECT_FALSE(player.seen("claim_streak"));
}

TEST_F(CityWindows, keep_what_the_player_prefers) {
    dev::Player& player = come({"race=humans"});
    player.windows().open(window::settings);
    player.wait(0.2);
    Shell& shell = player.screen.parts();
    player.press("sounds");
    EXPECT_TRUE(shell.sound.muted());
    EXPECT_TRUE(player.button("Выключено"));
    player.press("sounds");
    player.press_text("Низкая");
    EXPECT_TRUE(shell.quality.fx_low());
    EXPECT_TRUE(player.reads("Меньше огня и дыма"));
    player.press_text("Авто");
    player.press_text("Большой");
    EXPECT_EQ(HudRoot::edge_pad(), 48);
    player.press_text("Малый");
}

// What the kingdom decides.

class InKingdom : public CityWindows {
  protected:
    void SetUp() override {
        stage.settle();
        for (const Resource res : RES_KEYS) city().resources[res] = 1e6;
        city().speedups = {{Speedup::min_5, 9}};
        city().touch();
        stage.player().wait(1);
    }
    GameState& city() { return *stage.kingdom.city(); }
};

TEST_F(InKingdom, a_refused_upgrade_is_told) {
    dev::Player& player = stage.player();
    open(rules::TOWN_HALL);
    city().build_queue = {{{city().now(), city().now() + 500}, rules::WALL, 2}};
    player.press("upgrade");
    EXPECT_TRUE(rules::building_queue_entry(player.game(), rules::TOWN_HALL)) << "tried here at once";
    player.wait(1);
    EXPECT_FALSE(rules::building_queue_entry(player.game(), rules::TOWN_HALL));
    EXPECT_TRUE(player.reads("Стройка «Ратуша» не началась — сервер отказал, данные обновлены"));
}

TEST_F(InKingdom, an_instant_build_ends_where_the_connection_does) {
    dev::Player& player = stage.player();
    open(rules::TOWN_HALL);
    stage.kingdom.cut();
    player.press("instant");
    player.wait(0.5);
    EXPECT_EQ(rules::building_level(player.game(), rules::TOWN_HALL), 1);
    EXPECT_EQ(player.game().speedups.get(Speedup::min_5), 9);
    stage.kingdom.mend();
    player.wait(5);
    open(rules::TOWN_HALL);
    player.press("instant");
    player.wait(1);
    EXPECT_EQ(rules::building_level(city(), rules::TOWN_HALL), 2);
    EXPECT_EQ(rules::building_level(player.game(), rules::TOWN_HALL), 2);
}

TEST_F(InKingdom, a_reward_that_is_refused_is_given_back) {
    dev::Player& player = stage.player();
    const QuestTask& task = data().quests.chapters[0].tasks[2];
    city().buildings["farm"] = 2;
    city().touch();
    player.wait(1);
    stage.kingdom.orders.after = 2;
    player.windows().open(window::quests);
    player.wait(0.2);
    player.press_text("Забрать");
    EXPECT_TRUE(player.game().quest_claimed.contains(task.id));
    city().buildings["farm"] = 1;
    player.wait(3);
    EXPECT_FALSE(player.game().quest_claimed.contains(task.id));
    EXPECT_TRUE(player.reads("Награда задания не выдана: сервер не засчитал задание"));
}

TEST_F(InKingdom, guests_are_sent_home_whenever_the_answer_comes) {
    dev::Player& player = stage.player();
    city().buildings["embassy"] = 1;
    city().reinf_in = {{"u1", "Ждан", "m1", {}, "", Race::orcs, {{{TroopType::infantry, 1}, 90}}}};
    city().touch();
    player.wait(1);
    open("embassy");
    stage.kingdom.orders.refusal = "Этого подкрепления уже нет в городе";
    player.press_text("Отправить домой");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Этого подкрепления уже нет в городе"));
    stage.kingdom.orders.lost = true;
    player.press_text("Отправить домой");
    player.windows().close();
    player.wait(20);
    EXPECT_TRUE(player.reads("Сервер не ответил"));
}

TEST_F(InKingdom, allies_are_asked_and_enemies_told) {
    dev::Player& player = stage.player();
    city().buildings["embassy"] = 2;
    city().uid = "u1";
    city().alliance = "a1";
    city().touch();
    player.wait(1);
    open("embassy");
    player.press_text("Просить подкрепление");
    EXPECT_TRUE(player.reads("Просьба ушла в чат альянса"));
    player.wait(1);
    ASSERT_FALSE(stage.kingdom.seen.chat[ChatRoom::alliance].empty());
    const std::string& asked = stage.kingdom.seen.chat[ChatRoom::alliance].back().text;
    EXPECT_NE(asked.find("посольство примет ещё 1000 бойцов"), std::string::npos) << asked;

    open("watchtower");
    EXPECT_TRUE(player.reads("Сейчас к городу никто не идёт."));
    OtherMarch march;
    march.id = "m1";
    march.target.object = Id("p_" + std::string(city().uid.text()));
    march.arrive = city().now() + 50;
    stage.kingdom.seen.marches = {march};
    player.wait(1);
    EXPECT_TRUE(player.reads("Отряд идёт на ваш город"));
    EXPECT_FALSE(player.reads("Сейчас к городу никто не идёт."));
}

// Texts.

TEST_F(CityWindows, name_speedups) {
    const auto plan = [](int n60, int n15, int n5) {
        SpeedupPlan made;
        made.counts[Speedup::min_60] = n60;
        made.counts[Speedup::min_15] = n15;
        made.counts[Speedup::min_5] = n5;
        return made;
    };
    EXPECT_EQ(speedups::quick_text(plan(0, 2, 2), 36 * 60), "2 × 15 мин, 2 × 5 мин — закончить сейчас");
    EXPECT_EQ(speedups::quick_text(plan(1, 0, 1), 3901), "1 × 60 мин, 1 × 5 мин — −65 мин");
    EXPECT_EQ(speedups::plan_text(plan(1, 0, 2)), "1\u00A0×\u00A060\u00A0мин + 2\u00A0×\u00A05\u00A0мин");
}

TEST_F(CityWindows, speak_as_the_people_do) {
    dev::Player& player = come({"race=elves"});
    const GameState& game = player.game();
    EXPECT_EQ(needs::text(game, {rules::TOWN_HALL, 2}, false, false), "Сначала крона 2");
    EXPECT_EQ(needs::text(game, {rules::TOWN_HALL, 3}, false, true), "Откроется на кроне 3");
    EXPECT_EQ(needs::text(game, {rules::TOWN_HALL, 3}, true, true), "✔ Крона 3");
    EXPECT_EQ(needs::text(game, {rules::WALL, 2}, false, false), "Нужно: Изгородь 2");
    EXPECT_EQ(troops::counter_text(TroopType::archer),
              "Сильны против: пехота, летуны (×1,3). Слабы против: кавалерия, маги (×0,8)");
    EXPECT_EQ(troops::tenth(12), "12");
    EXPECT_EQ(troops::tenth(1.46), "1.5");
}

TEST(daily_streak, circles_follow_the_week) {
    const auto drawn = [](int next, bool waits, int streak) {
        std::string row;
        for (const daily::StreakDay& day : daily::streak_days(7, next, waits, streak))
            row += day.today ? (day.got ? 'G' : 'T') : day.got ? 'g' : '.';
        return row;
    };
    EXPECT_EQ(drawn(0, true, 0), "T......");
    EXPECT_EQ(drawn(3, true, 3), "gggT...");
    EXPECT_EQ(drawn(4, false, 4), "gggG...");
    EXPECT_EQ(drawn(0, false, 7), "ggggggG") << "a full week";
    EXPECT_EQ(drawn(0, true, 7), "T......") << "and the next one";
}

}  // namespace
