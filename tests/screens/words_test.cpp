/*
 * Starts the game client with lists of developer words and checks what they do to the player's
 * save, the screen and the session. A fixture keeps one save folder and at most one player: play()
 * starts a new player on that folder, saved() ends him and reads the file he leaves. Two tests get
 * their player from a dev::Stage instead, and the last two ask the word functions directly,
 * without a player.
 */
#include "base/log.h"
#include "content/heroes.h"
#include "engine/device.h"
#include "engine/frames.h"
#include "game/city/buildings.h"
#include "game/progress/activity.h"
#include "kit/scale.h"
#include "screens/dev/stage.h"
#include "screens/dev/words/deeds.h"
#include "screens/windows/season/arena_replay.h"
#include "tests/screens/player.h"

namespace {

struct Words : testing::Test {
    Words() { use_data(Data::load("data")); }

    SaveFolder folder;

    dev::Player& play(const std::vector<std::string>& words) {
        // Ends the old player before the arguments for the new one are even made. A reference from
        // an earlier play() is dead from here on.
        player_.reset();
        return player_.emplace(
            session_app(),
            MainScreen::Options{.save = folder.save(), .audio = Audio::Output::NONE, .watched = false},
            DevWords(words));
    }
    /// Whoever plays now saves, if he can.
    std::string saved() {
        // The order counts: frames pass and closing() is called while the player still lives, then
        // he is destroyed, and only then is the file read. A missing file reads as "".
        frames::pass(11);
        session_app().closing();
        player_.reset();
        return files::read_if_exists(folder.save()).value_or("");
    }

