/*
 * Checks what is placed on a kingdom's map before anybody plays: guards, holy sites, the filling
 * of the inner rings, and the province around a new city. The places follow from the seed and the
 * terrain, so the tests can name exact cells, and a change in the order of random draws shows up
 * here. Later steps are given what earlier ones placed: first base_objs, then holy::make, then
 * province.
 */
#include "kingdom/base_objects.h"

#include <gtest/gtest.h>

#include "content/tables.h"
#include "kingdom/founding.h"
#include "kingdom/holy.h"
#include "kingdom/province.h"
#include "tests/kingdom/tables.h"

namespace {

// The cells keep the order of the objects, so front() is the first one that was placed.
std::vector<Vec2> cells_of(const std::vector<MapObject>& objects, std::string_view sub) {
    std::vector<Vec2> cells;
    for (const MapObject& object : objects)
        if (object.sub.text() == sub) cells.push_back(object.at());
    return cells;
}

TEST(BaseObjects, guard_the_way_to_the_throne) {
    const Kingdom kingdom(42, 1200, 2);
    const auto objects = base_objs(kingdom.terrain(), 42, false);
    EXPECT_EQ(cells_of(objects, "troll").front(), (Vec2{891, 714}));
    EXPECT_EQ(cells_of(objects, "dragon"), std::vector{(Vec2{599, 513})});
    EXPECT_EQ(cells_of(objects, "troll").size(), 8u) << "one behind each pass";
    EXPECT_EQ(cells_of(objects, "golem").size(), 4u);
    ASSERT_EQ(objects.size(), 16u);
    for (std::size_t i = 0; i < objects.size(); ++i)
        EXPECT_EQ(objects[i].id, Id("k" + std::to_string(i + 1)));

    // The holy sites are chosen with the guards already on the map, so those have to be put there
    // first.
    MapObjects placed;
    for (const MapObject& object : objects) placed.put(object);
    const auto sites = holy::make(kingdom.terrain(), 42, placed, nullptr);
    ASSERT_EQ(sites.size(), 8u);
    EXPECT_EQ(sites[0].id, "holy_land_humans");
    EXPECT_EQ(sites[0].at(), (Vec2{566, 862}));
}

TEST(BaseObjects, fill_the_inner_rings_of_small_maps_for_good) {
    const Kingdom kingdom(1, 600, 2);
    // With true the inner rings are filled as well, and the numbers must match the tables exactly:
    // a camp that found no place would be missed here.
    const auto objects = base_objs(kingdom.terrain(), 1, true);
    const FillRules& fill = data().world.rings.fill;
    std::map<std::pair<Zone, ObjectKind>, int> counts;
    for (const MapObject& object : objects)
        ++counts[{kingdom.terrain().zones.zone_of(object.at()), object.kind}];
    EXPECT_EQ((counts[{RING_II, ObjectKind::camp}]), fill.ring2.camps);
    EXPECT_EQ((counts[{RING_III, ObjectKind::node}]), fill.ring3.nodes);
    EXPECT_EQ((counts[{RING_II, ObjectKind::ruins}]), fill.ring2.ruins);
    const auto mean_distance = [&](std::string_view sub) {
        double sum = 0;
        const auto cells = cells_of(objects, sub);
        for (const Vec2 cell : cells) sum += cell.distance(kingdom.center());
        // If there were no such camps, this would be 0 / 0, and the comparison with NaN fails as
        // it should.
        return sum / static_cast<double>(cells.size());
    };
    EXPECT_LT(mean_distance("undead_5"), mean_distance("undead_4")) << "the strongest stand inside";
}

TEST(BaseObjects, keep_apart_on_the_old_map) {
    const Kingdom kingdom(3, 240, 1);
    const auto objects = base_objs(kingdom.terrain(), 3, false);
    EXPECT_EQ(objects.size(), 18u);
    for (const MapObject& one : objects)
        for (const MapObject& other : objects)
            EXPECT_TRUE(one.id == other.id || one.at().distance(other.at()) >= 6);
}

/// Otherwise kingdoms that are older than the rule would get another forest, which swallows cities.
TEST(BaseObjects, stand_in_another_ring_on_the_same_land) {
    // The result of find is used unchecked, so the forge has to be among the AI cities.
    const auto forge_of = [](const Kingdom& kingdom) {
        const auto& cities = kingdom.objects.of(ObjectKind::ai);
        return (*std::ranges::find(cities, Id("forge"), &MapObject::sub))->at();
    };
    std::vector<std::string> forests;
    for (const Zone zone : {RING_II, RING_I}) {
        auto tables = Tables::read("data");
        // Only the ring of the forge differs between the two rounds. Seed and land stay the same,
        // and so must the signature of the forest.
        tables->world.rings.fill.ai_zone = {{"forge", zone}};
        use_data(std::make_unique<Data>(std::move(tables)));
        Kingdom kingdom(5, 600, 2);
        lay_out(kingdom);
        EXPECT_EQ(kingdom.terrain().zones.zone_of(forge_of(kingdom)), zone);
        EXPECT_TRUE(kingdom.forest()->in_reach(forge_of(kingdom)));
        forests.push_back(kingdom.forest()->sig());
    }
    EXPECT_EQ(forests[0], forests[1]);
    // The tables are shared by the whole program, so the usual ones are put back for the tests
    // that follow.
    use_data(Data::load("data"));
}

TEST(Province, surrounds_a_city) {
    Kingdom kingdom(42, 1200, 2);
    for (MapObject& object : base_objs(kingdom.terrain(), 42, false)) kingdom.objects.put(std::move(object));
    for (MapObject& site : holy::make(kingdom.terrain(), 42, kingdom.objects, nullptr))
        kingdom.objects.put(std::move(site));
    // The province is laid around what already stands, so guards and sites go onto the map first.
    const auto objects = province(kingdom, {565, 157});
    ASSERT_EQ(objects.size(), 17u);
    EXPECT_EQ(objects.front().sub, "goblin_0");
    EXPECT_EQ(objects.front().at(), (Vec2{561, 164}));
    EXPECT_EQ(objects.back().kind, ObjectKind::roam);
    EXPECT_EQ(objects.back().at(), (Vec2{569, 148}));
    EXPECT_NEAR(objects.back().radius, 2.5496, 0.00005);
}

TEST(Province, keeps_beginners_on_their_side_of_the_river) {
    const Kingdom kingdom(3, 240, 1);
    for (const Vec2 home : {Vec2{60, 60}, {190, 170}, {34, 130}}) {
        const auto objects = province(kingdom, home);
        EXPECT_GT(objects.size(), 25u);
        for (const MapObject& object : objects)
            if (object.sub == "goblin_0") {
                const auto way = kingdom.terrain().water().route(home, object.at());
                // The way round the water may be at most 1.35 times the straight line: a camp 20
                // cells away has to be reached within 27. A camp across the river without a
                // crossing nearby would exceed that.
                EXPECT_LE(geometry::length(way), 1.35 * home.distance(object.at()));
            }
    }
}

}  // namespace
