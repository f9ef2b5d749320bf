#include <gtest/gtest.h>

#include "game/march/fight.h"
#include "server/gate.h"
#include "server/services/meetings.h"
#include "server/services/moving_cities.h"
#include "server/stand/commands.h"
#include "tests/server/stand.h"

namespace {

/// A large kingdom with a player whom a tester has taken over.
struct Yard {
    Realm realm{{.seed = 4217, .map_v = 2, .size = 1200, .created = Stand::START}, Stand::secret};
    Wire wire;
    Gate gate{wire, {.port = 0, .status_port = 0}};
    GameState* anna = nullptr;

    Yard() {
        let_players_meet(realm);
        realm.found();
        realm.begin();
        gate.open(realm);
        anna = realm.join("anna", Race::elves, "Анна");
        wait(1);
    }
    void wait(std::int64_t seconds) { realm.play(realm.now() + seconds); }

    std::string order(const std::string& words) { return stand::command({realm, gate}, *anna, words).text; }
    /// Gives an order, and reads a number of what it answers; -1: it answers none.
    double number(const std::string& words, const std::string& key) {
        const std::string answer = order(words);
        const std::size_t at = answer.find('"' + key + "\":");
        return at == std::string::npos ? -1 : std::strtod(answer.c_str() + at + key.size() + 3, nullptr);
    }
    bool succeeds(const std::string& words) { return order(words).starts_with("{\"ok\":true"); }
};

}  // namespace

TEST(TestStand, puts_cities_into_the_forest) {
    Yard yard;
    const FieldMask& forest = *yard.realm.home.kingdom.forest();
    const auto is_open = [&] { return forest.is_field(yard.anna->home_pos()); };
    auto* const cities = yard.realm.service<MovingCities>();
    ASSERT_TRUE(is_open());
    ASSERT_TRUE(yard.succeeds(R"(["city_forest","move"])"));
    EXPECT_FALSE(is_open());
    EXPECT_EQ(yard.realm.city("anna")->at(), yard.anna->home_pos());
    cities->begin();
    EXPECT_TRUE(is_open()) << "the next start brings it out";

    ASSERT_TRUE(yard.succeeds(R"(["city_forest","move","stuck"])"));
    cities->begin();
    EXPECT_FALSE(is_open()) << "but not where that has failed";

    cities->stay = true;
    const Vec2 home = yard.anna->home_pos();
    EXPECT_GT(yard.number(R"(["wall",1,600])", "zero"), 0);
    yard.wait(600);
    EXPECT_EQ(yard.anna->home_pos(), home);
    EXPECT_EQ(yard.number(R"(["wall"])", "relocate"), 1);
}

TEST(TestStand, empties_and_fills_the_map) {
    Yard yard;
    const double live = yard.number(R"(["spawn_tick"])", "live");
    ASSERT_GT(live, 1000);
    ASSERT_TRUE(yard.succeeds(R"(["spawn_kill",5])"));
    ASSERT_TRUE(yard.succeeds(R"(["home_kill"])"));
    EXPECT_EQ(yard.number(R"(["spawn_tick"])", "live"), live - 5) << "others come later";
    EXPECT_NE(yard.order(R"(["home_objs"])").find(R"("why":{)"), std::string::npos);
    ASSERT_TRUE(yard.succeeds(R"(["world_age",10])"));
    EXPECT_EQ(yard.realm.spawn.created, yard.realm.now() - 10 * 86400);
    yard.wait(7200);
    EXPECT_GE(yard.number(R"(["spawn_tick"])", "live"), live);

    ASSERT_EQ(yard.number(R"(["bots",30,2])", "players"), 31);
    EXPECT_EQ(yard.realm.members("botal1").size(), 15U);
    ASSERT_TRUE(yard.succeeds(R"(["zone_fix"])"));
    EXPECT_NE(yard.order(R"(["zone_check"])").find(R"("cities":31,"bad":[])"), std::string::npos);
}

TEST(TestStand, leads_armies_and_days) {
    Yard yard;
    ASSERT_TRUE(yard.succeeds(R"(["th",5])"));
    const Vec2 place = yard.anna->home_pos() + Vec2{8, 0};
    const std::string at =
        std::to_string(static_cast<int>(place.x)) + "," + std::to_string(static_cast<int>(place.y));
    ASSERT_TRUE(yard.succeeds(R"(["park",)" + at + "]")) << yard.order(R"(["park",)" + at + "]");
    yard.wait(5);
    EXPECT_NE(yard.order(R"(["march"])").find(R"("phase":"idle","kind":"move")"), std::string::npos);
    EXPECT_EQ(yard.anna->marches.at(0).to, place);
    EXPECT_TRUE(yard.succeeds(R"(["fallback_point"])")) << "somewhere no army gets through";

    ASSERT_TRUE(yard.succeeds(R"(["alliance","lions","ЛЕВ"])"));
    MapObject fort{
        .id = "af1", .kind = ObjectKind::afort, .alliance = "lions", .built_at = yard.realm.now() + 100};
    yard.realm.home.kingdom.objects.put(std::move(fort));
    ASSERT_TRUE(yard.succeeds(R"(["fort_ready"])"));
    EXPECT_EQ(yard.realm.object("af1")->built_at, yard.realm.now());

    yard.wait(14 * 3600);  // 22:00 UTC: where days began earlier, it is tomorrow
    yard.anna->daily.last = yard.anna->today();
    const std::string days = yard.order(R"(["legacy_msk"])");
    EXPECT_NE(days.find(R"("legacy":{"ok":true,"act":"2027-01-16","got":[],"last":"2027-01-16")"),
              std::string::npos)
        << days;
    EXPECT_NE(days.find(R"("tz":"","wtz":"","etz":"")"), std::string::npos) << days;
    EXPECT_NE(yard.order(R"(["daykeys"])").find(R"("tz":"utc","wtz":"utc","etz":"utc")"), std::string::npos);
    EXPECT_EQ(yard.anna->daily.last, yard.anna->today());
    EXPECT_NE(days.find(R"("ev_start":1799874000)"), std::string::npos) << days;
    EXPECT_EQ(yard.number(R"(["daykeys"])", "ev_start"), 1799884800);

    // There the next event had begun, too. It goes on when its time has come here.
    constexpr int START = 1'800'057'600, EARLIER = 3 * 3600;
    const auto event = [&yard](const std::string& key) { return yard.number(R"(["daykeys"])", key); };
    ASSERT_TRUE(yard.succeeds(R"(["legacy_msk","next"])"));
    EXPECT_EQ(event("ev_start"), START - EARLIER);
    ASSERT_TRUE(yard.succeeds(R"(["th",9])"));
    yard.wait(1);
    const double points = event("ev_pts");
    EXPECT_GT(points, 0);
    yard.wait(EARLIER);
    EXPECT_EQ(event("ev_start"), START);
    EXPECT_GE(event("ev_pts"), points);

    ASSERT_TRUE(yard.succeeds(R"(["war_camp","k2"])"));
    EXPECT_EQ(yard.anna->war_camp, "k2"_id);
}