  private:
    // Declared after the folder and so destroyed before it. Empty until the first play() and again
    // after saved().
    std::optional<dev::Player> player_;
};

TEST_F(Words, whatever_changes_a_game_leaves_the_players_save_alone) {
    { Player player(folder.save()); }
    const std::string own = saved();
    // An empty text here would let the comparisons below pass without any save to protect.
    ASSERT_NE(own, "");
    for (const char* const word : {"setup=fight", "resv=1", "levelup=farm", "mapv=2", "goto=building"}) {
        play({word}).wait(1);
        EXPECT_EQ(saved(), own) << word;
    }
    EXPECT_EQ(play({"fresh", "race=orcs", "blv=farm:5", "build=town_hall"}).game().race, Race::orcs);
    EXPECT_EQ(saved(), own);
}

TEST_F(Words, whoever_only_looks_at_his_game_goes_on_with_it) {
    { Player player(folder.save()); }
    const std::string own = saved();
    dev::Player& player = play({"offline=1", "screen=map", "soundlog=1"});
    EXPECT_TRUE(player.screen.parts().outlook.on_map());
    player.game().gems = 4711;
    // The number is sought as plain text in the file. saved() has destroyed the player, so the
    // reference above must not be used any more.
    EXPECT_NE(saved().find("4711"), std::string::npos);

    // With the .bak gone too, nothing readable is left under either name.
    files::remove(folder.save() + ".bak");
    files::replace(folder.save(), "{\"version\": 99}");
    play({"screen=map"});
    EXPECT_EQ(files::read(folder.save() + ".bad"), "{\"version\": 99}") << "but keeps what nobody can read";
}

TEST_F(Words, no_number_is_too_strange) {
    dev::Player& player = play({"setup=fight", "queues=1e9", "builders", "rookie=nan", "panx=nan", "paintpan",
                                "panat=nan:nan:nan", "panstep=nan", "panwait=nan", "thup=nan", "openrep=nan",
                                "zoom=1e300", "focus=-1e300,nan", "resv=1e300,-inf", "scroll=nan"});
    player.wait(5);
    EXPECT_TRUE(player.has_obeyed());
    EXPECT_FALSE(player.is_panning);
    EXPECT_LE(player.game().queues_max, 10);
    // Each word meets each strange number. NaN fails both comparisons, so one condition catches it
    // too, and whatever passes fits into a 64-bit integer.
    for (const dev::Word& word : dev::all_words())
        for (const char* const number : {"nan", "inf", "-1e300", "1e300", "many", ""}) {
            const DevWords none;
            const double heard = dev::Said{none, std::string(word.name)}.number(number);
            EXPECT_TRUE(heard >= -1e15 && heard <= 1e15) << word.name << "=" << number;
        }
}

TEST_F(Words, a_hole_at_the_right_keeps_the_hud_away) {
    // The device and the dpi are global and outlast the test, so this copy is put back at the end.
    const auto phone = device();
    const double width = session_app().canvas.size().x;
    play({"race=humans", "cutout=-120,0,120,80", "dpi=420"});
    // A negative x counts from the right edge: the hole reaches from width - 120 to width, which
    // takes 120 from the safe area, all times the scale.
    EXPECT_EQ(device().safe_area.right, 120 * session_app().canvas.scale());
    EXPECT_EQ(device().cutouts.at(0).right, width * session_app().canvas.scale());
    EXPECT_EQ(UI::dpi_override, 420);
    device() = phone;
    UI::dpi_override = 0;
}

TEST_F(Words, no_camera_goes_where_nothing_is) {
    MapView& map = play({"race=humans", "focus=40,50", "zoom=0.5"}).screen.map_view();
    const Camera camera = map.camera();
    EXPECT_NEAR(camera.zoom, 0.5, 1e-9);
    // The later focus lies far outside the map, yet the zoom asked for must survive it.
    EXPECT_EQ(
        play({"race=humans", "focus=40,50", "zoom=0.5", "focus=1e20,50"}).screen.map_view().camera().zoom,
        0.5);
    EXPECT_GT(play({"race=humans", "focus=40,50", "zoom=a"}).screen.map_view().camera().zoom, 0.05)
        << "the least";
    EXPECT_LE(play({"race=humans", "focus=40,50", "zoom=1e20"}).screen.map_view().camera().zoom, 10);
}

TEST_F(Words, allies_ask_for_help) {
    dev::Stage stage(session_app());
    dev::Player& player = stage.alone({"setup=grown", "helpn=3"});
    player.wait(3);
    EXPECT_TRUE(player.screen.parts().net.online());
    EXPECT_EQ(player.game().resources[Resource::gold], 200'000) << "with the town that was asked for";
    EXPECT_EQ(player.screen.parts().net.alliance().help, 3);
}

TEST_F(Words, a_client_that_is_too_old_says_so) {
    dev::Stage stage(session_app());
    stage.kingdom.refuse_version("https://example.org/new");
    // The output is compared whole, so any other line printed before the capture ends fails the
    // test.
    testing::internal::CaptureStdout();
    stage.alone({"race=humans", "helpn=3", "screen=map"}).wait(3);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "OLD_CLIENT url=https://example.org/new ver=73\n");
}

TEST_F(Words, a_developer_reads_what_would_be_heard) {
    std::string log;
    // The sink refers to the local log and has to be taken off before the test ends.
    logs::set_sink([&log](logs::Level, std::string_view line) { log += line; });
    // The word itself serves as the sound's name, so each run leaves its own mark in the log.
    for (const char* const word : {"soundlog=0", "soundlog=1"})
        play({"race=humans", word}).game().sound(word);
    play({"race=humans", "sondlog=1"});
    logs::set_sink({});
    EXPECT_EQ(log.find("SOUND soundlog=0"), std::string::npos);
    EXPECT_NE(log.find("SOUND soundlog=1"), std::string::npos);
    EXPECT_NE(log.find("nobody knows the word \"sondlog\""), std::string::npos);
}

TEST_F(Words, only_those_about_the_way_lead_to_others) {
    const auto alone = [](const std::vector<std::string>& words) { return dev::play_alone(DevWords(words)); };
    // One word can be enough for playing alone, as offline=1 shows, while kingdom, local and
    // screen together are not.
    EXPECT_FALSE(alone({}));
    EXPECT_FALSE(alone({"name=Анна", "pingwait=3"}));
    EXPECT_FALSE(alone({"kingdom=elves", "local=7400", "screen=map"}));
    EXPECT_TRUE(alone({"offline=1"}));
    EXPECT_TRUE(alone({"setup=fight"}));
    SessionRules rules;
    dev::act(DevWords(std::vector<std::string>{"kingdom=elves", "local=7400"}), rules);
    EXPECT_EQ(rules.comes_as, Race::elves);
    EXPECT_EQ(rules.name, "Проверка");
    EXPECT_EQ(rules.stand_port, 7400);
}

TEST(Rally, is_shared_among_three) {
    std::vector<int> soldiers;
    // 7200 is split into 45, 33 and 22 percent: 3240 + 2376 + 1584 = 7200, so nobody is lost in
    // rounding.
    for (const RallyRow& row : dev::rally_rows(7200)) soldiers.push_back(row.n0);
    EXPECT_EQ(soldiers, (std::vector<int>{3240, 2376, 1584}));
}

}  // namespace
