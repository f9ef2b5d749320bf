/*
 * Plays the first minutes of a new game by touches on the whole app, and checks both what is on
 * the screen and the state of the game behind it. A `Player` starts from a save path, so a second
 * one on the same path shows what was really stored. Places in the city are turned into screen
 * points before they are touched, because the camera moves.
 */
#include <gtest/gtest.h>

#include "base/files.h"
#include "base/log.h"
#include "engine/frames.h"
#include "game/city/buildings.h"
#include "game/city/resources.h"
#include "tests/screens/player.h"

namespace {

class FirstMinutes : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }
    // New for every test, and as a member it outlives the players made in the test's body.
    SaveFolder folder;
};

TEST_F(FirstMinutes, a_new_player_looks_around_collects_and_builds) {
    {
        Player player(folder.save());
        GameState& game = player.game();
        ASSERT_EQ(game.race, Race::humans);
        const Vec2 start = player.city().camera().position;

        player.drag({800, 450}, {600, 400});
        // 200 on the screen must move the camera by more than 300 in the city, so the two scales
        // differ. The way back is a drag too, and must not open a building as a tap would.
        EXPECT_GT(player.city().camera().position.x, start.x + 300);
        player.drag({600, 400}, {800, 450});
        EXPECT_EQ(player.seen("upgrade"), nullptr);

        // A farm fills in some minutes; its bubble is the button above it.
        player.wait(1200, 1);
        const double food = game.resources.get(Resource::food);
        ASSERT_GT(rules::stored(game, "farm"), 30);
        player.tap(player.seen_at(player.building("farm").above(0.86)) - Vec2{0, 30});
        EXPECT_GT(game.resources.get(Resource::food), food + 30);
        // Less than one and not zero, since the farm goes on producing after it has been emptied.
        EXPECT_LT(rules::stored(game, "farm"), 1);

        const Picture before = player.picture();
        player.tap(player.seen_at(player.building(rules::TOWN_HALL).above(0.3)));
        ASSERT_TRUE(player.seen("upgrade"));
        player.press("upgrade");
        player.press("close");
        const BuildEntry* const work = rules::building_queue_entry(game, rules::TOWN_HALL);
        ASSERT_TRUE(work);
        EXPECT_EQ(work->level, 2);
        EXPECT_EQ(player.seen("upgrade"), nullptr);
        EXPECT_NE(player.picture(), before);

        // One second past the end of the work. `work` points into the queue and is read before the
        // wait; afterwards the finished entry may be gone.
        player.wait(static_cast<double>(work->end - game.now()) + 1, 1);
        EXPECT_EQ(rules::building_level(game, rules::TOWN_HALL), 2);
        EXPECT_TRUE(player.city().celebrating(rules::TOWN_HALL));
        player.wait(2);
        EXPECT_FALSE(player.city().celebrating());
        // Comes before the block destroys this player, so that the next one, on the same path,
        // finds the finished hall in the save.
        session_app().closing();
    }
    Player again(folder.save());
    EXPECT_EQ(rules::building_level(again.game(), rules::TOWN_HALL), 2);
}

TEST_F(FirstMinutes, a_second_tap_buys_nothing) {
    Player player(folder.save());
    const Vec2 hall = player.seen_at(player.building(rules::TOWN_HALL).above(0.3));
    player.tap(hall);
    ASSERT_TRUE(player.seen("upgrade"));
    // Remembers where the button stands while the window is open, to touch that spot later without
    // looking for it.
    const Vec2 button = player.seen("upgrade")->on_canvas().center();
    player.press("close");
    player.wait(1);
    player.tap(hall);
    // The second tap of a quick pair lands where the button has just appeared. The window must
    // stay open and nothing may be ordered.
    player.touch(InputEvent::Kind::PRESS, button);
    player.touch(InputEvent::Kind::RELEASE, button);
    EXPECT_TRUE(player.seen("upgrade"));
    EXPECT_TRUE(player.game().build_queue.empty());
}

TEST_F(FirstMinutes, the_city_follows_the_finger_back_from_its_edge) {
    Player player(folder.save());
    // Two drags of 1400 push well beyond the edge. What the camera could not follow must not be
    // saved up: the next 200 back move the city by 200 at once.
    player.drag({1500, 450}, {100, 450});
    player.drag({1500, 450}, {100, 450});
    const Vec2 at_edge = player.seen_at({0, 832});
    player.drag({400, 450}, {600, 450});
    EXPECT_NEAR(player.seen_at({0, 832}).x, at_edge.x + 200, 1);
}

TEST_F(FirstMinutes, names_and_arrows_glide_with_their_buildings) {
    Player player(folder.save());
    // The distance between an arrow in the city and the one on the HUD. It stays the same only if
    // both are moved in the same frame.
    const auto beside_guide = [&] {
        return player.seen("arrow_town_hall")->on_canvas().left - player.screen.hud_parts().arrow_at()->x;
    };
    player.wait(1);
    const double before = beside_guide();
    player.city().go_to("farm");
    // A single frame of 0.15 seconds, to look while the camera is still on its way.
    player.wait(0.15, 0.15);
    EXPECT_NEAR(beside_guide(), before, 1);
    const std::optional<Rect> name = player.city().name_place("farm");
    ASSERT_TRUE(name);
    // A frame in which no time passes: had the names been placed before the camera moved, they
    // would shift now.
    player.app.frame(0);
    EXPECT_EQ(player.city().name_place("farm"), name) << "the city has moved after its names";
}

TEST_F(FirstMinutes, a_refusal_has_its_reason) {
    Player player(folder.save());
    player.game().resources.clear();
    player.game().touch();
    player.tap(player.seen_at(player.building("farm").above(0.3)));
    ASSERT_TRUE(player.seen<Button>("upgrade"));
    EXPECT_FALSE(player.seen<Button>("upgrade")->enabled());
    EXPECT_NE(player.seen<Button>("upgrade")->reason(), "");
    // The disabled button is pressed all the same, to show that this orders nothing.
    player.press("upgrade");
    EXPECT_TRUE(player.game().build_queue.empty());
    player.press("close");
    EXPECT_FALSE(player.seen("upgrade"));
}

TEST_F(FirstMinutes, an_unreadable_save_is_kept) {
    // Readable as JSON, but with a version the game doesn't take. A new game starts, and the old
    // text is kept unchanged beside it under `.bad`.
    files::replace(folder.save(), "{\"version\": 99}");
    Player player(folder.save());
    EXPECT_TRUE(player.game().has_game());
    EXPECT_EQ(files::read(folder.save() + ".bad"), "{\"version\": 99}");
}

}  // namespace
