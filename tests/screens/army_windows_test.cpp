#include <gtest/gtest.h>

#include "game/city/hospital.h"
#include "game/city/troops.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/reports.h"
#include "game/march/targets.h"
#include "game/progress/guidance.h"
#include "kingdom/kingdom.h"
#include "screens/dev/stage.h"
#include "screens/windows/army/list.h"
#include "screens/windows/city/list.h"
#include "staging/land.h"
#include "tests/screens/player.h"

namespace {

constexpr Troop FOOT{TroopType::infantry, 1}, ARCHER{TroopType::archer, 1};

class ArmyWindows : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    dev::Player& come(Race race, const std::string& city = "fresh") {
        return stage.alone({"race=" + std::string(name_of(race)), city});
    }
    GameState& game() { return stage.player().game(); }

    Id nearest(ObjectKind kind, Id sub = {}) {
        const auto fits = [sub](const MapObject& object) {
            return (sub.empty() || object.sub == sub) && rules::obj_alive(object);
        };
        return staging::nearest(game(), kind, fits)->id;
    }

    void look_at(Id object) {
        stage.player().windows().open(window::object, object, std::vector<Id>());
        stage.player().wait(0.1);
    }
    /// As the plaque leads there, once the tasks before it are done.
    void go_to_first_camp() {
        dev::Player& player = stage.player();
        for (const QuestTask& task : rules::current_chapter(game())->tasks) {
            if (task.type == TaskType::defeat_camp) break;
            game().quest_claimed[task.id] = true;
        }
        game().touch();
        player.wait(1);
        const Id camp = rules::quest_target(game(), *rules::current_quest(game())).object;
        player.press("quest_box");
        player.wait(1);
        player.tap(player.screen.map_view().to_canvas(rules::obj(game(), camp)->at()));
    }
    /// Until it holds, for an hour at most.
    template <class Test>
    void wait_until(Test holds) {
        for (int i = 0; i < 3600 && !holds(); ++i) stage.player().wait(1, 1);
        ASSERT_TRUE(holds());
    }
    void wait_for_report() {
        const std::size_t before = game().reports.size();
        wait_until([&] { return game().reports.size() > before; });
    }
    void come_home() {
        for (const Id id : rules::march_ids(game())) action::recall(game(), id);
        wait_until([&] { return game().marches.empty(); });
    }

    dev::Stage stage{session_app()};
};

TEST_F(ArmyWindows, tell_before_a_fight_that_no_bed_is_left) {
    dev::Player& player = come(Race::orcs);
    game().buildings["hospital"] = 1;
    game().touch();
    look_at(nearest(ObjectKind::camp, "goblin_1"));
    player.press("go");
    EXPECT_FALSE(player.reads("раненые будут гибнуть"));
    game().wounded[FOOT] = rules::hospital_capacity(game());
    game().touch();
    player.wait(0.1);
    EXPECT_TRUE(player.reads("Шатёр знахаря полон — раненые будут гибнуть (700 / 700 мест)"));
}

