#include <gtest/gtest.h>

#include "engine/device.h"
#include "game/city/buildings.h"
#include "game/city/troops.h"
#include "screens/dev/stage.h"
#include "screens/shell/popup.h"
#include "screens/windows/account/list.h"
#include "screens/windows/city/list.h"
#include "screens/windows/season/list.h"
#include "tests/screens/player.h"

namespace {

class Session : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    dev::Stage stage{session_app()};
    StandIn& kingdom = stage.kingdom;
};

TEST_F(Session, a_newcomer_signs_up_and_stands_in_his_city) {
    dev::Player& player = stage.come();
    player.press_text("Начать игру");
    player.type("login", " Hero 1");
    EXPECT_EQ(player.seen<TextField>("login")->text(), "hero1");
    player.type("password", "1234567");
    EXPECT_FALSE(player.seen<Button>("main_btn")->enabled());
    player.type("password", "8");
    player.press_text("Создать аккаунт");
    EXPECT_TRUE(player.reads("Подождите…"));
    player.wait(1);

    player.press("choose_orcs");
    player.press_text("Назад");
    player.press("choose_dwarves");
    player.press_text("Играть за Гномов");
    EXPECT_TRUE(player.reads("Связь с королевством…"));
    player.wait(2);
    EXPECT_TRUE(player.reads("Королевство «Тарвелия» · правителей на карте 0 · вы — hero1"));
    EXPECT_EQ(player.game().race, Race::dwarves);
    EXPECT_TRUE(player.city().active());
}

TEST_F(Session, orders_are_tried_at_once_and_decided_by_the_kingdom) {
    dev::Player& player = stage.settle();
    GameState& game = player.game();
    player.windows().open(window::building, "town_hall");
    player.wait(0.1);
    player.press("upgrade");
    EXPECT_TRUE(rules::building_queue_entry(game, "town_hall"));
    player.wait(1);
    EXPECT_TRUE(rules::building_queue_entry(game, "town_hall"));
    EXPECT_TRUE(rules::building_queue_entry(*kingdom.city(), "town_hall"));

    kingdom.city()->build_queue.clear();
    kingdom.city()->touch();
    player.wait(2);
    EXPECT_FALSE(rules::building_queue_entry(game, "town_hall"));

    kingdom.orders.refusal = "Королевство спит";
    player.press("upgrade");
    EXPECT_TRUE(rules::building_queue_entry(game, "town_hall"));
    player.wait(1);
    EXPECT_FALSE(rules::building_queue_entry(game, "town_hall"));
    EXPECT_TRUE(player.reads("Королевство спит"));
}

TEST_F(Session, a_refusal_without_a_text_is_told_too) {
    dev::Player& player = stage.settle();
    GameState& city = *kingdom.city();
    city.buildings["barracks"] = 1;
    city.touch();
    player.wait(0.5);
    player.windows().open(window::building, "barracks");
    player.wait(0.5);
    city.resources.clear();
    player.press("train");
    EXPECT_TRUE(player.reads("Обучение началось"));
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Королевство не разрешило это"));
    EXPECT_FALSE(rules::train_entry(player.game(), "barracks"));
}

TEST_F(Session, a_player_finds_no_choices_of_another_one) {
    dev::Player& player = stage.settle();
    const auto shows_expedition = [&] {
        player.press("events");
        player.wait(0.5);
        const bool shows = player.reads("попыток сегодня");
        player.press("close");
        return shows;
    };
    player.windows().open(window::events, EventsTab::expedition);
    player.wait(0.1);
    player.press("close");
    EXPECT_TRUE(shows_expedition());
    kingdom.logout();
    player.press("have_btn");
    player.type("password", "12345678");
    player.press("main_btn");
    player.wait(2);
    EXPECT_FALSE(shows_expedition());
}

