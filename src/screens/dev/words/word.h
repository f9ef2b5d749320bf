#pragma once

#include <span>
#include <string_view>
#include <variant>

#include "net/session.h"
#include "staging/staged.h"

namespace dev {

class Player;

/// A word that was said, among all the others.
struct Said {
    const DevWords& all;
    std::string word;

    std::string text() const { return all.text(word); }
    double real() const { return all.real(word); }
    int whole() const { return static_cast<int>(real()); }
    bool is_on() const { return text() == "1"; }
    std::vector<std::string> list() const { return all.list(word); }
};

/// Steers the client from outside: `./run setup=wall_burn resv=100,200 screen=map`.
struct Word {
    std::string_view name;
    std::string_view tells;  ///< what it does, for developers

    /// Some words prepare the way to a kingdom, some the game that nobody has seen yet, the others act on the
    /// client that shows it. The next one waits until a task is done. One that only says more about another
    /// word has none.
    using Act = std::variant<std::monostate, void (*)(SessionRules&, const Said&),
                             void (*)(staging::Staged&, const Said&), void (*)(Player&, const Said&),
                             Task<> (*)(Player&, Said)>;
    Act act = {};

    /// Most of them play with a game that is never saved. Those that only look at the player's own leave it
    /// as it is; what concerns the device needs none.
    /// Some are about somebody in a kingdom, which then lives within the program.
    enum class Needs : std::uint8_t { own_game, others, any_game, no_game };
    Needs needs = Needs::own_game;
};

/// All there are, in the order in which they take effect.
std::span<const Word> all_words();

/// Whether they ask for a game without others. Those that say how to come to a kingdom don't.
bool play_alone(const DevWords& words);
/// Whether what they do must never reach the player's save.
bool change_game(const DevWords& words);

/// Whether they are about somebody in a kingdom.
bool need_others(const DevWords& words);

void act(const DevWords& words, SessionRules& rules);
void act(staging::Staged& staged);
Task<> act(const DevWords& words, Player& player);

}  // namespace dev
