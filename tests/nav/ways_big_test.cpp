/*
 * Compares the grid's ways on large settled maps with those of a plain search over the same
 * ground, and a grid with a long past with a new one. Start and goal are drawn at random from open
 * places, with a fixed seed, so a failure can be repeated. The plain search copies the closed
 * cells when it is made, so the map must stand still while the two are compared. The last test
 * needs no plain search and lets the map live on between its searches.
 */
#include "base/random.h"
#include "kingdom/settled_kingdom.h"
#include "tests/kingdom/tables.h"
#include "tests/nav/plain_way.h"

namespace {

struct Travels {
    SettledKingdom& life;
    // The grid is built from the kingdom of the member above, so life has to be declared first.
    NavGrid grid{life.kingdom};
    Random random{7};

    explicit Travels(SettledKingdom& life) : life(life) { grid.follow(life.now); }

    /// An open place, at most so far away on either axis.
    Vec2 draw(const Cells& closed, Vec2 from, double far) {
        // There is no limit to the attempts: at least one open place must lie within reach, or
        // this never ends.
        for (;;) {
            const double x =
                random.real(std::max(0.0, from.x - far), std::min(closed.side() - 1.0, from.x + far));
            const double y =
                random.real(std::max(0.0, from.y - far), std::min(closed.side() - 1.0, from.y + far));
            if (!closed.has(Cell::at({x, y}))) return {x, y};
        }
    }
};

bool is_deck(const Decks& decks, Vec2 a, Vec2 b) {
    // Ends are compared exactly, in both directions. The cells under a deck are closed, so the leg
    // along a bridge would fail the test for clear ground and has to be recognised in this way.
    return std::ranges::any_of(decks.all(), [=](const Deck& deck) {
        return deck.ends == std::array{a, b} || deck.ends == std::array{b, a};
    });
}

void check(const NavGrid& grid, const Cells& closed, const std::vector<Vec2>& way) {
    for (std::size_t i = 1; i < way.size(); ++i)
        EXPECT_TRUE(closed.clear(way[i - 1], way[i]) || is_deck(grid.ground().decks(), way[i - 1], way[i]))
            << "leg " << i << " touches something";
    // If the straight line from the point before to the point after is clear, the way was not
    // pulled taut here.
    for (std::size_t i = 2; i < way.size(); ++i)
        EXPECT_FALSE(closed.clear(way[i - 2], way[i])) << "point " << i - 1 << " is not needed";
}

/// Two sharp turns that follow each other look like a stumble.
int stumbles(const std::vector<Vec2>& way) {
    int count = 0;
    // Needs four points: the short leg between the two turns, and one leg on either side of it.
    for (std::size_t i = 1; i + 2 < way.size(); ++i)
        count += way[i].distance(way[i + 1]) < 2 &&
                 geometry::turn_degrees(way[i - 1], way[i], way[i + 1]) > 60 &&
                 geometry::turn_degrees(way[i], way[i + 1], way[i + 2]) > 60;
    return count;
}

TEST(Ways, are_nearly_the_shortest_on_a_large_map) {
    SettledKingdom life(1, 1200, 2);
    life.settle(1280);
    Travels travels(life);
    PlainWay plain(travels.grid.ground());
    const Vec2 centre = life.kingdom.center();
    double sum = 0, worst = 0;
    int turned = 0;
    constexpr int COUNT = 300;
    for (int i = 0; i < COUNT; ++i) {
        const Vec2 from = travels.draw(plain.closed, centre, 600),
                   to = travels.draw(plain.closed, centre, 600);
        const std::vector<Vec2> way = travels.grid.find(from, to).points, best = plain.find(from, to);
        if (best.empty()) continue;  // one of them is closed in
        ASSERT_FALSE(way.empty());
        EXPECT_EQ(way.front(), from);
        EXPECT_EQ(way.back(), to);
        check(travels.grid, plain.closed, way);
        turned += stumbles(way);
        const double longer = geometry::length(way) / geometry::length(best);
        sum += longer, worst = std::max(worst, longer);
    }
    EXPECT_LE(sum / COUNT, 1.02);
    // On average ways may be 2 percent longer, a single one 10: where 500 cells are possible, 550
    // still pass.
    EXPECT_LE(worst, 1.1);
    EXPECT_LE(turned, 1);
}

// There rivers break off, so that one gets around them, too.
TEST(Ways, are_nearly_the_shortest_on_the_land_of_the_war) {
    constexpr double SLANT = 3;  // plain ways may cross bridges askew
    SettledKingdom life(6, Kingdom::WAR_SIZE, 1);
    life.settle(60);
    Travels travels(life);
    PlainWay plain(travels.grid.ground());
    const Vec2 centre = life.kingdom.center();
    for (int i = 0; i < 1000; ++i) {
        // Every other trip is short, up to 40 cells on either axis. The fixed allowance matters
        // most there: for a plain way of 10 the limit is 14, not 11, and for one of 100 it is 113.
        const Vec2 from = travels.draw(plain.closed, centre, 120),
                   to = travels.draw(plain.closed, from, i % 2 == 0 ? 40 : 240);
        const double length = geometry::length(travels.grid.find(from, to).points);
        EXPECT_LE(length, 1.1 * geometry::length(plain.find(from, to)) + SLANT)
            << "from " << from.x << ", " << from.y << " to " << to.x << ", " << to.y;
    }
}

// What the grid remembers must never show: client and server have seen different histories.
TEST(Ways, follow_from_the_map_as_it_is) {
    SettledKingdom life(2, 1200, 2);
    life.settle(800);
    Travels travels(life);
    // These are the closed cells without the objects, so a start or goal may lie within a camp or
    // city. Both grids must agree there, too.
    const Cells& terrain = travels.grid.ground().terrain();
    const Vec2 centre = life.kingdom.center();
    for (int hour = 0; hour < 12; ++hour) {
        life.live(3600);
        travels.grid.follow(life.now);
        for (int i = 0; i < 20; ++i) {
            const Vec2 from = travels.draw(terrain, centre, 600);
            // The result is dropped. The search is made so that the grid has something to remember
            // from an older state of the map.
            travels.grid.find(from, travels.draw(terrain, from, 200));
        }
    }
    NavGrid fresh(life.kingdom);
    while (fresh.begin_follow(life.now)) life.live(600);  // it is made in parts, while the map goes on
    // The map went on while the new grid was made, so both have to be brought to the same moment
    // before they are compared.
    for (NavGrid* const grid : {&travels.grid, &fresh}) grid->follow(life.now);
    for (int i = 0; i < 300; ++i) {
        const Vec2 from = travels.draw(terrain, centre, 600),
                   to = travels.draw(terrain, from, i % 2 == 0 ? 60 : 600);
        // The points must be equal to the last bit, not just close.
        ASSERT_EQ(travels.grid.find(from, to).points, fresh.find(from, to).points);
    }
}

}  // namespace