TEST_F(ArmyWindows, lead_each_people_to_its_first_victory_and_out_of_its_first_defeat) {
    for (const Race race : RACE_KEYS) {
        SCOPED_TRACE(name_of(race));
        dev::Player& player = come(race);
        go_to_first_camp();
        player.press("go");
        EXPECT_EQ(player.seen("warning"), nullptr) << "there is nothing to fear";
        player.press("go");
        ASSERT_EQ(game().marches.size(), 1U);
        EXPECT_FALSE(player.windows().is_open());
        wait_for_report();
        EXPECT_TRUE(game().reports.front().win);
        come_home();

        // He goes against a stronger camp, in spite of the warning.
        const Id camp = nearest(ObjectKind::camp, "goblin_1");
        game().troops = {{FOOT, 80}, {ARCHER, 20}};
        look_at(camp);
        player.press("go");
        EXPECT_TRUE(player.reads("Враг сильнее: шанс низкий (ваша сила 200 против 400)"));
        player.press("go");
        wait_for_report();
        const Id lost = game().reports.front().id;
        EXPECT_FALSE(game().reports.front().win);
        come_home();

        // What he reads leads him to his soldiers, and back into the fight.
        player.windows().open(window::reports);
        player.wait(0.1);
        player.press("open_" + std::string(lost.text()));
        EXPECT_TRUE(player.reads("ПОРАЖЕНИЕ"));
        EXPECT_TRUE(player.reads("Возьмите больше бойцов: сила врага 400, у вас 200. Обучить — "));
        player.press("train");
        EXPECT_TRUE(player.windows().shows(window::building));
        game().troops[FOOT] += 300;
        game().touch();
        player.press("close");
        player.press("again");
        EXPECT_FALSE(player.reads("шанс низкий"));
        player.press("go");
        wait_for_report();
        EXPECT_TRUE(game().reports.front().win);
        player.windows().open(window::report, game().reports.front().id);
        player.wait(0.1);
        EXPECT_TRUE(player.reads("ПОБЕДА"));
        EXPECT_TRUE(game().reports.front().read);
        EXPECT_FALSE(player.seen<Button>("again")->enabled()) << "nobody is there any more";

        // He watches it once more, and comes back to what he read.
        player.press("replay");
        player.wait(2);
        EXPECT_TRUE(player.reads("ПОВТОР БОЯ"));
        EXPECT_FALSE(player.windows().is_open());
        player.press_text("Выйти");
        player.wait(0.2);
        EXPECT_FALSE(player.screen.map_view().replay());
        EXPECT_TRUE(player.windows().shows(window::report));
    }
}

TEST_F(ArmyWindows, send_gatherers_and_call_them_back) {
    dev::Player& player = come(Race::humans, "setup=grown");
    const Id node = nearest(ObjectKind::node, "food");
    look_at(node);
    player.press("go");
    player.press("go");
    const Id march = game().marches.back().id;
    wait_until([&] { return rules::march_by_id(game(), march)->phase == MarchPhase::work; });
    player.wait(300, 1);
    look_at(node);
    EXPECT_TRUE(player.reads("Осталось: "));
    EXPECT_TRUE(player.reads("Собирает "));
    player.press("gather_recall");
    EXPECT_EQ(rules::march_by_id(game(), march)->phase, MarchPhase::back);
    wait_until([&] { return game().marches.empty(); });
}

TEST_F(ArmyWindows, send_searchers_and_scouts) {
    dev::Player& player = come(Race::elves);
    look_at(nearest(ObjectKind::ruins));
    player.press("go");
    player.press("go");
    EXPECT_EQ(game().marches.back().kind, MarchKind::ruins);

    const Vec2 dark = game().home_pos() + Vec2{0, -30};
    player.windows().open(window::scout, dark);
    player.wait(0.1);
    player.press("scout_go");
    ASSERT_EQ(game().marches.back().kind, MarchKind::scout);
    EXPECT_FALSE(player.windows().is_open());
    player.windows().open(window::scout, dark);
    player.wait(0.1);
    EXPECT_TRUE(player.seen("scout_going")) << "they are on their way already";
    EXPECT_EQ(player.seen("scout_go"), nullptr);
}

TEST_F(ArmyWindows, tell_before_the_tap_what_cannot_be_done) {
    constexpr int SHIELD = 30;
    dev::Player& player = come(Race::humans);
    const Id city = nearest(ObjectKind::ai);
    game().ai[AiCityId(rules::obj(game(), city)->sub)].shield_until = game().now() + SHIELD;
    look_at(city);
    EXPECT_EQ(player.seen<Button>("scout")->reason(), "У города щит");
    player.wait(SHIELD + 1, 1);
    EXPECT_EQ(player.seen<Button>("scout")->reason(), "");

    player.press("go");
    EXPECT_EQ(player.seen<Button>("preset_save")->reason(), "");
    player.button("Сбросить")->press();
    player.wait(0.1);
    EXPECT_EQ(player.seen<Button>("preset_save")->reason(), "Выберите войска");
}

