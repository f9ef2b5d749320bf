/*
 * Sends an army from each city of a settled kingdom to the targets near it and back home, and
 * counts the obstacles that these ways cut through. A way out is built in steps that rely on each
 * other: march route, exit from the city's edge, then the stop beside the target, where the way
 * home begins.
 */
#include "kingdom/obstacles.h"
#include "kingdom/settled_kingdom.h"
#include "nav/router.h"
#include "tests/kingdom/tables.h"

namespace {

/// How deep a way leads into an object, in cells.
double depth(const MapObject& object, std::span<const Vec2> way) {
    // A way of fewer than two points keeps this infinity and so has a depth of minus infinity,
    // which touches nothing.
    double least = std::numeric_limits<double>::infinity();
    for (std::size_t i = 1; i < way.size(); ++i)
        least = std::min(least, geometry::segment_distance(object.at(), way[i - 1], way[i]));
    // With a radius of 2, a way that passes 1.2 from the middle is 0.8 deep, and one that stays
    // outside is negative.
    return obstacles::r_of(object.kind) - least;
}

// Camps and springs stand right beside cities. Armies pass them by, also on their first steps.
TEST(Orders, lead_through_nothing_but_their_target) {
    constexpr double TOUCHED = 0.5;  // who stands at its foot may set out along it
    SettledKingdom life(1, 1200, 2);
    life.settle(600);
    life.kingdom.test_open = true;
    NavGrid grid(life.kingdom);
    grid.follow(life.now);
    int orders = 0, through = 0;
    for (const MapObject* const city : life.kingdom.objects.of(ObjectKind::player)) {
        const Traveller who{.home = city->at(), .race = city->race, .uid = city->uid};
        Router router(grid, who, life.now);
        const auto near = life.kingdom.objects.near(city->at(), 20);
        for (const MapObject* const target : near) {
            if (target == city || target->kind == ObjectKind::player || target->kind == ObjectKind::gate)
                continue;
            const std::array free{target->id};
            Route route = router.exit_edge(router.march_route(city->at(), target->at(), free), free);
            if (!route.is_clean()) continue;
            route = router.edge_path_to(std::move(route), *target);
            const std::vector<Vec2> back = router.home_path(route.points.back(), free);
            ++orders;
            for (const MapObject* const other : near) {
                const bool is_in_way =
                    other != target && other->kind != ObjectKind::player && other->is_obstacle(life.now);
                // Taking the deeper of both ways counts an obstacle once per order, even if the
                // army crosses it out and back.
                if (is_in_way && std::max(depth(*other, route.points), depth(*other, back)) > TOUCHED)
                    ++through;
            }
        }
    }
    // Without enough orders the next check would say little. With 5001 of them it allows 5
    // crossings at most.
    EXPECT_GT(orders, 5000);
    EXPECT_LT(1000 * through, orders) << "only targets that others close in are reached past their feet";
}

}  // namespace
