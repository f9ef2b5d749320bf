#include <gtest/gtest.h>

#include "base/format.h"
#include "game/city/market.h"
#include "game/city/sight.h"
#include "game/march/routes.h"
#include "kingdom/kingdom.h"
#include "screens/dev/allies.h"
#include "screens/dev/stage.h"
#include "screens/shell/guide.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/alliance/parts.h"
#include "staging/land.h"
#include "tests/screens/player.h"

namespace {

/// A member of an alliance, whose kingdom tells all of its life.
class AllianceLife : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    dev::Stage stage{session_app()};
    StandIn& kingdom = stage.kingdom;
    dev::Player& player = stage.settle();
    AllianceSocialView life = dev::alliance_life(player.game().now());

    AllianceLife() {
        kingdom.seen.group = {"a1", "Стражи", "СЕВ", 2};
        kingdom.seen.alliance = {.id = "a1"_id,
                                 .tag = "СЕВ",
                                 .members = {{.uid = "me"_id, .name = "Я", .power = 10},
                                             {.uid = "ally"_id, .name = "Мира", .power = 5}}};
        GameState& city = *kingdom.city();
        city.alliance = "a1"_id;
        city.resources = {{Resource::food, 5500}, {Resource::wood, 5000}};
        city.touch();
        tell();
        player.wait(0.5);
    }

    void tell() { kingdom.answer(request::alliance_life, life); }
    void open(const char* page) {
        player.press("alliance");
        player.press(page);
        player.wait(0.5);
    }
    int times_asked(std::string_view part) const {
        return static_cast<int>(std::ranges::count_if(kingdom.asked, [part](const auto& question) {
            return question.first == "social" && question.second.starts_with("[\"" + std::string(part) + '"');
        }));
    }
};

TEST_F(AllianceLife, takes_donations_one_by_one) {
    open("tab_technologies");
    EXPECT_TRUE(player.reads("★ Дороги альянса · 0 / 5 ур."));
    EXPECT_TRUE(player.reads("Вкладов: 17 из 20 · следующий через 12:3"));
    EXPECT_FALSE(player.seen("donate_craft")) << "all is known there";

    kingdom.orders.after = 1;
    player.press("donate_roads");
    player.press("donate_roads");
    EXPECT_EQ(times_asked("donate"), 1) << "the button rests until the answer";
    life.tokens = 0;
    tell();
    player.wait(2.5);
    EXPECT_TRUE(player.reads("Вкладов: 0 из 20"));
    EXPECT_FALSE(player.seen<Button>("donate_roads")->enabled());
}

TEST_F(AllianceLife, asks_once_when_the_next_donation_is_due) {
    life.token_in = 3;
    tell();
    open("tab_technologies");
    kingdom.orders = {.refusal = "Нет связи с королевством"};
    player.wait(10);
    EXPECT_EQ(times_asked("al"), 2);
    EXPECT_TRUE(player.reads("Вкладов: 17 из 20")) << "it still shows what it knows";
}

TEST_F(AllianceLife, answers_late_never_and_after_its_window) {
    kingdom.orders.lost = true;
    open("tab_gifts");
    EXPECT_TRUE(player.reads("Загрузка…"));
    player.wait(21);
    EXPECT_TRUE(player.reads("Сервер не ответил"));
    EXPECT_EQ(times_asked("al"), 1) << "nobody asks again by himself";
    kingdom.orders = {};
    player.press("again");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Уровень подарков альянса: 3 · 420 / 600"));

    kingdom.orders = {.refusal = "Подарок истёк"};
    player.press("open_gift_chest0");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Подарок истёк"));
    kingdom.orders = {.after = 2};
    kingdom.answer(request::open_gift, Reply::done("Сундук 1 ур.: 3000 еда"));
    player.press("open_gift_chest0");
    player.press("close");
    player.wait(3);
    EXPECT_TRUE(player.reads("Сундук 1 ур.: 3000 еда"));
}

TEST_F(AllianceLife, sells_to_whoever_has_the_points) {
    open("tab_shop");
    EXPECT_FALSE(player.seen<Button>("alliance_buy_medal")->enabled());
    player.press("alliance_buy_sp60");
    player.wait(0.5);
    EXPECT_EQ(times_asked("shop"), 1);
}

