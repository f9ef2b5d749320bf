#include <bit>

#include "base/hash.h"
#include "kingdom/settled_kingdom.h"
#include "nav/router.h"
#include "nav/territory.h"
#include "tests/kingdom/tables.h"

namespace {

class Digest {
  public:
    void add(double v) { sum_ = hash::join(sum_, std::bit_cast<std::uint64_t>(v)); }
    void add(Vec2 v) { add(v.x), add(v.y); }
    void add(const std::vector<Vec2>& way) {
        for (const Vec2 point : way) add(point);
    }
    void add(const std::string& text) { sum_ = hash::add(sum_, text); }
    std::uint64_t sum() const { return sum_; }

  private:
    std::uint64_t sum_ = 1;
};

// The client draws the way under the finger, and the server finds its own. A digest that differs between
// compilers, build types or processors sends armies where nobody has seen them go.
TEST(SameNumbers, give_the_same_ways_on_every_machine) {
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
    EXPECT_EQ(digest.sum(), 0xa95c8b9020d8fc7e) << "is 0x" << std::hex << digest.sum();
}

// The same for a whole kingdom in which people have lived for a while.
TEST(SameNumbers, give_the_same_life_on_every_machine) {
    constexpr std::int64_t HOUR = 3600;
    SettledKingdom life(4217, 1200, 2);
    life.settle(150);
    life.live(3 * HOUR);
    life.kingdom.test_open = true;
    Digest digest;
    digest.add(life.kingdom.forest()->sig());
    digest.add(json::text(life.kingdom.objects));

    NavGrid grid(life.kingdom);
    grid.follow(life.now);
    const auto& cities = life.kingdom.objects.of(ObjectKind::player);
    for (std::size_t i = 0; i < cities.size(); ++i) {
        const MapObject& city = *cities[i];
        const Traveller who{.home = city.at(), .race = city.race, .uid = city.uid};
        const Vec2 far = cities[(i + 7) % cities.size()]->at() + Vec2{8, -7};
        const std::vector<Vec2> way = Router(grid, who, life.now).march_route(city.at(), far).points;
        digest.add(way);
        // Where its army stands after a third and after most of its time.
        const Territory territory{{{city.at(), 12}, {far, 5}}};
        digest.add(path_cost(way, territory));
        for (const double share : {1.0 / 3, 0.9}) digest.add(along_cost(way, share, territory).at);
    }
    EXPECT_EQ(digest.sum(), 0x8ed127596fcf3947) << "is 0x" << std::hex << digest.sum();
}

}  // namespace
