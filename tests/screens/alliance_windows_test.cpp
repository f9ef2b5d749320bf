#include <gtest/gtest.h>

#include "kingdom/kingdom.h"
#include "screens/dev/stage.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/alliance/parts.h"
#include "screens/windows/alliance/site_buttons.h"
#include "screens/windows/army/list.h"
#include "tests/screens/player.h"

namespace {

constexpr Troop INFANTRY{TroopType::infantry, 1};

/// Somebody in the kingdom, where there are three alliances.
class AllianceWindows : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    dev::Stage stage{session_app()};
    StandIn& kingdom = stage.kingdom;
    dev::Player& player = stage.settle();

    AllianceWindows() {
        kingdom.seen.alliances = {{"a1"_id, "Стражи", "СЕВ", 50, 50},
                                  {"a2"_id, "Вольные", "ВОЛЯ", 12, 50},
                                  {"a3"_id, "Щит", "ЩИТ", 49, 50}};
    }

    void join(const StandIn::Manner& manner = {}) {
        player.press("alliance");
        player.wait(0.5);
        kingdom.orders = manner;
        player.press("join_a2");
        player.wait(0.5);
    }
    Id site(ObjectKind kind, Id holder) {
        const Vec2 place = player.game().home_pos() + Vec2{6, 0};
        player.game().kingdom->objects.put(
            {.id = "site"_id, .kind = kind, .x = place.x, .y = place.y, .alliance = holder, .tag = "ВОЛЯ"});
        return "site"_id;
    }
    void look_at(Id object) {
        player.windows().open(window::object, object, std::vector<Id>());
        player.wait(0.1);
    }
    int times_asked(std::string_view method) const {
        return static_cast<int>(
            std::ranges::count(kingdom.asked, method, &std::pair<std::string, std::string>::first));
    }
};

TEST_F(AllianceWindows, recommend_those_with_most_members_and_room) {
    std::vector<std::string> order;
    for (const AllianceRow& row : best_first(kingdom.seen.alliances)) order.emplace_back(row.id.text());
    EXPECT_EQ(order, (std::vector<std::string>{"a3", "a2", "a1"}));

    kingdom.orders.lost = true;
    player.press("alliance");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Список альянсов не загрузился"));
    EXPECT_FALSE(player.reads("Альянсов пока нет"));
    kingdom.orders = {};
    player.press("again");
    EXPECT_TRUE(player.reads("Загрузка списка альянсов"));
    player.wait(0.5);
    EXPECT_EQ(player.times_read("· рекомендуем"), 2);
    EXPECT_FALSE(player.seen<Button>("join_a1")->enabled());
}

TEST_F(AllianceWindows, lead_into_an_alliance_and_out_of_it) {
    join({.refusal = "Вас не приняли"});
    EXPECT_TRUE(player.reads("Вас не приняли"));
    kingdom.orders = {.after = 2};
    player.press("join_a2");
    player.wait(0.2);
    EXPECT_FALSE(player.seen<Button>("join_a2")->enabled()) << "nobody has answered yet";
    player.press("close");
    player.wait(3);
    EXPECT_TRUE(player.reads("Вы в альянсе")) << "it went on without its window";
    EXPECT_EQ(player.game().alliance, "a2"_id);

    kingdom.orders = {};
    player.press("alliance");
    EXPECT_EQ(player.windows().title(), "Альянс [ВОЛЯ] Вольные");
    player.press("leave");
    EXPECT_FALSE(player.reads("Ваши бойцы"));
    kingdom.seen.alliance = {.id = "a2"_id, .fort = AllianceView::Fort{.id = "af1"_id, .mine = 900}};
    kingdom.alliance_changed();
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Ваши бойцы (900) останутся"));
    kingdom.orders = {.refusal = "Вы ведёте сбор"};
    player.press("leave_yes");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Вы ведёте сбор"));
    EXPECT_TRUE(player.windows().shows(window::alliance));
    kingdom.orders = {};
    player.press("leave_yes");
    player.wait(0.5);
    EXPECT_FALSE(player.windows().is_open());
    EXPECT_TRUE(player.game().alliance.empty());
}

TEST_F(AllianceWindows, call_a_rally_and_join_that_of_another) {
    join();
    look_at(site(ObjectKind::afort, "a1"_id));
    player.press("rally");
    EXPECT_TRUE(player.reads("успеет укрепить гарнизон"));
    for (const char* wait : {"5:00", "10:00", "30:00", "1 ч 00 мин"})
        EXPECT_TRUE(player.button(wait)) << wait;
    player.press("wait_1800");
    player.press("go");
    player.wait(0.5);
    ASSERT_EQ(times_asked("rally_start"), 1);
    EXPECT_TRUE(kingdom.asked.back().second.ends_with(",1800]")) << kingdom.asked.back().second;

    kingdom.seen.alliance = {.id = "a2"_id,
                             .rallies = {{.id = "r1"_id,
                                          .boss = "site"_id,
                                          .boss_name = "Крепость",
                                          .leader_name = "Рагнар",
                                          .launch_at = static_cast<std::int64_t>(player.game().now()) + 300,
                                          .members = 2}}};
    kingdom.alliance_changed();
    player.press("alliance");
    EXPECT_TRUE(player.reads("Крепость — ведёт Рагнар · отрядов 2"));
    player.press("rally_r1");
    EXPECT_FALSE(player.reads("Отряд не успеет"));
    kingdom.seen.alliance.rallies[0].launch_at -= 299;
    kingdom.alliance_changed();
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Отряд не успеет: сбор выйдет через"));
    player.press("go");
    player.wait(0.5);
    ASSERT_EQ(times_asked("rally_join"), 1);
    EXPECT_TRUE(kingdom.asked.back().second.starts_with("[\"r1\""));
}

