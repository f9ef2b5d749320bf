#include "kingdom/offline_world.h"

#include <gtest/gtest.h>

#include "kingdom/city_zone.h"
#include "tests/kingdom/tables.h"

namespace {

class OfflineWorld : public testing::TestWithParam<int> {
  protected:
    OfflineWorld() { offline_world::generate(kingdom, Race::elves); }

    Kingdom kingdom{GetParam(), Kingdom::BASE, 1};
    const Vec2 home = data().game.home;
};
INSTANTIATE_TEST_SUITE_P(Seeds, OfflineWorld, testing::Values(0, 1, 77, 4217, 999999));

TEST_P(OfflineWorld, OffersTheFirstEnemiesOnTheNearBank) {
    const Water& water = kingdom.terrain().water();
    int watches = 0;
    for (const MapObject* camp : kingdom.objects.of(ObjectKind::camp)) {
        if (camp->sub != "goblin_0"_id) continue;
        ++watches;
        EXPECT_LE(geometry::length(water.route(home, camp->at())), 1.35 * home.distance(camp->at()) + 3);
        EXPECT_LT(home.distance(camp->at()), 15);
    }
    EXPECT_EQ(watches, 3);
}

TEST_P(OfflineWorld, LeavesRoomForTheCityAndThePaths) {
    const Water& water = kingdom.terrain().water();
    for (const MapObject& object : kingdom.objects) {
        const bool may_stay = city_zone::zone_ok(object.kind, object.at(), std::array{home}, object.radius);
        EXPECT_TRUE(may_stay || !city_zone::is_kept_out(object.kind)) << object.id.text();
        EXPECT_GE(water.river_dist(object.at()), 3) << object.id.text();
        EXPECT_TRUE(object.radius == 0 || city_zone::roam_ok(object.at(), object.radius, water, {}, 0));
    }
    for (const Decor& decor : offline_world::decor(kingdom)) {
        EXPECT_FALSE(city_zone::city_rect(home).grown(1).contains(decor.at));
        EXPECT_TRUE(kingdom.objects.near(decor.at, 2.9).empty());
    }
}

TEST_P(OfflineWorld, HasRivalsOfTheOtherRaces) {
    const auto& cities = kingdom.objects.of(ObjectKind::ai);
    ASSERT_EQ(cities.size(), 3u);
    EXPECT_EQ(cities[0]->race, Race::humans);
    EXPECT_EQ(cities[1]->race, Race::dwarves);
    EXPECT_EQ(cities[2]->race, Race::orcs);
    EXPECT_EQ(kingdom.objects.of(ObjectKind::boss).size(), 3u);
}

TEST(OfflineWorldRoamers, AreNumberedAfterAllOthers) {
    Kingdom kingdom(3, Kingdom::BASE, 1);
    MapObject camp;
    camp.id = "o57";
    camp.x = camp.y = 100;
    kingdom.objects.put(camp);
    offline_world::add_roamers(kingdom);
    ASSERT_EQ(kingdom.objects.size(), 7u);
    EXPECT_TRUE(kingdom.objects.find("o58") && kingdom.objects.find("o63"));
}

}  // namespace
