/*
 * Builds ring terrain from tables and checks that zones, sectors, rivers and gates fit together
 * and scale with the map. Square rings make the zones easy to reckon by hand, while the game's own
 * tables serve where growth and gates are tested. The river that runs in a ring comes first in
 * rivers() and the radial ones follow, which the tests rely on when they index or skip.
 */
#include "kingdom/ring_map.h"

#include <gtest/gtest.h>

#include "content/world.h"
#include "kingdom/kingdom.h"
#include "tests/kingdom/tables.h"

namespace {

// With 4 corners at distance r on the axes, a point lies inside a ring when its offsets from the
// centre in x and y add up to less than r.
RingTable square_rings() {
    RingTable rings;
    rings.throne = {.r = 20, .n = 4};
    rings.venets = {.r = 60, .n = 4};
    rings.ridge = {.r = 90, .n = 4};
    return rings;
}

bool is_beyond(Vec2 p, double size) { return p.x < -3 || p.y < -3 || p.x > size + 3 || p.y > size + 3; }

TEST(RingMap, rings_cut_the_map_into_zones) {
    const Zones zones = ring_map::terrain(square_rings(), 1, 240).zones;
    EXPECT_EQ(zones.zone_of({120, 120}), THRONE);
    EXPECT_EQ(zones.zone_of({125, 125}), THRONE);
    // The offsets are 20 and 20, and their sum of 40 lies between 20 and 60. At 155 the sum is 70,
    // at 170 it is 100 and so past the ridge at 90.
    EXPECT_EQ(zones.zone_of({140, 140}), RING_III);
    EXPECT_EQ(zones.zone_of({155, 155}), RING_II);
    EXPECT_EQ(zones.zone_of({170, 170}), RING_I);
    EXPECT_EQ(zones.zone_of({180, 120}), RING_II) << "a point on a ring lies outside";
    EXPECT_EQ(zones.zone_of({120, 30}), RING_I);
}

TEST(RingMap, sectors_are_bordered_by_their_rivers_and_rays) {
    RingTable rings = square_rings();
    rings.radial = {.angles = {360}, .noise = 8};
    // The first sector runs from 300 up to 360, which is 0 again. Angles grow towards larger y, so
    // the elves lie on that side of the river.
    rings.sectors = {{.a0 = 300, .a1 = 0, .race = Race::orcs}, {.a0 = 0, .a1 = 200, .race = Race::elves}};
    const Terrain terrain = ring_map::terrain(rings, 5, 240);
    const WaterLine& river = terrain.rivers()[1];
    double widest = 0;
    for (const Vec2 p : river.points) {
        if (p.x < 215) continue;
        EXPECT_EQ(terrain.zones.sector_of(p + Vec2{0, 0.1}), Race::elves);
        EXPECT_EQ(terrain.zones.sector_of(p - Vec2{0, 0.1}), Race::orcs);
        widest = std::max(widest, std::abs(p.y - 120));
    }
    EXPECT_GT(widest, 2) << "the river should meander for this to say anything";
    // Offsets of -90 and -40 give about 204 degrees; the -90 and 10 of the next point give about
    // 174.
    EXPECT_EQ(terrain.zones.sector_of({30, 80}), Race::none) << "beyond 200 degrees";
    EXPECT_EQ(terrain.zones.sector_of({30, 130}), Race::elves);
    EXPECT_EQ(terrain.zones.sector_of({121, 121}), Race::none) << "the throne belongs to nobody";
}

TEST(RingMap, grows_with_the_map_but_keeps_its_gates) {
    const RingTable& rings = data().world.rings;
    const Terrain small = ring_map::terrain(rings, 7, 240), large = ring_map::terrain(rings, 7, 1200);
    EXPECT_EQ(large.rivers()[0].points.size(), 5u * static_cast<unsigned>(rings.venets.n) + 1);
    ASSERT_EQ(small.gates.size(), large.gates.size());
    for (std::size_t i = 0; i < small.gates.size(); ++i) {
        const GateSpec &gate = small.gates[i], &grown = large.gates[i];
        EXPECT_EQ(gate.id, grown.id);
        // Five times the side puts a gate five times as far out, within 2 cells, while its width
        // from a to b stays as it was.
        EXPECT_NEAR(gate.p.distance({120, 120}) * 5, grown.p.distance({600, 600}), 2);
        EXPECT_NEAR(gate.a.distance(gate.b), grown.a.distance(grown.b), 1e-9);
        EXPECT_EQ(small.zones.zone_of(gate.a), gate.zone_in);
        EXPECT_EQ(small.zones.zone_of(gate.b), gate.zone_out);
    }
    for (const Terrain* terrain : {&small, &large})
        for (const WaterLine& river : terrain->rivers().subspan(1)) {
            const auto beyond = [&](Vec2 p) { return is_beyond(p, terrain->size()); };
            // A river ends at its first point beyond the map, so it crosses the edge and has no
            // further points outside.
            EXPECT_EQ(std::count_if(river.points.begin(), river.points.end(), beyond), 1);
            EXPECT_TRUE(beyond(river.points.back()));
        }
}

TEST(RingMap, every_gate_is_a_bridge_of_its_line) {
    const Kingdom kingdom(3, 240, 2);
    for (const GateSpec& gate : kingdom.terrain().gates) {
        // A count shows a gate that is missing as well as one found twice.
        int found = 0;
        for (const WaterLine& line : kingdom.terrain().lines())
            for (const Bridge& bridge : line.bridges)
                if (bridge.id == gate.id) {
                    ++found;
                    EXPECT_EQ(bridge.kind, gate.sub);
                    EXPECT_EQ(bridge.p, gate.p);
                    EXPECT_EQ(line.wall, gate.sub == GateKind::throne);
                }
        EXPECT_EQ(found, 1) << gate.id.text();
    }
    EXPECT_EQ(kingdom.terrain().ridges()[0].gaps.size(), 4u) << "each radial river cuts the ridge once";
}

}  // namespace
