/*
 * Builds a fresh game on a frozen clock, puts it into a named staged state and checks the marches,
 * cities and objects that result. The fixture owns both clock and game; begin() replaces the game,
 * and set_up() works on whichever game is current. Tests that need several states therefore call
 * begin() before each of them.
 */
#include <gtest/gtest.h>

#include "content/world.h"
#include "game/march/marches.h"
#include "game/new_game.h"
#include "kingdom/kingdom.h"
#include "staging/staged.h"
#include "staging/time.h"

namespace {

struct States : testing::Test {
    States() {
        use_data(Data::load("data"));
        clock.freeze(GAMES_BEGIN);
        begin();
    }

    // Declared before the game, which is built on it, so the clock is destroyed after the game.
    GameClock clock;
    std::optional<GameState> game;

    void begin(Race race = Race::humans) {
        // emplace destroys the previous game, so no reference or pointer into it may be kept
        // across begin().
        game.emplace(clock);
        new_game(*game, race, 4711);
    }
    staging::Staged set_up(std::string_view state, const DevWords& words = {}) {
        staging::Staged staged{*game, words};
        staging::set_up(staged, state);
        return staged;
    }
};

TEST_F(States, each_is_to_be_had_by_every_people) {
    for (const Race race : RACE_KEYS)
        for (const staging::State& state : staging::states()) {
            // A new game for each pair of race and state keeps one state from leaving behind what
            // the next one needs.
            begin(race);
            EXPECT_NO_THROW(set_up(state.name)) << name_of(race) << " " << state.name;
        }
}

TEST_F(States, an_army_fights_the_nearest_camp) {
    const staging::Staged staged = set_up("fight");
    ASSERT_EQ(game->marches.size(), 1u);
    EXPECT_EQ(game->marches[0].phase, MarchPhase::fight);
    EXPECT_EQ(game->kingdom->objects.find(game->marches[0].target.object)->level, 3);
    EXPECT_EQ(staged.sight->zoom, 0.85);
}

TEST_F(States, armies_attack_one_after_another) {
    set_up("surround", DevWords(std::vector<std::string>{"go=1"}));
    std::vector<std::int64_t> arrivals;
    // Counted from the game's own now, so the expected times are offsets: the first after 4, the
    // others 3 apart.
    for (const March& march : game->marches) arrivals.push_back(march.arrive - game->now());
    EXPECT_EQ(arrivals, (std::vector<std::int64_t>{4, 7, 10}));
}

TEST_F(States, neighbours_burn) {
    const auto burning = [&](const char* word) {
        // Starting anew keeps fires of the previous call out of the count.
        begin();
        set_up("wall_burn", DevWords(std::vector<std::string>{word}));
        return std::ranges::count_if(game->kingdom->objects.of(ObjectKind::player),
                                     [&](const MapObject* city) { return city->burns_until > game->now(); });
    };
    // The number in the word is not the count: 0 still gives one burning city, and 99 gives no
    // more than 7.
    EXPECT_EQ(burning("burnn=0"), 1);
    EXPECT_EQ(burning("burnn=5"), 4);
    EXPECT_EQ(burning("burnn=99"), 7);
}

TEST_F(States, a_strong_dragon_meets_a_veteran) {
    set_up("dragon_near");
    EXPECT_EQ(game->chapter, 6);
    EXPECT_EQ(game->buildings["farm"], 9);
    ASSERT_EQ(game->marches.size(), 1u);
    EXPECT_EQ(game->kingdom->objects.find(game->marches[0].target.object)->hp_left,
              data().behemoth("dragon")->hp);
}

TEST_F(States, what_is_missing_is_named) {
    std::vector<Id> camps;
    for (const MapObject* const camp : game->kingdom->objects.of(ObjectKind::camp)) camps.push_back(camp->id);
    // The ids were gathered first, so that nothing is removed from the objects while they are
    // being walked.
    for (const Id camp : camps) game->kingdom->objects.remove(camp);
    try {
        set_up("fight");
        // Reached only if set_up threw nothing; without it a silent success would pass.
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "setup=fight: there is no camp of level 3 on this map");
    }
}

}  // namespace
