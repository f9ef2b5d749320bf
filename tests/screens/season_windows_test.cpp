#include "game/progress/expeditions.h"
#include "game/progress/rookie.h"
#include "screens/windows/list.h"
#include "screens/windows/season/arena_replay.h"
#include "tests/screens/player.h"

namespace {

/// The longest one takes 90 seconds.
constexpr double WHOLE_FIGHT = 95;

}  // namespace

TEST(Expedition, is_fought_watched_and_left) {
    use_data(Data::load("data"));
    const SaveFolder folder;
    Player player(folder.save());
    Controls& controls = player.app.controls;
    player.windows().open(window::events, EventsTab::expedition);
    player.wait(0.5);
    EXPECT_FALSE(player.seen<Button>("stage_2")->enabled());
    player.press("fight");
    EXPECT_NE(arena::layer(controls), nullptr);
    EXPECT_FALSE(player.windows().is_open());
    EXPECT_EQ(rules::exp_tries_left(player.game()), rules::EXP_TRIES - 1);
    player.wait(WHOLE_FIGHT);
    const bool won = player.reads("ПОБЕДА");
    EXPECT_NE(won, player.reads("ПОРАЖЕНИЕ"));
    EXPECT_EQ(rules::exp_stars(player.game(), 1) > 0, won);

    player.press_text("Посмотреть ещё раз");
    player.wait(0.2);
    EXPECT_FALSE(player.reads("К экспедиции"));
    player.press_text("Пропустить");
    player.wait(0.5);
    player.press_text("К экспедиции");
    player.wait(0.5);
    EXPECT_EQ(arena::layer(controls), nullptr);
    EXPECT_TRUE(player.windows().shows(window::events));
    EXPECT_EQ(rules::exp_tries_left(player.game()), rules::EXP_TRIES - 1) << "looking costs nothing";
    EXPECT_EQ(player.seen<Button>("stage_2")->enabled(), won);
}

TEST(RookiePath, pays_for_a_day_that_is_done) {
    use_data(Data::load("data"));
    const SaveFolder folder;
    Player player(folder.save());
    player.windows().open(window::rookie, 0);
    player.wait(0.5);
    EXPECT_FALSE(player.seen<Button>("claim_rookie")->enabled());
    EXPECT_FALSE(player.seen<Button>("rookie_tab_2")->enabled());
    for (auto& [key, level] : player.game().buildings) level = 5;
    for (const Counter counter : {Counter::collect, Counter::trained, Counter::camps_1, Counter::scout})
        player.game().stats[counter] = 100'000;
    player.game().touch();
    player.wait(0.5);
    ASSERT_TRUE(rules::can_claim_rookie(player.game(), 1));
    player.press("claim_rookie");
    EXPECT_TRUE(rules::rookie_claimed(player.game(), 1));
    player.wait(0.5);
    EXPECT_TRUE(player.seen<Button>("rookie_tab_1") == nullptr || player.reads("✔ День 1"));
}
