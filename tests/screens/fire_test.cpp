/*
 * Checks how a city's fire dies down and which roofs it burns on, the latter with buildings of
 * chosen levels on a stage.
 */
#include "screens/city/fire.h"

#include <gtest/gtest.h>

#include "screens/dev/stage.h"
#include "tests/screens/player.h"

namespace {

TEST(city_fire, burns_down_in_its_last_seconds) {
    EXPECT_EQ(city::fire_strength(40), 1);
    EXPECT_EQ(city::fire_strength(6), 0.4);
    EXPECT_EQ(city::fire_strength(0), 0);
}

TEST(city_fire, two_buildings_burn_whatever_else_stands) {
    use_data(Data::load("data"));
    dev::Stage stage(session_app());
    const auto& buildings =
        stage.alone({"race=humans", "blv=farm:1,barracks:0,academy:0,mage_tower:2,market:9"})
            .city()
            .buildings();
    const auto area = [&](BuildingId key) {
        // The key must be among the standing buildings, for the search result is dereferenced
        // unchecked.
        return std::ranges::find(buildings, key, &city::Standing::key)->sprite->picture();
    };
    const auto roofs = city::burning_roofs(buildings);
    // Farm and mage tower burn, in this order, though the market has a higher level.
    ASSERT_EQ(roofs.size(), 2u);
    EXPECT_TRUE(area("farm").contains(roofs[0].base));
    EXPECT_TRUE(area("mage_tower").contains(roofs[1].base));
}

}  // namespace
