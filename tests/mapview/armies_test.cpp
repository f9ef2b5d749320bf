/*
 * Checks where armies stand on the map. free_stand looks for a place near the wished one that is
 * clear of objects, water and other armies; MapArmies keeps the shown places of armies that have
 * fought and moves them a little with each pass. The tests place objects and marches in a meadow,
 * let time pass and compare the shown places, all in cells.
 */
#include "mapview/armies.h"

#include <gtest/gtest.h>

#include "mapview/field_place.h"
#include "tests/game/meadow.h"

namespace {

// The land and the armies are made from the state and the host, so they are declared after it.
// Tests change the state and host.armies directly, and the next pass or question sees it.
struct Field : Meadow {
    struct Host : MapHost {
        std::vector<OtherMarch> armies;
        std::span<const OtherMarch> others() const override { return armies; }
    } host;
    MapLand land{state};
    MapArmies armies{state, host};
    const Vec2 open = beside_home(25, 0);

    Vec2 stand(Vec2 wished, Vec2 from, std::vector<Vec2> others = {}, bool fights = false) const {
        return free_stand(land, {.wished = wished, .from = from, .others = others, .fights = fights});
    }
    void pass(double seconds) {
        // pass(0.1) makes exactly one step, which the checks of a single step rely on.
        for (double t = 0; t < seconds; t += 0.1) armies.pass(0.1, land);
    }
};

TEST(free_stand, is_the_nearest_place_with_nothing_and_nobody_on_it) {
    Field field;
    const Vec2 open = field.open;
    EXPECT_EQ(field.stand(open, open + Vec2{3, 0}), open);

    const Vec2 beside = field.stand(open, open + Vec2{3, 0}, {open + Vec2{1, 0}});
    // Armies keep 4.4 cells apart. The other one stands 1 cell to the right, so going 3.4 cells to
    // the left would do, within the 4 allowed below.
    EXPECT_GE(beside.distance(open + Vec2{1, 0}), 4.4);
    EXPECT_LE(beside.distance(open), 4);

    const Id band = field.put(ObjectKind::roam, open);
    const Vec2 off_band = field.stand(open, open);
    EXPECT_GT(off_band.distance(open), 2);
    EXPECT_LE(off_band.distance(open), 4);
    // A beaten band takes no room any more, though its object is still in the kingdom.
    field.state.kingdom->objects.change(band, [](MapObject& object) { object.alive = false; });
    EXPECT_EQ(field.stand(open, open), open);

    field.put(ObjectKind::camp, open);
    EXPECT_GT(field.stand(open, open).distance(open), 3);
    EXPECT_EQ(field.stand(open, open, {}, true), open);  // they fight for the camp's place
}

TEST(free_stand, is_dry_even_in_a_crowd_and_the_place_itself_when_nothing_is) {
    Field field;
    field.put(ObjectKind::player, field.open);
    // With 3 cells between neighbours there is no gap in which anyone could be 4.4 away from all
    // of them, yet the answer must still keep clear of the object in the middle.
    std::vector<Vec2> crowd;
    for (double x = -15; x <= 15; x += 3)
        for (double y = -15; y <= 15; y += 3) crowd.push_back(field.open + Vec2{x, y});
    EXPECT_GT(field.stand(field.open, field.open, crowd).distance(field.open), 5);

    // Now objects cover the surroundings as well, and the search falls back to the wished place.
    for (double x = -20; x <= 20; x += 10)
        for (double y = -20; y <= 20; y += 10) field.put(ObjectKind::player, field.open + Vec2{x, y});
    EXPECT_EQ(field.stand(field.open, field.open), field.open);
}

TEST(free_stand, is_reached_without_wading_through_a_river) {
    Field field;
    const Water& water = field.land.kingdom.terrain().water();
    int rivers = 0;
    for (double y = 100; y < 500; y += 20)
        for (double x = 100; x < 500; x += 1) {
            const Vec2 bank{x, y}, wet = bank + Vec2{4, 0};
            // Keeps only pairs with dry ground on the left and a river 4 cells to the right, so
            // that the army comes from a known bank.
            if (water.river_dist(bank) < 3 || water.river_dist(wet) > 0.5) continue;
            const Vec2 at = field.stand(wet, bank);
            if (at == wet) continue;  // no room on this side
            ++rivers;
            EXPECT_GE(water.river_dist(at), 2.2);
            // Being dry is not enough: a place on the far bank would send the army through the
            // water.
            EXPECT_FALSE(water.crosses(bank, at)) << x << ' ' << y;
        }
    // Counts the places checked, so the test can't pass without having met a river.
    EXPECT_GT(rivers, 5);
}

TEST(armies, stay_apart_where_they_have_fought_and_walk_on_from_there) {
    Field field;
    const Vec2 place = field.open;
    const Id own = field.send({}, MarchKind::move, 300, OrderPoint(place));
    March& march = field.march(own);
    march.phase = MarchPhase::idle;
    march.to = place;
    // The fight has broken his way off.
    const OtherMarch enemy{.uid = "u2",
                           .id = "m1",
                           .kind = MarchKind::move,
                           .phase = MarchPhase::idle,
                           .to = place,
                           .path = {place - Vec2{0, 9}, place + Vec2{0, 30}}};
    field.host.armies = {enemy};
    const auto away = [&] {
        return field.armies.place(march).distance(field.armies.place(field.host.armies.front()));
    };
    EXPECT_EQ(away(), 0);  // who has not fought stands where he is

    const Vec2 left = place - Vec2{2, 0}, right = place + Vec2{2, 0};
    // An empty uid means the player's own march. The two are set 4 cells apart, less than the 4.4
    // they need, so they must draw away from each other.
    field.armies.fight({}, own, left, {});
    field.armies.fight(enemy.uid, enemy.id, right, {});
    field.pass(0.1);
    EXPECT_EQ(field.armies.place(march), left);
    Vec2 last = left;
    for (int i = 0; i < 100; ++i) {
        field.pass(0.1);
        const Vec2 now = field.armies.place(march);
        // A step of 0.1 s may cover 0.126 cells at most, so ten seconds are ample for the gap, and
        // no leap goes unseen.
        EXPECT_LE(now.distance(last), 0.126);
        last = now;
    }
    EXPECT_GE(away(), 4.4);
    EXPECT_LE(last.distance(place), 8);
    EXPECT_EQ(field.armies.walks_over({}, own), Vec2{});

    march.to += Vec2{3, 0};  // the kingdom knows better: it doesn't leap there
    field.pass(0.1);
    EXPECT_LE(field.armies.place(march).distance(last), 0.126);

    // A small correction is walked, but one of 30 cells is taken at once, and the army is at its
    // new place after a single step.
    march.to += Vec2{30, 0};  // so much has happened while nobody looked
    field.pass(0.1);
    EXPECT_LE(field.armies.place(march).distance(march.to), 0.126);

    // Once the march is at work, the place kept since the fight is dropped and the rules alone say
    // where it is.
    march.phase = MarchPhase::work;  // at a place of its own
    field.pass(10);
    EXPECT_EQ(field.armies.place(march), rules::march_pos(field.state, march));
}

}  // namespace
