#include <gtest/gtest.h>

#include "game/progress/ruler.h"
#include "kingdom/kingdom.h"
#include "screens/dev/allies.h"
#include "screens/dev/stage.h"
#include "screens/windows/army/list.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/ranks/boards.h"
#include "tests/screens/player.h"

namespace {

class Ranks : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    dev::Stage stage{session_app()};
    StandIn& kingdom = stage.kingdom;
    dev::Player& player = stage.settle();

    Ranks() {
        kingdom.city()->uid = "me"_id;
        kingdom.city()->touch();
        player.wait(0.5);
    }

    void open(std::optional<Ranking> ranking = {}) {
        player.windows().open(window::ranks, ranking);
        player.wait(0.5);
    }
    int times_asked(std::string_view method) const {
        return static_cast<int>(
            std::ranges::count(kingdom.asked, method, &std::pair<std::string, std::string>::first));
    }
};

TEST_F(Ranks, lead_to_those_who_stand_there) {
    dev::serve_all_boards(kingdom, player.game());
    open();
    EXPECT_TRUE(player.reads("Топ-100 · обновлено 20 с назад"));
    EXPECT_TRUE(player.reads("Ваше место: 12 · 80 137"));
    player.windows().close();
    open();
    EXPECT_EQ(times_asked("rank"), 1) << "that was a moment ago";

    kingdom.answer(request::profile,
                   {.profile = PublicProfile{.uid = "u1"_id, .name = "Эльвина", .kill_points = 4321}});
    player.press("place_2");
    EXPECT_TRUE(player.reads("Загрузка профиля…"));
    player.wait(0.5);
    EXPECT_TRUE(player.reads("4321"));
    EXPECT_EQ(kingdom.asked.back(), std::pair(std::string("profile"), std::string(R"(["u1"])")));
    player.press("close");
    EXPECT_TRUE(player.windows().shows(window::ranks));

    player.press("rank_apower");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Вас нет в этом рейтинге — вы не в альянсе"));
    player.press("place_1");
    EXPECT_EQ(player.windows().title(), "[К0] Клан 1");
}

TEST_F(Ranks, tell_of_a_ruler_whose_city_is_on_the_map) {
    GameState& game = player.game();
    game.kingdom->objects.put({.id = "p_u7"_id,
                               .kind = ObjectKind::player,
                               .x = game.home_pos().x + 8,
                               .y = game.home_pos().y,
                               .name = "Мира",
                               .uid = "u7"_id});
    kingdom.answer(request::profile, {.profile = PublicProfile{.uid = "u7"_id, .name = "Мира", .vip = 77}});
    player.windows().open(window::object, "p_u7"_id, std::vector<Id>());
    player.press_text("Профиль");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("77"));
}

TEST_F(Ranks, are_not_for_those_who_play_alone) {
    dev::Player& alone = stage.alone({"race=humans"});
    alone.windows().open(window::profile, std::nullopt);
    alone.press("ProfileRanks");
    EXPECT_TRUE(alone.reads("Рейтинги — в королевстве"));
    EXPECT_TRUE(alone.windows().shows(window::profile));
}

TEST_F(Ranks, keep_what_they_know_without_a_connection) {
    kingdom.orders = {.refusal = "Сервер не ответил"};
    open(Ranking::kp);
    EXPECT_TRUE(player.reads("Сервер не ответил"));
    kingdom.orders = {};
    dev::serve_all_boards(kingdom, player.game());
    player.press("again");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Ваше место: 137 · 120"));
    player.windows().close();
    player.wait(70, 1);
    kingdom.orders.refusal = "Сервер не ответил";
    open();
    EXPECT_TRUE(player.reads("показан последний полученный список"));
}

/// Such a kingdom tells of arena and event in its own ways.
TEST_F(Ranks, say_what_an_older_kingdom_does_not_keep) {
    kingdom.answer(request::rank, {.ok = false, .err = "нельзя"});
    kingdom.answer(request::arena,
                   {.rating = 1200, .wins = 1, .top = {{"u1"_id, "Мира", 1500}, {"me"_id, "Я", 1200, true}}});
    open(Ranking::th);
    EXPECT_TRUE(player.reads("Эта доска появится после обновления сервера королевства."));
    player.press("rank_arena");
    player.wait(1);
    EXPECT_TRUE(player.reads("Топ-100 · место и аватары — после обновления сервера"));
    EXPECT_TRUE(player.reads("Ваше место: 2 · рейтинг 1200"));
    player.press("place_1");
    const auto labels = player.windows().window()->all<Label>();
    EXPECT_EQ(std::ranges::count_if(labels, [](const Label* label) { return label->text() == "—"; }), 5)
        << "that list knows his name alone";
    player.press("close");
    EXPECT_EQ(boards::own_place(Ranking::arena, boards::of_arena({.rating = 990, .losses = 1}).me, true),
              "Ваш рейтинг 990 — место за пределами списка");
}

}  // namespace
