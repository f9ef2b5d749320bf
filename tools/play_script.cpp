#include <fmt/core.h>

#include "base/files.h"
#include "content/data.h"
#include "players/script.h"

// Plays a script (src/players/script.h), and prints what its player reads. The digest at the end stays the
// same however time passes.

int main(int count, char** words) try {
    const std::string how = count == 3 ? words[2] : "";
    if (count < 2 || count > 3 || (count == 3 && how != "seconds" && how != "reload")) {
        fmt::print(stderr,
                   "usage: play_script SCRIPT [seconds | reload]\n"
                   "seconds: the game ticks every second, and bands of goblins meet armies\n"
                   "reload:  it is saved and loaded again before each order\n");
        return 2;
    }
    use_data(Data::load("data"));
    const std::string save = how == "reload" ? std::string(words[1]) + ".save" : "";
    ScriptedGame game(Script::parse(files::read(words[1])), {how == "seconds", save},
                      [](const std::string& line) { fmt::print("{}\n", line); });
    fmt::print("{}\n", game.play());
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "play_script: {}\n", error.what());
    return 1;
}
