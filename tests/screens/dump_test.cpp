#include "screens/dev/outside/dump.h"

#include "base/format.h"
#include "base/log.h"
#include "engine/frames.h"
#include "screens/dev/outside/outside.h"
#include "screens/dev/stage.h"
#include "screens/dev/words/word.h"
#include "screens/windows/city/list.h"
#include "tests/screens/player.h"

namespace {

struct Outside : testing::Test {
    Outside() {
        use_data(Data::load("data"));
        setenv("TARVELIA_FILES", folder.path.c_str(), 1);
    }
    ~Outside() override { unsetenv("TARVELIA_FILES"); }

    TemporaryFolder folder;
    dev::Stage stage{session_app()};

    std::string file(const char* name) const { return folder.path + "/" + name; }
    std::string dump() { return dev::dump(session_app(), stage.player().screen); }
    bool tells(const std::string& text) { return dump().find(text) != std::string::npos; }
};

TEST_F(Outside, buttons_are_known_by_their_words) {
    stage.alone({"race=humans"}).wait(1);
    EXPECT_TRUE(tells(R"("kind":"button","text":"Отчёты")")) << dump();
    EXPECT_TRUE(tells(R"("screen":"city","window":"")"));
    EXPECT_TRUE(tells(R"("city":{")")) << "buildings";
    stage.player().windows().open(window::building, BuildingId("farm"));
    stage.player().wait(1);
    EXPECT_FALSE(tells(R"("window":"")"));
}

TEST_F(Outside, places_are_pixels_of_the_window) {
    App& app = session_app();
    app.window.resize(2400, 1080);
    dev::Player& player = stage.alone({"race=humans"});
    player.wait(1);
    EXPECT_TRUE(tells(R"_("win":"(2400, 1080)")_"));
    const Vec2 middle = player.seen("reports")->all<Button>().front()->on_canvas().center() * 1.2;
    EXPECT_TRUE(tells(text::filled(R"("text":"Отчёты","layer":2,"x":%d,"y":%d)", static_cast<int>(middle.x),
                                   static_cast<int>(middle.y))))
        << dump();
    app.window.resize(800, 450);
}

TEST_F(Outside, wishes_are_obeyed_once) {
    dev::Player& player = stage.alone({"race=humans"});
    const dev::Outside outside(session_app(), player.screen);
    files::replace(file("qa_focus"), "40,50,0.7\n");
    files::replace(file("ui_dump_req"), "");
    files::replace(file("ui_dump.json"), "old");
    player.wait(2.5);
    EXPECT_FALSE(files::exists(file("qa_focus")) || files::exists(file("ui_dump_req")));
    EXPECT_EQ(player.screen.map_view().camera().zoom, 0.7);
    EXPECT_NE(files::read(file("ui_dump.json")).find(R"("screen":"map")"), std::string::npos);
    EXPECT_TRUE(tells(R"({"id":"home","kind":"home",)"));

    for (const char* const wish : {"1e20,50", "40", "", "40,50,1e20", "40,50,a"}) {
        files::replace(file("qa_focus"), wish);
        player.wait(2.5);
        EXPECT_FALSE(files::exists(file("qa_focus")));
        EXPECT_EQ(player.screen.map_view().camera().zoom, 0.7) << wish;
    }
}

TEST_F(Outside, words_steer_one_start) {
    files::replace(file("dev_args.txt"), " fresh  race=elves\n");
    EXPECT_EQ(dev::words_from_outside(false).text("race"), "elves");
    EXPECT_EQ(dev::words_from_outside(true).text("race"), "elves");
    EXPECT_TRUE(dev::words_from_outside(true).empty());
}

/// A folder under the name of a file cannot be read, whoever tries.
TEST_F(Outside, what_nobody_can_read_is_told_of_and_stops_nothing_else) {
    std::vector<std::string> log;
    logs::set_sink([&log](logs::Level level, std::string_view line) {
        if (level != logs::Level::info) log.emplace_back(line);
    });
    files::make_folders(file("dev_args.txt"));
    EXPECT_TRUE(dev::play_alone(dev::words_from_outside(true)));
    ASSERT_EQ(log.size(), 1u);
    EXPECT_TRUE(log[0].starts_with("dev_args.txt не прочитан: ошибка 21 "));

    dev::Player& player = stage.alone({"race=humans"});
    const dev::Outside outside(session_app(), player.screen);
    files::make_folders(file("qa_focus"));
    log.clear();
    for (int i = 0; i < 3; ++i) {
        files::replace(file("ui_dump_req"), "");
        player.wait(2.5);
        EXPECT_FALSE(files::exists(file("ui_dump_req")));
    }
    logs::set_sink({});
    EXPECT_EQ(log.size(), 1u);
}

}  // namespace