TEST_F(Session, a_fire_is_out_when_the_kingdom_says_so) {
    dev::Player& player = stage.settle();
    GameState& city = *kingdom.city();
    city.gems = 1000;
    city.wall_s = {.durability = 100, .at = city.now(), .burns_until = city.now() + 600, .hit_from = {}};
    city.touch();
    player.wait(1);
    player.windows().open(window::building, rules::WALL);
    player.wait(0.1);
    kingdom.orders.refusal = "Королевство спит";
    player.press("extinguish");
    player.wait(1);
    EXPECT_FALSE(player.reads("Пожар потушен"));
    EXPECT_FALSE(player.seen<Button>("extinguish")->enabled()) << "one order is enough for a while";
    kingdom.orders.refusal.clear();
    player.wait(4);
    player.press("extinguish");
    player.wait(1);
    EXPECT_TRUE(player.reads("Пожар потушен"));
    EXPECT_FALSE(player.seen("extinguish"));
}

TEST_F(Session, a_lost_connection_comes_back_to_the_same_place) {
    dev::Player& player = stage.settle();
    player.drag({800, 450}, {600, 400});
    const Vec2 place = player.city().camera().position;
    player.screen.parts().popup.show({.at = place, .head = "Вернуть 3 отряда в город?"});
    kingdom.cut();
    player.wait(9);
    EXPECT_FALSE(player.reads("Нет связи с сервером"));
    player.wait(2);
    EXPECT_TRUE(player.reads("Нет связи с сервером"));
    EXPECT_TRUE(player.reads("Следующая попытка через "));
    kingdom.mend();
    player.press("nonet_retry");
    player.wait(2);
    EXPECT_FALSE(player.reads("Нет связи с сервером"));
    EXPECT_EQ(player.city().camera().position, place);
    EXPECT_TRUE(player.reads("Вернуть 3 отряда в город?"));
}

/// The city opens once all pictures are there, which only frames that are drawn bring.
class OnTheWayIn : public Session {
  protected:
    static void open_city(dev::Player& player) {
        ASSERT_TRUE(player.reads("Королевство «Тарвелия»")) << "he still waits";
        player.wait_for_pictures();
        player.wait(0.1);
        EXPECT_TRUE(player.city().active());
    }

    dev::Stage seen{session_app(), true};
    const Texture late = Texture::load("assets/sprites/bg/concept_city.jpg", Texture::When::LATER);
};

TEST_F(OnTheWayIn, a_lost_connection_is_still_lost_in_the_city) {
    seen.kingdom.invite(DevWords());
    dev::Player& player = seen.come();
    player.wait(1);
    seen.kingdom.cut();
    player.wait(11);
    open_city(player);
    EXPECT_TRUE(player.reads("Нет связи с сервером"));
}

TEST_F(OnTheWayIn, a_newcomer_who_comes_twice_still_hears_his_story) {
    seen.tells_story = true;
    dev::Player& player = seen.sign_up();
    player.wait(1);
    seen.kingdom.cut();
    seen.kingdom.mend();
    seen.kingdom.retry_now();
    player.wait(1);
    open_city(player);
    EXPECT_TRUE(player.seen("skip_intro"));
}

TEST_F(Session, another_device_takes_over_until_the_player_takes_it_back) {
    dev::Player& player = stage.settle();
    kingdom.kick(Net::Kick::other_device);
    player.wait(1);
    ++player.game().buildings[rules::TOWN_HALL];  // it was under way
    const std::int64_t now = player.game().now();
    player.game().build_queue = {{{now, now + 5}, "farm", 2}};
    player.game().touch();
    player.wait(19);
    EXPECT_FALSE(player.game().build_queue.empty()) << "it may have ended otherwise there";
    EXPECT_TRUE(player.reads("Город «hero_1» сейчас открыт на другом телефоне."));
    player.press_text("Войти здесь");
    player.wait(2);
    EXPECT_FALSE(player.reads("на другом устройстве"));
    EXPECT_TRUE(player.reads("Предел уровня зданий")) << "only now it is celebrated";
    player.back();

    kingdom.kick(Net::Kick::other_device);
    player.press_text("Выйти");
    EXPECT_TRUE(player.reads("Начать игру"));
}

TEST_F(Session, back_leads_from_the_account_to_no_city) {
    dev::Player& player = stage.settle();
    player.screen.show_screen(View::map);
    kingdom.logout();
    player.wait(5);
    player.back();
    EXPECT_FALSE(player.city().active());
    EXPECT_TRUE(player.reads("Нажмите «Назад» ещё раз, чтобы выйти"));
}

