#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/state.h"

/// What a player does in a game of his own, line by line. The first one names his people and the number of
/// his land, on a `calm` one no bands walk about, which armies meet only while the game ticks; each other one
/// has a day, a time, an action's name and its arguments as a client sends them:
///
///     humans 4711 calm
///     0 00:00     start_upgrade ["farm"]
///     0 00:05:30  send_march [camp, {"infantry:1": 200}, "edgar", "attack"]
///     1 08:00
///
/// A bare word in the arguments stands for the nearest object of that kind that is there: `camp`, `ruins`; or
/// for one of its sort: `goblin_2`, `gold`. A line without an action only lets time pass. "#" begins a
/// remark.
struct Script {
    struct Line {
        std::int64_t at = 0;  ///< seconds since the game began
        std::string action, arguments;
    };

    Race race = Race::none;
    std::int64_t seed = 0;
    bool is_calm = false;
    std::vector<Line> lines;

    /// Throws a `std::runtime_error` that names the line in which something is wrong.
    static Script parse(std::string_view text);
};

/// An action's arguments with the ids of those nearest objects in place of the bare words. Throws when the
/// map has none.
std::string with_targets(const GameState& state, std::string_view arguments);

/// Plays a script, and tells all that the player would read. `tools/play_script` does so with a file.
class ScriptedGame {
  public:
    using Tell = std::function<void(const std::string& line)>;

    struct Habits {
        bool ticks_every_second = false;  ///< otherwise time passes in one go
        std::string save_path;            ///< the game is saved there and loaded again before each line
    };

    ScriptedGame(Script script, Habits habits, Tell tell);
    ~ScriptedGame();

    /// Answers a digest of how the game stands at the end.
    std::string play();

  private:
    void begin();
    void listen();
    void wait_until(std::int64_t at);
    void reload();
    void obey(const Script::Line& line);
    void tell_armies() const;
    void say(const std::string& text) const;

    const Script script_;
    const Habits habits_;
    const Tell tell_;
    GameClock clock_;
    std::unique_ptr<GameState> state_;
    std::vector<Connection> heard_;
};
