/*
 * Folds generated kingdoms into 64-bit digests and compares them with constants, so that a change
 * in any number taken in fails a test. Digest's overloads break terrain and objects down into
 * plain values that end in one running sum, so the order of adding is part of the result. The
 * first test covers terrain and offline worlds over several seeds, the second the base objects,
 * holy sites and forest of a larger map.
 */
#include <gtest/gtest.h>

#include "base/hash.h"
#include "kingdom/base_objects.h"
#include "kingdom/holy.h"
#include "kingdom/offline_world.h"
#include "tests/kingdom/tables.h"

namespace {

class Digest {
  public:
    // Takes the exact bits, so a difference in the last place counts and 0.0 differs from -0.0.
    // Whole numbers arrive here too, converted to double.
    void add(double v) { sum_ = hash::join(sum_, std::bit_cast<std::uint64_t>(v)); }
    void add(Vec2 v) { add(v.x), add(v.y); }
    void add(const std::vector<std::uint8_t>& cells) {
        for (const std::uint8_t cell : cells) sum_ = hash::join(sum_, cell);
    }
    void add(const Terrain& terrain) {
        for (const WaterLine& line : terrain.lines()) {
            for (const Vec2 point : line.points) add(point);
            for (const Vec2 gap : line.gaps) add(gap);
            for (const Bridge& bridge : line.bridges) add(bridge.p), add(bridge.a), add(bridge.b);
        }
        for (const GateSpec& gate : terrain.gates) add(gate.a), add(gate.b);
        // One row and column more than the terrain's size: 240 gives a mask of 241 by 241.
        const WaterMask mask = water::water_mask(terrain.lines(), terrain.size() + 1, terrain.size() + 1);
        add(mask.solid), add(mask.keep);
        // Zones are read only on ring maps, at every third cell: a size of 240 gives 80 by 80
        // samples.
        for (int y = 0; terrain.is_ring() && y < terrain.size(); y += 3)
            for (int x = 0; x < terrain.size(); x += 3) {
                add(terrain.zones.zone_of({1.0 * x, 1.0 * y}));
                add(static_cast<int>(terrain.zones.sector_of({1.0 * x, 1.0 * y})));
            }
    }
    void add(const MapObject& object) {
        sum_ = hash::add(sum_, object.id.text());
        sum_ = hash::add(sum_, object.sub.text());
        add(object.at()), add(object.radius), add(object.phase), add(object.period);
    }
    std::uint64_t sum() const { return sum_; }

  private:
    std::uint64_t sum_ = 1;
};

struct Case {
    const char* what;
    int size, map_v;
    std::uint64_t digest;
};

// Server and clients each compute the map for themselves. A digest that differs between compilers, build
// types or processors sends marches through water; one that changes everywhere moves the ground under cities
// that stand.
TEST(SameNumbers, give_the_same_kingdom_on_every_machine) {
    for (const Case& c : {Case{"a map of rings", 240, 2, 0x1b57f90168ae9c81},
                          Case{"a large map of rings", 1200, 2, 0x11b5889583f20fce},
                          Case{"a battlefield", 240, 1, 0x8d1ce4244653f3e3},
                          Case{"an offline world", 120, 1, 0x5fab1de014500a9f}}) {
        // One digest runs through all four seeds, so a mismatch names the case but not the seed.
        Digest digest;
        for (const int seed : {0, 1, 4217, 999999}) {
            Kingdom kingdom(seed, c.size, c.map_v);
            digest.add(kingdom.terrain());
            // Only a kingdom of the base size gets objects and decor here; for other sizes the
            // digest covers terrain alone.
            if (c.size != Kingdom::BASE) continue;
            offline_world::generate(kingdom, Race::dwarves);
            for (const MapObject& object : kingdom.objects) digest.add(object);
            for (const Decor& decor : offline_world::decor(kingdom))
                digest.add(decor.at), digest.add(decor.scale);
        }
        EXPECT_EQ(digest.sum(), c.digest) << c.what << " is 0x" << std::hex << digest.sum();
    }
}

TEST(SameNumbers, give_the_same_forest_on_every_machine) {
    struct {
        int seed;
        std::uint64_t objects;
        const char* forest;
    } constexpr CASES[] = {{1, 0x4fed43c9453e7d73, "c54a8aee6af1:3b38c5d9a69a"},
                           {4217, 0x573afc6a6f2c2c99, "9fb5b028f3ae:2515718bf474"}};
    for (const auto& [seed, objects, forest] : CASES) {
        const Kingdom kingdom(seed, 600, 2);
        Digest digest;
        MapObjects placed;
        // Each object is also put into placed, because the holy sites are made with regard to it.
        for (const MapObject& object : base_objs(kingdom.terrain(), seed, true)) {
            digest.add(object);
            placed.put(object);
        }
        for (const MapObject& site : holy::make(kingdom.terrain(), seed, placed, nullptr)) digest.add(site);
        EXPECT_EQ(digest.sum(), objects) << "0x" << std::hex << digest.sum();
        // The forest is compared by its own signature, which tells a changed forest from changed
        // objects.
        EXPECT_EQ(kingdom.forest()->sig(), forest);
    }
}

}  // namespace
