/*
 * Lets large kingdoms live for hours or a month, then checks that objects stand where they may,
 * that cities can be left, and that memory and waiting objects stay within bounds. Two helpers do
 * the looking: one applies the placing rules to the objects, the other closes the cells that
 * obstacles cover and measures the open land beside each city. The last test compares a kingdom
 * that is restarted again and again with one that is not.
 */
#include <gtest/gtest.h>
#include <malloc.h>

#include "kingdom/city_zone.h"
#include "kingdom/obstacles.h"
#include "kingdom/pieces.h"
#include "kingdom/settled_kingdom.h"
#include "tests/kingdom/tables.h"

namespace {

/// Nothing stands where it would be in the way, or out of reach.
void expect_order(const Kingdom& kingdom) {
    const Terrain& terrain = kingdom.terrain();
    const FieldMask& forest = *kingdom.forest();
    for (const MapObject& object : kingdom.objects) {
        // A gate stands on a bridge of its own line, so the rule to keep clear of bridges cannot
        // hold for it.
        if (object.kind == ObjectKind::gate) continue;
        const std::string name(object.id.text());
        EXPECT_TRUE(forest.is_field(object.at()) && forest.in_reach(object.at())) << name;
        EXPECT_TRUE(object.kind == ObjectKind::roam ||
                    terrain.water().bridge_ok(object.at(), obstacles::nav_r(object.kind)))
            << name;
        if (!city_zone::is_kept_out(object.kind)) continue;
        std::vector<Vec2> cities;
        kingdom.objects.visit(object.at(), object.at(), 30, [&](const MapObject& other) {
            if (other.kind == ObjectKind::player) cities.push_back(other.at());
        });
        EXPECT_TRUE(city_zone::zone_ok(object.kind, object.at(), cities, object.radius)) << name;
    }
}

/// How many cities no army can leave, since all around is forest, rock, water or what stands there.
int shut_in(const Kingdom& kingdom) {
    const int w = kingdom.size() + 1;
    std::vector<std::uint8_t> open = kingdom.forest()->reach;
    const auto around = [w](Vec2 p, double radius, auto use) {
        const Rect box = Rect::around(p, p).grown(radius);
        // The box is cut to the grid before cells are numbered, since a circle near the edge would
        // otherwise reach outside the array.
        for (int y = std::max(0, math::to_int(box.top)); y <= std::min(w - 1.0, box.bottom); ++y)
            for (int x = std::max(0, math::to_int(box.left)); x <= std::min(w - 1.0, box.right); ++x)
                if (p.distance({1.0 * x, 1.0 * y}) <= radius) use(y * w + x);
    };
    for (const MapObject& object : kingdom.objects)
        if (obstacles::is_kind(object.kind))
            around(object.at(), obstacles::r_of(object.kind),
                   [&](int cell) { open[static_cast<std::size_t>(cell)] = 0; });
    const Pieces land(w, [&](int cell) { return open[static_cast<std::size_t>(cell)] != 0; });
    int shut = 0;
    for (const MapObject* city : kingdom.objects.of(ObjectKind::player)) {
        int widest = 0;
        // Looks 2 cells past the city's own radius to meet the land around it. Closed cells have
        // number 0, for which no piece is asked.
        around(city->at(), obstacles::r_of(ObjectKind::player) + 2,
               [&](int cell) { widest = std::max(widest, land[cell] ? land.piece(land[cell]).size : 0); });
        // A side of 1200 gives 1201 * 1201 / 10 = 144240 cells; a city that touches no piece of at
        // least that size counts as shut in.
        shut += widest < w * w / 10;
    }
    return shut;
}

TEST(KingdomLife, has_room_for_sixteen_hundred_cities) {
    for (const auto& races : {std::array{1, 1, 1, 1}, {3, 1, 1, 1}}) {
        SettledKingdom life(42, 1200, 2);
        EXPECT_EQ(life.settle(1600, races), 1600);
        life.live(6 * 3600);
        EXPECT_EQ(shut_in(life.kingdom), 0);
        // With 15 for each city the bound is 24000 / 100 = 240.
        EXPECT_LE(life.waiting, 1600 * 15 / 100) << "a hundredth of all provinces";
        expect_order(life.kingdom);
    }
}

TEST(KingdomLife, goes_on_for_a_month) {
    constexpr std::int64_t DAY = SettledKingdom::DAY;
    SettledKingdom life(7, 1200, 2);
    life.settle(30);
    const auto settled = std::count_if(life.kingdom.objects.begin(), life.kingdom.objects.end(),
                                       [](const MapObject& object) { return !object.home.empty(); });
    // Two days pass before memory is measured, so what grows early on is part of the base and only
    // later growth counts against the 5 percent.
    life.live(2 * DAY);
    const std::size_t memory = mallinfo2().uordblks;
    life.live(28 * DAY);
    EXPECT_LT(static_cast<double>(mallinfo2().uordblks), 1.05 * static_cast<double>(memory));
    EXPECT_EQ(shut_in(life.kingdom), 0);
    expect_order(life.kingdom);
    EXPECT_LE(life.waiting, settled / 100);
}

TEST(KingdomLife, does_not_notice_restarts) {
    SettledKingdom steady(3, 1200, 2), restarted(3, 1200, 2);
    steady.settle(100), restarted.settle(100);
    for (int i = 0; i < 12; ++i) {
        steady.live(1777), restarted.live(1777);
        restarted.restart();
    }
    EXPECT_EQ(json::text(steady.kingdom.objects), json::text(restarted.kingdom.objects));
    EXPECT_EQ(json::text(steady.record), json::text(restarted.record));
}

}  // namespace