TEST_F(ArmyWindows, put_squads_together_against_a_behemoth) {
    dev::Player& player = come(Race::orcs, "setup=grown");
    const Id boss = nearest(ObjectKind::boss);
    look_at(boss);
    player.press("go");
    ASSERT_TRUE(player.seen("squad2"));
    player.press("squad2");
    EXPECT_TRUE(player.reads("Командир отряда 2"));
    player.press("go");
    ASSERT_EQ(game().marches.size(), 1U);
    EXPECT_GE(game().marches.front().squads.size(), 2U);
    wait_for_report();
    player.windows().open(window::report, game().reports.front().id);
    player.wait(0.1);
    EXPECT_TRUE(player.reads("урон сбора"));
}

TEST_F(ArmyWindows, choose_as_many_as_the_finger_says) {
    dev::Player& player = come(Race::humans);
    game().troops = {{FOOT, 1500}};
    look_at(nearest(ObjectKind::camp));
    player.press("go");
    player.press_text("Сбросить");
    const Vec2 more = player.seen("more_infantry:1")->on_canvas().center();
    player.app.controls.handle(InputEvent::touch(InputEvent::Kind::PRESS, more, 0));
    player.wait(2, 0.01);
    player.app.controls.handle(InputEvent::touch(InputEvent::Kind::RELEASE, more, 0));
    player.wait(0.1);
    EXPECT_TRUE(player.reads("Выбрано 93 из "));

    player.press("count_infantry:1");
    player.seen<TextField>("count_infantry:1")->set_text("");
    player.app.controls.handle(InputEvent::typed("120"));
    player.press_text("Макс.");
    EXPECT_TRUE(player.reads(" — отряд полон"));

    player.press("preset_save");
    player.press_text("Сбросить");
    player.press("preset1");
    EXPECT_TRUE(player.reads(" — отряд полон"));
}

TEST_F(ArmyWindows, tell_in_words_how_a_garrison_fared) {
    dev::Player& player = come(Race::dwarves, "setup=grown");
    game().report_added({.kind = ReportKind::garrison,
                         .side = ReportSide::defense,
                         .title = "Проход потерян",
                         .hold_until = game().now()});
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Проход потерян — отчёт в разделе «Отчёты»"))
        << "a card would tell of his own fight";
}

TEST_F(ArmyWindows, show_a_raid_but_not_how_it_ends) {
    dev::Player& player = come(Race::dwarves, "setup=grown");
    Report raid{.kind = ReportKind::defense,
                .side = ReportSide::defense,
                .title = "Город ограблен",
                .time = game().now(),
                .hold_until = game().now() + 20};
    BattleReport battle;
    battle.troops_me = {{.key = FOOT, .initial = 300, .wounded = 200, .left = 100}};
    for (int t = 0; t < 10; ++t)
        battle.replay.frames.push_back({.second = t, .troops_a = 300.0 - 20 * t, .troops_b = 50});
    raid.battle = std::move(battle);
    rules::add_report(game(), std::move(raid));
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Набег у стены"));

    player.windows().open(window::army);
    player.wait(3);
    EXPECT_FALSE(player.reads("Набег у стены")) << "the window tells it";
    EXPECT_TRUE(player.seen("wall_look"));
    EXPECT_TRUE(player.reads("В бою у стены: 2"));
    EXPECT_FALSE(player.reads("В городе: "));
    player.wait(10);
    EXPECT_TRUE(player.reads("В городе: ")) << "the last second has been shown";
    player.windows().open(window::reports);
    player.wait(0.1);
    EXPECT_FALSE(player.reads("Город ограблен"));
    player.wait(10);
    EXPECT_TRUE(player.reads("Город ограблен"));
}

