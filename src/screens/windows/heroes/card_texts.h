#pragma once

#include <string>

#include "game/state.h"

struct SkillCard;

// What cards do, in words.

namespace card_texts {

/// What sets a card off, at a level: "шанс 7,5 % при обычном ударе".
std::string type_text(const SkillCard& card, int level);
/// Whom it reaches.
std::string form_text(const SkillCard& card);
/// That a hero starts with more rage than counts; "" when he doesn't.
std::string cap_text(const GameState& game, HeroId hero);

/// For a search that knows neither case nor "ё".
std::string search_form(std::string_view text);

}  // namespace card_texts
