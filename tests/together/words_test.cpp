/*
 * Leads whole clients by developer words through a kingdom inside the test process, and judges
 * them by what they print or by the state they reach. `Led` drives kingdom, gate, wire, session
 * and client in small rounds of game time, so a minute of play need not take a minute. Tests that
 * read the output must start the capture before the words are obeyed.
 */
#include <regex>

#include "base/format.h"
#include "base/text.h"
#include "screens/dev/words/word.h"
#include "tests/together/newcomer.h"

namespace {

/// In a real kingdom, with orders under way.
TEST(Words, a_client_leaves_and_comes_back) {
    Newcomer anna;
    anna.arrive();
    // Capturing starts after the arrival, because the expression below must match the whole output
    // and not just a part.
    testing::internal::CaptureStdout();
    anna.player.obey(DevWords(std::vector<std::string>{"relogin"}));
    anna.wait_until([&] { return anna.player.has_obeyed(); });
    EXPECT_TRUE(std::regex_match(testing::internal::GetCapturedStdout(),
                                 std::regex("relogin 1: вошёл за \\d+ мс\nrelogin 2: вошёл за \\d+ мс\n")));
}

/// Somebody whom words lead through a kingdom that tests things.
class Led {
  public:
    explicit Led(const std::vector<std::string>& said)
        : words_(said), session_(shore.wire, rules()), player(session_app(), options(), words_) {
        // When the gate reports that time has passed, the kingdom's time moves on by as many
        // seconds.
        heard_ =
            shore.gate->time_passed.connect([this](std::int64_t seconds) { shore.kingdom.wait(seconds); });
    }

    /// Time passes for him and the kingdom.
    void live(int seconds) {
        // Each second is one step for the kingdom and ten of 0.1 s for the client: `live(75)`
        // makes 750 rounds, each waiting on the wire for 1 ms.
        constexpr int FRAMES = 10;
        for (int second = 0; second < seconds; ++second) {
            shore.kingdom.wait(1);
            for (int frame = 0; frame < FRAMES; ++frame) {
                shore.gate->tell();
                shore.wire.wait(0.001);
                session_.pass();
                player.wait(1.0 / FRAMES, 1.0 / FRAMES);
            }
        }
    }

    Shore shore;

  private:
    // Runs while `session_` is being built, so `shore` and `words_` must be declared before it.
    // The words act last and may change what was set above.
    SessionRules rules() {
        SessionRules rules = shore.rules_of("phone");
        rules.stand_port = shore.game_port;
        rules.stand_key = Keys::of_folder(shore.folder).session;
        dev::act(words_, rules);
        return rules;
    }
    MainScreen::Options options() {
        return {.audio = Audio::Output::NONE, .net = &session_, .watched = false, .tells_story = false};
    }

    const DevWords words_;
    PlayerSession session_;
    Connection heard_;

  public:
    // Declared last, since it is built from `words_` and a pointer to `session_`, and must be gone
    // before they are.
    dev::Player player;
};

// Matches a cell such as "(12, 34)"; being a literal, it joins the raw strings beside it.
#define CELL R"(\(\d+, \d+\))"

/// Whether a line of each form was printed, in this order.
void expect_lines(const std::string& output, std::initializer_list<const char*> forms) {
    const std::vector<std::string> lines = text::split(output, "\n");
    auto line = lines.begin();
    for (const char* const form : forms) {
        // A form must match a whole line; lines between are passed over. Once a form is missing,
        // the search stands at the end and all later forms fail too.
        line = std::find_if(line, lines.end(), [form](const std::string& one) {
            return std::regex_match(one, std::regex(form));
        });
        EXPECT_NE(line, lines.end()) << form << "\n" << output;
    }
}

TEST(Words, a_player_sends_armies_over_the_rings) {
    testing::internal::CaptureStdout();
    // This Led dies at the end of the statement, so even what it prints while ending is captured.
    Led({"kingdom=elves", "ringplay=1"}).live(75);
    expect_lines(
        testing::internal::GetCapturedStdout(),
        {R"(RINGPLAY: войска \{"infantry:1":30060,.*\}, героев 3, походов 3, объекты по зонам \{.*"1:camp":.*\})",
         R"(RINGNAV n \d+, средний \d+\.\d\d мс, худший \d+\.\d\d мс, отказов 0, походов 0)",
         R"(RINGPLAY 1: \S+ (camp|boss) кольцо II )" CELL R"( в \d+ кл\., герой illariel — true )",
         R"(RINGPLAY 2: \S+ camp кольцо I )" CELL R"( в \d+ кл\., герой \S+ — true )",
         R"(RINGPLAY 3: \S+ node кольцо I )" CELL R"( в \d+ кл\., герой \S+ — true )",
         R"(RINGNAV n \d+, .*, походов 3)", "RINGPLAY: конец, отправлено 3"});
}

TEST(Words, an_army_is_attacked_wherever_it_is) {
    testing::internal::CaptureStdout();
    Led anna({"kingdom=elves", "fieldgo=Борис", "ringplay=0.01", "fxlog=1"});
    anna.live(8);
    // The reference leads into the kingdom's own state: the name, the missing shield and the town
    // hall hold without any order being sent.
    GameState& boris = anna.shore.kingdom.join("boris");
    boris.pname = "Борис";
    boris.shield_until = 0;
    boris.buildings["town_hall"] = 5;
    // Eight cells beside her home, rounded because the command takes whole numbers.
    const Vec2 beside = (anna.player.game().home_pos() + Vec2{8, 0}).rounded();
    const auto asked = anna.player.screen.parts().net.k(
        "debug",
        text::filled(R"(["for","Борис","park",%d,%d])", math::to_int(beside.x), math::to_int(beside.y)));
    anna.live(120);
    expect_lines(
        testing::internal::GetCapturedStdout(),
        {"fieldgo Борис: true ", R"(FXFIELD Проверка против Борис: 1550 / 1200 бойцов, кадров \d+)"});
}

TEST(Words, the_war_comes_to_its_first_fight) {
    Led anna({"kingdom=elves", "wardemo"});
    const GameState& game = anna.player.game();
    anna.live(15);
    EXPECT_EQ(game.map_id, MapName::war);
    // Asserted, as `front()` below needs a march.
    ASSERT_EQ(game.marches.size(), 1u);
    EXPECT_NE(game.marches.front().phase, MarchPhase::out) << "it has arrived";
    EXPECT_TRUE(anna.player.screen.parts().outlook.on_map());
}

}  // namespace
