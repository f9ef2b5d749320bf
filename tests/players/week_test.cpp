#include <gtest/gtest.h>

#include <algorithm>

#include "base/files.h"
#include "content/data.h"
#include "players/script.h"

namespace {

struct Week {
    std::vector<std::string> told;
    std::string digest;

    bool tells(std::string_view text) const {
        return std::ranges::any_of(told,
                                   [&](const std::string& line) { return line.find(text) != line.npos; });
    }
};

/// A player's first week: he builds, hunts and gathers, loses a battle, and his city burns.
Week play(const ScriptedGame::Habits& habits) {
    Week week;
    ScriptedGame game(Script::parse(files::read("tests/players/week.txt")), habits,
                      [&](const std::string& line) { week.told.push_back(line); });
    week.digest = game.play();
    return week;
}

}  // namespace

TEST(Week, ends_alike_however_time_passes) {
    use_data(Data::load("data"));
    const Week week = play({});
    for (const char* const text : {"Победа: ", "Поражение: ", "Город ограблен: ", "горит"})
        EXPECT_TRUE(week.tells(text)) << text;
    EXPECT_EQ(play({.ticks_every_second = true}).digest, week.digest);
    EXPECT_EQ(play({.save_path = testing::TempDir() + "week.json"}).digest, week.digest);
}