TEST_F(AllianceWindows, help_those_who_wait_and_nobody_twice) {
    join();
    kingdom.seen.alliance = {.id = "a2"_id, .help = 1};
    kingdom.alliance_changed();
    player.press("alliance");
    player.wait(0.2);
    EXPECT_TRUE(player.reads("Помочь всем (1)"));
    kingdom.answer(request::help_all, {.text = "Помогли союзникам: 1", .n = 1});
    player.press("help_all");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Помочь всем (0)"));
    EXPECT_FALSE(player.seen<Button>("help_all")->enabled());
    player.windows().close_all();
    player.wait(1);
    EXPECT_FALSE(player.seen("help_btn"));
}

/// They gather there, wherever their target is.
TEST_F(AllianceWindows, tell_how_long_the_way_to_the_leader_of_a_rally_is) {
    join();
    site(ObjectKind::afort, "a1"_id);
    const Vec2 home = player.game().home_pos();
    AllianceView& alliance = kingdom.seen.alliance;
    alliance.id = "a2"_id;
    std::vector<std::string> ways;
    for (const auto& [leader, distance] : {std::pair("near"_id, 8), {"far"_id, 25}}) {
        alliance.members.push_back({.uid = leader, .x = home.x + distance, .y = home.y});
        alliance.rallies = {{.id = "r1"_id, .boss = "site"_id, .leader = leader}};
        kingdom.alliance_changed();
        player.press("alliance");
        player.press("rally_r1");
        player.wait(0.2);
        ways.push_back(player.seen<Button>("go")->text());
        player.windows().close_all();
    }
    EXPECT_TRUE(ways[0].starts_with("В сбор · ⏱ ")) << ways[0];
    EXPECT_NE(ways[0], ways[1]);
}

TEST_F(AllianceWindows, send_soldiers_into_a_garrison_and_take_them_back) {
    double chosen = 0;
    for (const double expected : {3, 6, 7}) EXPECT_EQ(chosen = more_soldiers(chosen, 7, 0.5), expected);
    EXPECT_EQ(more_soldiers(0, 5, 0.1), 1);

    join();
    kingdom.city()->troops = {{INFANTRY, 7}};
    kingdom.city()->touch();
    player.wait(0.5);
    look_at(site(ObjectKind::gate, "a2"_id));
    EXPECT_FALSE(player.seen("take_back"));
    player.press("reinforce");
    EXPECT_FALSE(player.seen<Button>("garrison_go")->enabled());
    player.press_text("+50%");
    kingdom.orders = {.refusal = "В городе нет столько войск"};
    player.press("garrison_go");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("В гарнизон: 3")) << "the choice stays";
    kingdom.orders = {};
    player.press("garrison_go");
    player.wait(0.5);
    EXPECT_FALSE(player.windows().is_open());
    EXPECT_EQ(kingdom.asked.back(),
              std::pair(std::string("gate_reinforce"), std::string(R"(["site",{"infantry:1":3}])")));

    MapObject held = *player.game().kingdom->objects.find("site"_id);
    held.donors[player.game().uid] = {{INFANTRY, 3}};
    look_at("site"_id);
    player.game().kingdom->objects.put(held);  // the news come while he looks
    player.wait(0.1);
    player.press("take_back");
    player.wait(0.5);
    EXPECT_EQ(times_asked("gate_back"), 1);
    EXPECT_FALSE(player.windows().is_open());

    // They stay his, whoever holds the place.
    for (const ObjectKind kind : {ObjectKind::gate, ObjectKind::holy, ObjectKind::afort}) {
        held.kind = kind;
        held.alliance = "a1"_id;
        player.game().kingdom->objects.put(held);
        look_at("site"_id);
        EXPECT_TRUE(player.reads("Ваших войск в гарнизоне: 3"));
        EXPECT_FALSE(player.seen("reinforce"));
        player.press("take_back");
        player.wait(0.5);
    }
    EXPECT_EQ(times_asked("gate_back"), 3);
    EXPECT_EQ(times_asked("fort_back"), 1);
}

/// Its land is at home, and the kingdom tells of the fort alone.
TEST_F(AllianceWindows, know_of_the_other_map_what_the_kingdom_tells) {
    join();
    kingdom.city()->troops = {{INFANTRY, 7}};
    kingdom.city()->map_id = MapName::war;
    kingdom.city()->touch();
    player.wait(0.5);
    kingdom.seen.alliance = {.id = "a2"_id,
                             .tag = "ВОЛЯ",
                             .members = {{.uid = "near"_id, .map = MapName::war}, {.uid = "far"_id}},
                             .rallies = {{.id = "r1"_id, .boss = "boss"_id, .leader = "far"_id}},
                             .fort = AllianceView::Fort{.id = "af7"_id}};
    kingdom.alliance_changed();
    player.press("alliance");
    EXPECT_TRUE(player.reads("Флагов — из"));
    EXPECT_FALSE(player.seen<Button>("rally_r1")->enabled());
    player.press("tab_war");
    player.press("reinforce");
    EXPECT_EQ(player.windows().title(), "Гарнизон крепости [ВОЛЯ]");
    player.press_text("все");
    player.press("garrison_go");
    player.wait(0.5);
    EXPECT_EQ(times_asked("fort_reinforce"), 1);
}

}  // namespace
