/*
 * Stages the player's city and its neighbours. A `Ruler` describes a neighbour by his place
 * relative to the home, `city_of` makes a map object of him, and the callers add a burning wall or
 * an alliance before they move it into the kingdom. Some states need no neighbour and change the
 * game in one line or not at all.
 */
#include "base/format.h"
#include "game/city/sight.h"
#include "kingdom/new_object.h"
#include "staging/states/parts.h"
#include "staging/town.h"

// The player's city, and those of others around it.

using namespace staging;

namespace {

// The texts are borrowed: whoever fills a `Ruler` keeps them alive while it is in use, as `uid`
// and `name` are in the loop of `wall`.
struct Ruler {
    const char *uid, *name;
    Race race;
    int level;
    Vec2 from_home;
};

MapObject city_of(const GameState& game, const Ruler& ruler) {
    MapObject city = new_object::city(Id(ruler.uid), ruler.race);
    city.put_at(game.home_pos() + ruler.from_home);
    city.level = ruler.level;
    city.name = ruler.name;
    return city;
}

void put_burning(GameState& game, const Ruler& ruler, double strength, double most, double seen) {
    constexpr int BURNS_S = 1500;
    MapObject city = city_of(game, ruler);
    city.wall_strength = strength;
    city.wall_max = most;
    // The strength is given as of this moment, and the fire lasts another 1500 seconds, or 25
    // minutes.
    city.wall_at = game.now();
    city.burns_until = game.now() + BURNS_S;
    // The place is read here, before `city` is moved from in the next line.
    rules::reveal(game, city.at(), seen);
    game.kingdom->objects.put(std::move(city));
}

/// The player's wall is damaged, and some of his neighbours burn: `burnn` of them, the first one always.
template <int BURNS_S>
void wall(Staged& staged) {
    // Offsets from the home, one for each further neighbour. Their number is the upper bound for
    // the loop below.
    constexpr Vec2 PLACES[] = {{-9, -4}, {-7, 6}, {8, 6}, {1, -9}, {-12, 1}, {12, -1}};
    constexpr int MOST = std::size(PLACES);
    GameState& game = staged.game;
    damage_wall(game, BURNS_S);
    game.gems = 45;
    put_burning(game, {"d1", "Ураг", Race::orcs, 6, {9, -5}}, 1500, 5500, 6);
    // The player's own city and the first neighbour make the 2 that are taken off: `burnn=5` adds
    // three more, an absent word none, and 8 or above all six.
    const int more = static_cast<int>(math::clamp(staged.words.real("burnn") - 2, 0, MOST));
    for (int i = 0; i < more; ++i) {
        const std::string uid = "db" + std::to_string(i), name = text::filled("Горит %d", i + 1);
        // Races take turns, starting again at the first when there are more neighbours than races.
        const Race race = RACE_KEYS[static_cast<std::size_t>(i) % RACE_KEYS.size()];
        put_burning(game, {uid.c_str(), name.c_str(), race, 5, PLACES[i]}, 1200, 5000, 5);
    }
    staged.sight = Sight{.cell = game.home_pos() + Vec2{4, -2}, .level = {}};
}

void alliances(Staged& staged) {
    GameState& game = staged.game;
    // The player shares this alliance with the first neighbour below, while the other two and the
    // flag belong to a second one.
    game.alliance = "g-qa";
    game.alliance_tag = "QA";
    const auto put = [&](const Ruler& ruler, Id alliance, const char* tag) {
        MapObject city = city_of(game, ruler);
        city.alliance = alliance;
        city.tag = tag;
        game.kingdom->objects.put(std::move(city));
    };
    put({"d1", "Ураг", Race::orcs, 6, {14, 4}}, "g-qa", "QA");
    put({"d2", "Лира", Race::elves, 7, {30, -10}}, "g-or", "OR");
    put({"d3", "Бруни", Race::dwarves, 5, {36, -2}}, "g-or", "OR");
    MapObject flag{.id = "f_d", .kind = ObjectKind::flag};
    flag.put_at(game.home_pos() + Vec2{34, -17});
    flag.alliance = "g-or";
    flag.tag = "OR";
    // The flag stands about 8 cells from the nearer of its two cities, at (4, 7) from it, so a
    // radius of 5 ends short of both.
    flag.land_radius = 5;
    game.kingdom->objects.put(std::move(flag));
    reveal_all(game);
    // The cities reach from 0 to 36 cells to the right of the home, so 18 is the middle. Level 2
    // is further out than the nearest zoom.
    staged.sight = Sight{.cell = game.home_pos() + Vec2{18, -4}, .level = 2};
}

// `State` holds a plain function that takes nothing but `Staged&`. That is why the burning time of
// `wall` is a template argument: each value makes a function of its own.
constexpr State CITY_STATES[] = {
    {"grown", [](Staged&) {}},
    {"chests", [](Staged& staged) { do_activity(staged.game, 40, {0}); }},
    {"wall_burn", &wall<760>},
    {"wall_out", &wall<0>},
    {"wall_move", [](Staged& staged) { staged.game.wall_s = {}; }},
    {"alliances", &alliances},
};

}  // namespace

std::span<const State> staging::city_states() { return CITY_STATES; }
