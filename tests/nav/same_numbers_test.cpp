#include <bit>

#include "base/hash.h"
#include "kingdom/settled_kingdom.h"
#include "nav/router.h"
#include "tests/kingdom/tables.h"

namespace {

class Digest {
  public:
    void add(const std::vector<Vec2>& way) {
        for (const Vec2 point : way)
            for (const double v : {point.x, point.y})
                sum_ = hash::join(sum_, std::bit_cast<std::uint64_t>(v));
    }
    std::uint64_t sum() const { return sum_; }

  private:
    std::uint64_t sum_ = 1;
};

// The client draws the way under the finger, and the server finds its own. A digest that differs between
// compilers, build types or processors sends armies where nobody has seen them go.
TEST(SameNumbers, GiveTheSameWaysOnEveryMachine) {
    SettledKingdom life(3, 360, 2);
    life.settle(60);
    NavGrid grid(life.kingdom);
    grid.follow(life.now);
    life.kingdom.test_open = true;
    Digest digest;
    const auto& cities = life.kingdom.objects.of(ObjectKind::player);
    for (std::size_t i = 0; i < cities.size(); ++i) {
        const MapObject& city = *cities[i];
        const Traveller who{.home = city.at(), .race = city.race, .uid = city.uid};
        Router router(grid, who, life.now);
        digest.add(router.home_path(cities[(i + 1) % cities.size()]->at() + Vec2{6, 6}));
        for (const MapObject* const target : life.kingdom.objects.near(city.at(), 20)) {
            const std::array free{target->id};
            const Route route = router.exit_edge(router.march_route(city.at(), target->at(), free), free);
            digest.add(router.edge_path_to(route, *target).points);
        }
    }
    EXPECT_EQ(digest.sum(), 0xbce6fdcab10a4aa2) << "is 0x" << std::hex << digest.sum();
}

}  // namespace
