/*
 * Runs the developer stage with sets of command words and checks that the lines which other
 * programs parse still come out in their agreed form. Each entry of the table gets a stage of its
 * own, plays for the given time while standard output is captured, and then needs one line that
 * matches its pattern in full. The last three tests check the results of measuring functions,
 * whose timings vary while their keys and some values are fixed. A change to the wording of a log
 * line has to be made here and in its readers together.
 */
#include <regex>

#include "base/profile.h"
#include "base/text.h"
#include "engine/frames.h"
#include "screens/dev/stage.h"
#include "screens/dev/words/deeds.h"
#include "tests/screens/player.h"

namespace {

// Exactly one digit after the point. Patterns must match a whole line, so where two or three
// decimals are printed the table adds further \d after it. These are macros so that the compiler
// can join them with the string literals beside them.
#define REAL R"(\d+\.\d)"
#define CELL R"(\(-?\d+, -?\d+\))"
// Shared by several memory and drawing lines, so a field added to this tail has to be added just
// once here.
#define MAP R"(chunks=\d+ badges=\d+ paint_tex=\S+ water_quads=\d+ chunk_draw=\d+/\d+ms)"
#define SIZES "tex=" REAL " static=" REAL

/// What other programs read. Each word has to bring a line of its form within the seconds.
const struct {
    // Words given to the stage in this order, after the race. The same set may stand in several
    // entries, since one run can print more than one kind of line, early or late.
    std::vector<std::string> words;
    // Game time to play after the words have been carried out. With 0 no frame is played, so the
    // line must already come while the stage is being set up.
    double seconds;
    // A regular expression for the whole line, not for a part of it. Brackets and points that are
    // meant literally need a doubled backslash here, unlike in the raw strings of the macros
    // above.
    const char* form;
} LINES[] = {
    {{"setup=army", "edgego=back", "edgedirs=0,4", "edgein=4.5"},
     0,
     "edgego back: 2 отрядов, приход через 4.5 с \\(точно — через " REAL "\\d с\\)"},
    {{"edgego=out"}, 0, "edgego out: 8 отрядов, приход через 0.0 с \\(точно — через 0.00 с\\)"},
    {{"edgego=objback"}, 0, "edgego objback: от \\S+ (camp|node|mana) " CELL " домой, путь \\[" CELL ".*\\]"},
    {{"edgego=fight"}, 0, "edgego fight: \\d+ отрядов, приход через 6.0 с"},
    {{"edgego=redirect"}, 0, "edgego redirect: из " CELL " на \\S+ " CELL ", путь \\[.*\\]"},
    {{"setup=army", "navgo"},
     0,
     "navgo: (цели нет|\\S+ (camp|node) " CELL ", объектов на прямой \\d+, отправлен (true|false))"},
    {{"setup=army", "navto=nothing"}, 0, "navgo: цели нет"},
    {{"setup=z305"}, 3, "z305: атака 1 — camp 1 отрядом 100"},
    {{"setup=z305"}, 60, "z305: атака 6 (— mana 1 отрядом 600|\\(mana 1, отряд 600\\) не ушла)"},
    {{"setup=rally_rep"}, 130, "DEVRALLY report ready"},
    {{"fx3=8"}, 4, "FX3 t=" REAL " боёв=\\d маршей=\\d площадных в идущих боях=\\d+"},
    {{"fx3=8"}, 12, "FX3 конец: маршей [1-9]\\d*"},
    {{"fpslog"},
     2,
     "FPS t=" REAL " frames=" REAL " max_fps=\\d+ engine_fps=\\d+ scr=city battle=false wall=false "
     "warm=\\d+/\\d+us\\(.*\\)"},
    {{"perf"}, 3, "FRAME tree_max=" REAL " draw_max=" REAL " slow=\\d+ slow_tick=\\d+ tick_max=" REAL},
    {{"perf"},
     3,
     "PERF scr=city max_fps=\\d+ battle=false fps=\\d+ proc=" REAL " map_draw=" REAL " max_draw=" REAL
     " rcpu=" REAL " rgpu=" REAL " calls=\\d+ prims=\\d+ items=\\d+ vram=\\d+M"},
    {{"perf"}, 3, "MEM static=\\d+M " MAP " nav_maps=\\d+"},
    {{"perf"}, 3, "PROF ms/кадр: .*pulse.update=" REAL "\\d.*"},
    {{"movetrace", "focus=40,50"},
     2,
     "MOVETRACE tick screen=map home=\\d+,\\d+ cam=40,50 vortex=false fire=-"},
    {{"memfly", "memnav", "memidle=1"}, 0, "MEMFLY nav route=\\d+ за \\d+ мс nav_maps=1"},
    {{"memfly", "memidle=1"}, 2, "MEMFLY idle static=\\d+M " MAP},
    {{"memfly", "memidle=1"}, 40, "MEMFLY done static=\\d+M max_chunks=\\d+ " MAP},
    {{"fxfly"}, 16, "FXFLY start " SIZES},
    {{"setup=army", "fxfly"}, 170, "FXFLY fightfly " SIZES " за \\d+ мс, бой шёл: (true|false)"},
    {{"paintopen", "panwait=1"},
     4,
     "PAINTOPEN \\{\"paint_on\":(true|false),\"load_ms\":.*,\"frames_ms\":\\[.*\\],\"max_ms\":.*\\}"},
    {{"paintpan", "panwait=1"},
     30,
     "PAN k_mostu кадров=\\d+ кс=" REAL " макс_кадр=" REAL
     " мс static=\\d+M tex=\\d+M video=\\d+M зум=1.00 " MAP},
    {{"paintpan", "panwait=1", "panat=40:50"}, 5, "PAN at_40_50_1.0 кадров=.*"},
    {{"paintpan", "panwait=1", "panat=40:50"}, 5, "PAN конец"},
    {{"paintpan", "paintpath", "scoutx=50", "scouty=60"},
     0,
     "PATH home " CELL " -> \\(50, 60\\): \\[\\[.*\\]\\]"},
    {{"paintpan", "occwalk=40:50,48:50", "occsec=3", "occshots=2", "occzooms=0.6"},
     8,
     "OCC зум=0.6 кадр=1 клетка=48.0:50.0 отрезков=\\d+ кусков=\\d+ кадров=\\d+ кс=" REAL},
    {{"paintpan", "occwalk=40:50,48:50", "occroute=1"}, 4, "OCCROUTE \\[\\[40,50\\],(.*,)?\\[48,50\\]\\]"},
    {{"paintpan", "occwalk=40:50", "occobjs=0:0:240:240"},
     0,
     "OCCOBJ \\[\\[\"(camp|ai|ruins|node|boss)\",\"\\w*\",[\\d.]+,[\\d.]+\\].*"},
    {{"setup=army", "fwlog", "open=march_ai"},
     1,
     "FWARN us=\\d+ wall_ms=\\d+ wins=\\d runs=5 each=\\[\\d+\\]"},
    {{"mapv=2"}, 0, "mapv=2: кольцевая карта, зерно \\d+, замок " CELL ", целей \\d+"},
    {{"mapv=2"}, 0, "dev: святыни \\S+ " CELL "(, \\S+ " CELL ")*"},
    {{"build=farm,farm"}, 0, "build=farm: .+"},
    {{"setup=landsel", "screen=map", "trace=1"}, 1, "TRACE id=\\S+ x=-?" REAL " y=-?" REAL},
    {{"setup=landsel", "screen=map", "orderdrag=1"}, 2, "ORDERDRAG \\S+ → \\S+: .+ · \\d+ кл\\."},
    {{"screen=map", "namelog=1"}, 11, "NAMES 10s place=\\d+ layout=\\d+ zoom=" REAL "\\d\\d cam_x=" REAL},
    {{"screen=map", "facade=1"}, 1, "FACADE t=" REAL " fronts=0 free=100%"},
    {{"ringplay=1"}, 0, "RINGPLAY: только стенд \\(local=порт\\)"},
    {{"fieldgo=Анна"}, 40, "fieldgo: отряда Анна нет"},
};

/// Nobody sees the frames, but some of the lines wait for them to be drawn.
void play(dev::Player& player, double seconds) {
    constexpr double FRAME = 0.1;
    // The sum of tenths isn't exact: ten of them stay just short of 1, so one second plays 11
    // frames. The seconds in the table are therefore a time to allow, not an exact count.
    for (double passed = 0; passed < seconds; passed += FRAME) {
        player.wait(FRAME, FRAME);
        // Without a window nothing is ever drawn, so the signal is given by hand after each step;
        // lines that wait for it would otherwise not appear.
        frames::frame_drawn.come();
    }
}

TEST(Lines, programs_that_read_along_find_them) {
    // The game data has to be in place before a stage is built. The path is relative, so the test
    // must be started where the data folder lies.
    use_data(Data::load("data"));
    for (const auto& [words, seconds, form] : LINES) {
        // Starts before the stage exists, because entries with 0 seconds print while it is being
        // set up.
        testing::internal::CaptureStdout();
        {
            // The inner block ends the stage before the output is collected, so that whatever it
            // prints on its way out belongs to this entry and not to the next one.
            dev::Stage stage(session_app());
            // The race comes first and is fixed, so that the entries start from the same people.
            std::vector<std::string> all{"race=humans"};
            all.insert(all.end(), words.begin(), words.end());
            play(stage.alone(all), seconds);
        }
        // This switch is global and outlives the stage. Left on by one entry, it would add its
        // lines to those that follow.
        profile::on = false;
        const std::string output = testing::internal::GetCapturedStdout();
        const std::vector<std::string> lines = text::split(output, "\n");
        const std::regex pattern(form);
        // An expectation rather than an assertion, so one broken line doesn't hide the others. The
        // message shows the words, the pattern and the first 2000 characters of what was printed,
        // as a long run may print far more.
        EXPECT_TRUE(std::ranges::any_of(
            lines, [&](const std::string& line) { return std::regex_match(line, pattern); }))
            << text::join(words, " ") << "\n"
            << form << "\n"
            << output.substr(0, 2000);
    }
}

TEST(Lines, a_rally_is_shared_among_three) {
    std::vector<int> soldiers;
    for (const RallyRow& row : dev::rally_rows(7200)) soldiers.push_back(row.n0);
    // The shares are 45, 33 and 22 percent: of 7200 soldiers that is 3240, 2376 and 1584, and
    // together they make up the whole number again.
    EXPECT_EQ(soldiers, (std::vector<int>{3240, 2376, 1584}));
}

TEST(Lines, the_pathfinder_tells_what_it_takes) {
    use_data(Data::load("data"));
    const std::string text = dev::measure_ways(20, 240);
    // The size in the text is the second argument. The checks that follow make sure that something
    // was really measured: a count that isn't zero, a list that isn't empty, and a mask that was
    // adopted.
    EXPECT_TRUE(text.starts_with("{\"size\":240,")) << text;
    EXPECT_EQ(text.find("\"hier_n\":0"), text.npos) << text;
    EXPECT_NE(text.find("\"graph_unit_max_ms\":[]"), text.npos) << text;
    EXPECT_NE(text.find("\"mask_adopt\":true"), text.npos) << text;
}

TEST(Lines, forests_tell_what_they_take) {
    use_data(Data::load("data"));
    const std::string text = dev::measure_forest(20);
    // Times and digests differ, so only their form is checked, while the seed is fixed and n has
    // to repeat the number that was passed in.
    EXPECT_TRUE(std::regex_match(
        text, std::regex(R"(\{"masks":\[\{"seed":4242,"ms":[\d.]+,"digest":"\w+"\},.*"on":\{.*"n":20,.*)")))
        << text;
}

}  // namespace
