/*
 * Generates a world around one home city for several seeds and checks what it offers: first camps
 * within easy reach, room around the city, the full number of objects of each kind, and rivals of
 * the other races. The fixture generates for the elves and its tests only read the result; the
 * last test stands apart and adds roamers to a kingdom of its own.
 */
#include "kingdom/offline_world.h"

#include <gtest/gtest.h>

#include "content/game.h"
#include "kingdom/city_zone.h"
#include "tests/kingdom/tables.h"

namespace {

class OfflineWorld : public testing::TestWithParam<int> {
  protected:
    // Runs after the members are made, so generate gets a finished kingdom although it is declared
    // below.
    OfflineWorld() { offline_world::generate(kingdom, Race::elves); }

    Kingdom kingdom{GetParam(), Kingdom::BASE, 1};
    const Vec2 home = data().game.home;
};
INSTANTIATE_TEST_SUITE_P(Seeds, OfflineWorld, testing::Values(0, 1, 10, 4217, 999999));

TEST_P(OfflineWorld, offers_the_first_enemies_on_the_near_bank) {
    const Water& water = kingdom.terrain().water();
    int watches = 0;
    for (const MapObject* camp : kingdom.objects.of(ObjectKind::camp)) {
        if (camp->sub != "goblin_0"_id) continue;
        ++watches;
        // A camp 10 cells away may cost 13.5 + 3 = 16.5 on the way; one across the river with no
        // bridge close by needs a longer way round.
        EXPECT_LE(geometry::length(water.route(home, camp->at())), 1.35 * home.distance(camp->at()) + 3);
        EXPECT_LT(home.distance(camp->at()), 15);
    }
    EXPECT_EQ(watches, 3);
}

TEST_P(OfflineWorld, leaves_room_for_the_city_and_the_paths) {
    const Water& water = kingdom.terrain().water();
    for (const MapObject& object : kingdom.objects) {
        const bool may_stay = city_zone::zone_ok(object.kind, object.at(), std::array{home}, object.radius);
        EXPECT_TRUE(may_stay || !city_zone::is_kept_out(object.kind)) << object.id.text();
        EXPECT_GE(water.river_dist(object.at()), 3) << object.id.text();
        EXPECT_TRUE(object.radius == 0 || city_zone::roam_ok(object.at(), object.radius, water, {}, 0));
    }
    int shown = 0;
    for (const Decor& decor : offline_world::decor(kingdom)) {
        EXPECT_FALSE(city_zone::city_rect(home).grown(1).contains(decor.at));
        // Decor that has no room is not held to the distance below. The count of over 50 keeps the
        // test from passing because all of it was skipped.
        if (!has_room(kingdom, decor)) continue;
        ++shown;
        EXPECT_TRUE(kingdom.objects.near(decor.at, 2.9).empty());
    }
    EXPECT_GT(shown, 50);
}

TEST_P(OfflineWorld, finds_room_for_everything) {
    // The u in 19u makes the second type of the pairs unsigned, to match size().
    for (const auto& [kind, count] : {std::pair{ObjectKind::camp, 19u},
                                      {ObjectKind::mana, 6},
                                      {ObjectKind::node, 16},
                                      {ObjectKind::ruins, 6},
                                      {ObjectKind::ai, 3},
                                      {ObjectKind::boss, 3},
                                      {ObjectKind::roam, 6}})
        EXPECT_EQ(kingdom.objects.of(kind).size(), count) << name_of(kind);
}

TEST_P(OfflineWorld, has_rivals_of_the_other_races_on_dry_ground) {
    std::vector<Race> races;
    for (const MapObject* city : kingdom.objects.of(ObjectKind::ai)) {
        races.push_back(city->race);
        for (const Vec2 corner : city_zone::city_base(city->race, city_zone::city_rect(city->at())))
            EXPECT_GT(kingdom.terrain().water().river_dist(corner), Water::BANK) << city->id.text();
    }
    EXPECT_EQ(races, (std::vector{Race::humans, Race::dwarves, Race::orcs}));
}

TEST(OfflineWorldRoamers, are_numbered_after_all_others) {
    Kingdom kingdom(3, Kingdom::BASE, 1);
    MapObject camp;
    camp.id = "o57";
    camp.x = camp.y = 100;
    kingdom.objects.put(camp);
    offline_world::add_roamers(kingdom);
    // The camp holds the number 57, so the six roamers get o58 to o63.
    ASSERT_EQ(kingdom.objects.size(), 7u);
    EXPECT_TRUE(kingdom.objects.find("o58") && kingdom.objects.find("o63"));
}

}  // namespace