TEST_F(Session, a_changed_password_is_the_one_that_counts) {
    dev::Player& player = stage.settle();
    player.windows().open(window::password);
    player.wait(0.1);
    player.type("old_pass", "wrong");
    player.type("new_pass", "87654321");
    player.game().touch();
    player.press("pass_save");
    player.wait(1);
    EXPECT_TRUE(player.reads("Неверный текущий пароль"));
    player.seen<TextField>("old_pass")->set_text("12345678");
    player.press("pass_save");
    player.wait(1);
    EXPECT_TRUE(player.reads("Пароль изменён. На других устройствах нужно войти заново"));
    EXPECT_FALSE(player.windows().is_open());

    player.windows().open(window::logout);
    player.wait(0.1);
    player.press("logout_ok");
    player.press("have_btn");
    EXPECT_EQ(player.seen<TextField>("login")->text(), "hero_1");
    player.type("password", "12345678");
    player.press("main_btn");
    player.wait(1);
    EXPECT_TRUE(player.reads("Неверный пароль"));
    player.seen<TextField>("password")->set_text("87654321");
    player.press("main_btn");
    player.wait(2);
    EXPECT_TRUE(player.city().active());
}

TEST_F(Session, no_camera_covers_what_is_told_of_a_people) {
    device().cutouts = {{0, 200, 30, 240}};
    dev::Player& player = stage.alone({});
    player.wait(0.1);
    EXPECT_GT(player.seen("choose_humans")->on_canvas().left, 30 / player.app.canvas.scale());
    device().cutouts.clear();
}

/// The tasks are the same for both.
TEST_F(Session, the_next_player_reads_of_his_own_buildings) {
    dev::Player& player = stage.alone({"race=elves"});
    player.wait(1);
    ASSERT_TRUE(player.reads("Улучшите пасеку"));
    player.game().race = Race::orcs;
    player.game().touch();
    player.wait(1);
    EXPECT_TRUE(player.reads("Улучшите свиноферму"));
}

TEST_F(Session, a_login_that_nobody_has_can_be_taken) {
    dev::Player& player = stage.come();
    player.press("have_btn");
    player.type("login", "nobody");
    player.type("password", "12345678");
    for (int i = 0; i < 2; ++i) {
        player.press("main_btn");
        player.wait(1);
    }
    player.press("no_login_reg");
    EXPECT_EQ(player.seen<TextField>("login")->text(), "nobody");
}

TEST_F(Session, too_many_tries_have_to_wait) {
    dev::Player& player = stage.settle();
    kingdom.logout();
    player.wait(0.1);
    player.press("have_btn");
    player.type("password", "no");
    for (int i = 0; i < 5; ++i) {
        player.press("main_btn");
        player.wait(1);
    }
    EXPECT_TRUE(player.reads("Слишком много попыток. Можно через 0:5"));
    EXPECT_FALSE(player.seen<Button>("main_btn")->enabled());
    player.wait(60);
    EXPECT_FALSE(player.reads("Слишком много"));
    EXPECT_TRUE(player.seen<Button>("main_btn")->enabled());
}

TEST_F(Session, an_old_client_is_told_where_the_new_one_is) {
    dev::Player& player = stage.settle();
    kingdom.cut();
    player.wait(12);
    kingdom.mend();
    kingdom.refuse_version("https://tarvelia.example/new/");
    player.wait(20);
    EXPECT_TRUE(player.reads("tarvelia.example/new"));
    EXPECT_TRUE(player.seen("update_btn"));
    EXPECT_FALSE(player.reads("Нет связи с сервером"));
}

TEST_F(Session, whoever_has_an_account_comes_straight_to_his_city) {
    stage.settle(Race::elves);
    dev::Player& player = stage.come();
    EXPECT_TRUE(player.reads("Связь с королевством…"));
    player.wait(2);
    EXPECT_TRUE(player.city().active());
    EXPECT_EQ(player.game().race, Race::elves);
}

}  // namespace
