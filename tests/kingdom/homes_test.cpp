/*
 * Fills kingdoms with player cities and checks where the next home is found: in the land of the
 * race asked for, near the allies named, and with enough room around the cities. Searching leaves
 * the kingdom as it is, while settle adds cities and returns how many, so a test that settles
 * first then looks at a fuller map.
 */
#include "kingdom/homes.h"

#include "kingdom/city_zone.h"
#include "tests/kingdom/small_world.h"

namespace {

class Homes : public SmallWorld {
  protected:
    std::optional<Home> find(Race race, std::vector<Vec2> near = {}, Id moving = {}) const {
        return find_home(
            life.kingdom,
            {.seed = 1, .n_players = 9, .race = race, .near = std::move(near), .moving = moving});
    }

    SettledKingdom life{1, SIDE, 2};
};

TEST_F(Homes, lie_in_their_races_land_beside_allies) {
    const Zones& zones = life.kingdom.terrain().zones;
    for (const Race race : RACE_KEYS) {
        const auto home = find(race);
        ASSERT_TRUE(home);
        EXPECT_EQ(zones.zone_of(home->cell), RING_I);
        EXPECT_EQ(zones.sector_of(home->cell), race);
        EXPECT_GE(std::count_if(home->province.begin(), home->province.end(),
                                [](const MapObject& object) { return object.kind == ObjectKind::camp; }),
                  7);
        const Vec2 ally = home->cell;
        const auto beside = find(race, {ally});
        ASSERT_TRUE(beside);
        EXPECT_LE(beside->cell.distance(ally), 21);
    }
}

TEST_F(Homes, run_out_before_cities_touch) {
    constexpr int MANY = 200;
    const int settled = life.settle(MANY);
    EXPECT_GT(settled, 40);
    // Fewer than asked for means that room ran out, which the next call relies on to get 0.
    EXPECT_LT(settled, MANY);
    EXPECT_EQ(life.settle(5), 0) << "a full kingdom stays full";
    const auto& cities = life.kingdom.objects.of(ObjectKind::player);
    for (const MapObject* city : cities) {
        EXPECT_TRUE(home_zone_ok(life.kingdom.objects, city->at(), city->id));
        EXPECT_TRUE(life.kingdom.forest()->rect_field(city_zone::city_rect(city->at())));
    }
    const MapObject& city = *cities.front();
    // Without its own id to leave out, the city stands in the way of a place one cell beside it.
    EXPECT_FALSE(home_zone_ok(life.kingdom.objects, city.at() + Vec2{1, 0}));
    // Looks for a city whose race has no home left unless that city's own id is passed as moving.
    EXPECT_TRUE(std::ranges::any_of(cities, [this](const MapObject* moving) {
        return !find(moving->race) && find(moving->race, {}, moving->id);
    })) << "a city that moves leaves room for itself";
}

TEST(Home, is_found_on_the_old_map) {
    SettledKingdom life(5, 240, 1);
    EXPECT_EQ(life.settle(30), 30);
    for (const MapObject* city : life.kingdom.objects.of(ObjectKind::player)) {
        EXPECT_GE(city->at().distance({120, 120}), 34);
        EXPECT_TRUE(home_zone_ok(life.kingdom.objects, city->at(), city->id));
    }
}

}  // namespace
