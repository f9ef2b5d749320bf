#include <gtest/gtest.h>

#include "game/progress/expeditions.h"
#include "game/progress/rookie.h"
#include "screens/dev/stage.h"
#include "screens/windows/season/arena_replay.h"
#include "screens/windows/season/list.h"
#include "tests/screens/player.h"

namespace {

/// Somebody in his first week in the kingdom. What takes days he is given.
class Season : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    dev::Stage stage{session_app()};
    StandIn& kingdom = stage.kingdom;

    template <class Change>
    void give(Change change) {
        change(*kingdom.city());
        kingdom.city()->touch();
        stage.player().wait(0.5);
    }
    void open_expedition() {
        stage.player().press("events");
        stage.player().press_text("Экспедиция");
    }
    /// The answer to "В бой" may still be on its way.
    void fight_and_skip(const char* step) {
        stage.player().press(step);
        stage.player().press("fight");
        EXPECT_TRUE(arena::layer(session_app().controls)) << "it begins at once";
        stage.player().press_text("Пропустить");
    }
    bool tells_tries(int left) {
        return stage.player().reads("попыток сегодня " + std::to_string(left) + " из 5");
    }
};

class NewcomersPath : public Season, public testing::WithParamInterface<Race> {};
INSTANTIATE_TEST_SUITE_P(, NewcomersPath, testing::ValuesIn(RACE_KEYS),
                         [](const auto& info) { return std::string(name_of(info.param)); });

TEST_P(NewcomersPath, leads_to_a_task_and_back_to_its_reward) {
    dev::Player& player = stage.settle(GetParam());
    give([](GameState& city) {
        city.buildings["town_hall"] = 3;
        city.stats[Counter::trained] = 50;
        city.stats[Counter::collect] = 9;
    });
    player.press("rookie_btn");
    EXPECT_FALSE(player.seen<Button>("claim_rookie")->enabled());
    EXPECT_FALSE(player.seen<Button>("rookie_tab_2")->enabled());
    player.press_text("Перейти");
    EXPECT_FALSE(player.windows().is_open());
    player.wait(60, 10);
    const std::optional<Vec2> farm = player.city().guide_point("farm");
    ASSERT_TRUE(farm);
    player.tap(*farm);
    player.press("collect");
    player.press("close");
    player.wait(0.5);

    player.press("rookie_btn");
    player.press("claim_rookie");
    EXPECT_FALSE(player.reads("Награда дня 1 пути новичка")) << "the kingdom has not answered yet";
    player.wait(1);
    EXPECT_TRUE(player.reads("Награда дня 1 пути новичка"));
    EXPECT_TRUE(rules::rookie_claimed(*kingdom.city(), 1));
}

TEST_F(Season, sends_heroes_up_the_ladder) {
    dev::Player& player = stage.settle(Race::elves);
    give([](GameState& city) { city.heroes.begin()->second.level = 30; });
    player.drag({800, 450}, {700, 400});
    const Vec2 place = player.city().camera().position;
    open_expedition();
    EXPECT_FALSE(player.seen<Button>("stage_2")->enabled());
    fight_and_skip("stage_1");
    EXPECT_FALSE(player.seen("events")) << "nothing else is seen";
    player.wait(0.5);
    EXPECT_TRUE(player.reads("ПОБЕДА"));
    EXPECT_TRUE(player.reads("Награда: "));
    player.press_text("Посмотреть ещё раз");
    player.wait(20, 1);
    EXPECT_FALSE(player.reads("ПОБЕДА"));
    player.wait(75, 1);  // the longest fight is over then
    player.press_text("К экспедиции");
    EXPECT_TRUE(tells_tries(4)) << "looking costs nothing";
    EXPECT_TRUE(player.seen<Button>("stage_2")->enabled());
    EXPECT_EQ(rules::exp_stars(*kingdom.city(), 1), 3);
    player.drag({800, 700}, {800, 300});
    player.press("buy_ks");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Жетоны: 0"));
    EXPECT_FALSE(player.seen<Button>("buy_ks")->enabled());

    player.press("close");
    player.wait(0.5);
    EXPECT_TRUE(player.seen("events"));
    EXPECT_TRUE(player.city().active());
    EXPECT_EQ(player.city().camera().position, place);
}

TEST_F(Season, gives_the_end_of_no_fight_away) {
    dev::Player& player = stage.settle(Race::elves);
    give([](GameState& city) { city.heroes.begin()->second.level = 30; });
    open_expedition();
    player.press("fight");
    player.wait(0.5, 0.5);  // the first frame of a fight takes long: the kingdom answers meanwhile
    EXPECT_FALSE(player.reads("Награда: "));
}

TEST_F(Season, tells_only_of_fights_that_the_kingdom_counts) {
    dev::Player& player = stage.settle(Race::orcs);
    give([](GameState& city) {
        ExpeditionState& record = city.daily.expedition.emplace();
        for (int step = 1; step < rules::EXP_STAGES; ++step) record.stars[Id(std::to_string(step))] = 1;
    });
    open_expedition();
    kingdom.orders.after = 3;
    fight_and_skip("stage_30");
    player.wait(1);
    EXPECT_FALSE(player.reads("ПОРАЖЕНИЕ"));
    player.wait(3);
    EXPECT_TRUE(player.reads("ПОРАЖЕНИЕ"));
    player.press_text("К экспедиции");

    kingdom.orders = {.refusal = "Королевство спит"};
    fight_and_skip("stage_30");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Королевство спит"));
    EXPECT_FALSE(arena::layer(session_app().controls)) << "there was no such fight";
    EXPECT_TRUE(tells_tries(4));

    kingdom.orders = {.after = 40};
    fight_and_skip("stage_30");
    player.wait(20, 1);
    EXPECT_TRUE(player.reads("Ждём ответа королевства"));
    player.press_text("К экспедиции");
    EXPECT_TRUE(player.windows().shows(window::events));
    player.wait(20, 1);
    EXPECT_TRUE(player.reads("Экспедиция, этап 30: поражение")) << "what counts is always told";
    EXPECT_TRUE(tells_tries(3));

    kingdom.orders = {};
    dev::Player& again = stage.come();
    again.wait(2);
    open_expedition();
    EXPECT_TRUE(tells_tries(3));
    const double now = again.screen.clock.now();
    again.screen.clock.freeze(now + day_left(now) - 2);
    again.wait(0.5);
    EXPECT_TRUE(tells_tries(3));
    again.wait(2);
    EXPECT_TRUE(tells_tries(5)) << "it is past midnight";
}

}  // namespace
