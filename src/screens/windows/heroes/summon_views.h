#pragma once

#include "screens/windows/heroes/draws.h"

// What the window "Призыв героев" is made of.

enum class SummonTab : std::uint8_t { heroes, skills };

/// What the player looks at there; he finds it again when he comes back.
struct SummonChoice {
    SummonTab tab = SummonTab::heroes;
    Chest chest = Chest::gold;
    bool odds = false;  ///< instead of the chest
};
inline SummonChoice& summon_choice(Body& body) { return body.remember<SummonChoice>("summon_choice"); }

// What was drawn, in a line.
std::string drawn_text(const GameState& game, const std::vector<SummonRow>& rows);
std::string drawn_text(const GameState& game, const std::vector<CardRow>& rows);

/// What chests have held.
std::unique_ptr<Control> summon_result(const GameState& game, const Draws<SummonRow>& draws);
std::unique_ptr<Control> odds_card(Body& body, SummonChoice& choice);
std::unique_ptr<Control> skill_hall(Body& body);
