#pragma once

#include <string>
#include <string_view>

#include "game/state.h"

struct Hero;

// What the windows about heroes say in words.

namespace hero_texts {

/// With a decimal comma, and one digit after it at most.
std::string number(double value);

/// A skill's description in one line.
std::string skill_short(std::string_view description);
/// "награда за главу 1; знаки и герой целиком — …"
std::string where(const Hero& hero);
/// Why a skill may reach others than it says; "" when it reaches whom it says.
std::string area_note(const Hero& hero);

/// How a command has ended, said beside the hero whose name needs no mention there.
std::string note(std::string text, std::string_view name);

/// What awaits the player at a hero; "" when nothing does.
struct Growth {
    std::string text;
    bool ready = false;  ///< he can do it now
};
Growth growth(const GameState& game, HeroId hero);

}  // namespace hero_texts