TEST_F(ArmyWindows, wait_for_reports_that_the_kingdom_still_has) {
    dev::Player& player = stage.settle();
    Report report{
        .kind = ReportKind::camp, .side = ReportSide::attack, .title = "Победа: Дозор", .win = true};
    BattleReport battle{.seconds = 12, .key_moment = "Лучники решили бой."};
    battle.troops_me = {{.key = FOOT, .initial = 300, .left = 300}};
    report.battle = std::move(battle);
    rules::add_report(*stage.kingdom.city(), std::move(report));
    player.wait(2);
    ASSERT_EQ(game().reports.size(), 1U);

    player.windows().open(window::reports);
    player.wait(0.1);
    EXPECT_TRUE(player.reads("бой 12 с"));
    stage.kingdom.orders = {.after = 0.5, .refusal = "Сервер занят"};
    player.press_text("Открыть");
    EXPECT_TRUE(player.seen("spinner"));
    player.wait(1);
    EXPECT_TRUE(player.reads("Сервер занят"));

    stage.kingdom.orders = {.after = 1};
    player.press("retry");
    EXPECT_TRUE(player.seen("spinner"));
    player.wait(2);
    EXPECT_TRUE(player.reads("Лучники решили бой."));
    // As after a lost connection, when it was foreseen here.
    game().reports.front() = rules::headed_report(rules::report_head(game().reports.front()));
    game().touch();
    player.wait(2);
    EXPECT_TRUE(game().reports.front().battle) << "it is read anew";
    player.press("close");
    EXPECT_TRUE(player.windows().shows(window::reports)) << "it was opened from there";

    stage.kingdom.city()->reports.clear();
    rules::add_report(*stage.kingdom.city(),
                      {.kind = ReportKind::camp, .title = "Победа: Другой", .win = true});
    player.wait(2);
    stage.kingdom.orders = {.lost = true};
    player.press_text("Открыть");
    player.wait(12);
    EXPECT_TRUE(player.reads("Сервер не ответил"));
    stage.kingdom.cut();
    player.press("close");
    player.press_text("Открыть");
    EXPECT_TRUE(player.reads("Нет связи — отчёт недоступен"));
}

TEST_F(ArmyWindows, follow_an_army_on_a_card_over_the_map) {
    dev::Player& player = come(Race::humans, "setup=grown");
    look_at(nearest(ObjectKind::node));
    player.press("go");
    player.press("go");
    const Id march = game().marches.back().id;
    const std::int64_t left = game().marches.back().arrive - game().now();
    player.wait(0.8 * static_cast<double>(left), 1);  // beyond the border of the city
    player.windows().open(window::march_card, march);
    player.wait(0.1);
    EXPECT_TRUE(player.reads("Идёт на сбор → "));
    player.press("halt");
    EXPECT_EQ(rules::march_by_id(game(), march)->phase, MarchPhase::idle);
    EXPECT_FALSE(player.windows().is_open()) << "a card goes once it is used";

    // It can be sent on, from a card beside a camp.
    const Id camp = nearest(ObjectKind::camp);
    player.windows().open(window::object, camp, std::vector<Id>{march});
    player.wait(0.1);
    EXPECT_TRUE(player.windows().shows_card());
    player.press("send_selected");
    EXPECT_EQ(rules::march_by_id(game(), march)->target, MarchTarget(camp));
    EXPECT_FALSE(player.windows().is_open());
    player.windows().open(window::march_card, march);
    player.wait(0.1);
    player.tap({20, 450});
    EXPECT_FALSE(player.windows().is_open());
    player.wait(1);
    player.windows().open(window::march_card, march);
    player.wait(0.1);
    player.press("home");
    EXPECT_EQ(rules::march_by_id(game(), march)->phase, MarchPhase::back);
}

}  // namespace