TEST_F(AllianceLife, sends_a_cart) {
    const Resources load{{Resource::food, 5500}, {Resource::wood, 1000}};
    EXPECT_EQ(rules::load_size(rules::after_tax(load, 0.185)), 5297);
    EXPECT_EQ(rules::load_size(rules::after_tax({{Resource::food, 600}}, 0.185)), 489);

    player.press("alliance");
    EXPECT_TRUE(player.seen("alliance_chat"));
    player.press("goods_ally");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Налог 18,5% · сегодня отправлено 12 000 из 50 000"));
    EXPECT_FALSE(player.seen<Button>("send_goods")->enabled());
    player.seen<Slider>("load_food")->on_change(5500);
    player.seen<Slider>("load_wood")->on_change(1000);
    player.wait(0.1);
    EXPECT_TRUE(player.reads("В повозке 6500, дойдёт 5297 (налог 1203)"));
    kingdom.orders = {.refusal = "Повозок в пути слишком много"};
    player.press("send_goods");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("В повозке 6500")) << "the choice stays";
    kingdom.orders = {};
    player.press("send_goods");
    player.wait(0.5);
    EXPECT_FALSE(player.windows().is_open());
    EXPECT_EQ(kingdom.asked.back().second,
              R"(["send_res","ally",{"food":5500,"wood":1000,"stone":0,"gold":0}])");
}

TEST_F(AllianceLife, shows_fort_flags_and_alarms) {
    const std::int64_t now = player.game().now();
    AllianceView& alliance = kingdom.seen.alliance;
    alliance.fort = {.id = "fort"_id, .x = 20, .y = 30, .durability = 4000, .durability_max = 10'000};
    alliance.flags_hit = {{.x = 15, .y = 9, .durability = 900, .durability_max = 5000}};
    alliance.war_log = {{now - 60, "На флаг напали", AllianceNews::Kind::attacked},
                        {now - 4000, "Флаг потерян", AllianceNews::Kind::lost},
                        {now - 70, "Отбились", AllianceNews::Kind::held}};
    kingdom.alliance_changed();
    open("tab_war");
    EXPECT_TRUE(player.button("Война (1)"));
    EXPECT_TRUE(player.reads("Флаг (15, 9) подбит: прочность 900 / 5000"));
    EXPECT_TRUE(player.reads("Прочность 4000 / 10 000"));
    EXPECT_TRUE(player.seen<Button>("reinforce")->enabled());
    alliance.fort->built_at = now + 600;
    kingdom.alliance_changed();
    player.wait(0.1);
    EXPECT_EQ(player.seen<Button>("reinforce")->reason(), "Крепость ещё строится");
    player.press_text("На карте");
    EXPECT_FALSE(player.windows().is_open());
    EXPECT_TRUE(player.screen.parts().outlook.on_map());
}

TEST_F(AllianceLife, takes_land_from_the_map) {
    GameState& game = player.game();
    game.kingdom->objects.clear();
    staging::reveal_all(game);
    Vec2 cell = (game.home_pos() + Vec2{4, 3}).rounded();
    while (rules::forest_cell(game, cell)) ++cell.x;
    ASSERT_TRUE(rules::in_territory(game, cell));
    player.screen.parts().guide.focus_map(cell);
    player.wait(2);
    const auto tap_land = [&] { player.tap(player.screen.map_view().to_canvas(cell)); };
    tap_land();
    EXPECT_TRUE(player.reads("100 000")) << "he sees what it costs";
    kingdom.orders = {.refusal = "Слишком далеко от земель альянса"};
    player.press_text("Поставить флаг альянса");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Слишком далеко от земель альянса"));
    EXPECT_EQ(kingdom.asked.back().first, "place_flag");
    kingdom.orders = {};
    tap_land();
    player.press_text("Заложить крепость альянса");
    player.wait(0.5);
    EXPECT_EQ(kingdom.asked.back().first, "place_fort");
    EXPECT_EQ(kingdom.asked.back().second,
              text::filled("[%d,%d]", math::to_int(cell.x), math::to_int(cell.y)));
    kingdom.seen.alliance.fort = AllianceView::Fort();
    tap_land();
    EXPECT_FALSE(player.button("Заложить крепость альянса")) << "there is one";
}

}  // namespace
