#pragma once

#include <span>
#include <string_view>
#include <variant>

#include "net/session.h"
#include "staging/staged.h"

namespace dev {

class Player;

/// A word that was said, among all the others. Its numbers lie within its range.
struct Said {
    const DevWords& all;
    std::string word;

    std::string text() const { return all.text(word); }
    double real() const { return number(text()); }
    /// What another word says, or the usual number where nobody has said it.
    double real(const std::string& other, double usual) const {
        return all.has(other) ? Said{all, other}.real() : usual;
    }
    int whole() const { return static_cast<int>(real()); }
    bool is_on() const { return text() == "1"; }
    std::vector<std::string> list() const { return all.list(word); }
    /// One of several that it says.
    double number(const std::string& text) const;
    std::vector<double> numbers(std::string_view between = ",") const;
};

/// Steers the client from outside: `./run setup=wall_burn resv=100,200 screen=map`.
struct Word {
    std::string_view name;
    std::string_view tells;  ///< what it does, for developers

    /// The numbers it takes. Any other counts as the nearest of them, and what is none as 0.
    struct Range {
        double least = -1e9, most = 1e9;
    };
    Range range = {};

    /// On the way to a kingdom, on a game that nobody has seen yet, or on the client that shows it; the next
    /// word waits until a task is done. One that only says more about another word has none.
    using Act = std::variant<std::monostate, void (*)(SessionRules&, const Said&),
                             void (*)(staging::Staged&, const Said&), void (*)(Player&, const Said&),
                             Task<> (*)(Player&, Said)>;
    Act act = {};

    enum class Needs : std::uint8_t {
        own_game,    ///< one that is never saved
        any_screen,  ///< the same, or what is seen without any game
        others,      ///< one in a kingdom that lives within the program
        any_game,    ///< it only looks: the player's own game goes on, and is saved
        no_game,     ///< it concerns the device
    };
    Needs needs = Needs::own_game;

    constexpr Word(std::string_view name, std::string_view tells, Act act = {}, Needs needs = Needs::own_game)
        : name(name), tells(tells), act(act), needs(needs) {}
    constexpr Word(std::string_view name, std::string_view tells, Range range, Act act = {},
                   Needs needs = Needs::own_game)
        : name(name), tells(tells), range(range), act(act), needs(needs) {}
};

/// All there are, in the order in which they take effect.
std::span<const Word> all_words();
/// What `setup` knows, beside the scenes.
std::vector<std::string_view> moments();

/// Whether they ask for a game without others. Those that say how to come to a kingdom don't.
bool play_alone(const DevWords& words);
/// Whether what they do must never reach the player's save.
bool change_game(const DevWords& words);
/// Whether they are about somebody in a kingdom.
bool need_others(const DevWords& words);
/// Whether newcomers hear the story of their people.
bool tell_story(const DevWords& words);

void act(const DevWords& words, SessionRules& rules);
void act(staging::Staged& staged);
Task<> act(const DevWords& words, Player& player);

}  // namespace dev
