#pragma once

#include "game/march/march.h"
#include "game/state.h"

/// Squads that the player puts together before he sends them. Each has a count for every kind of soldiers
/// that he can choose, also where that is 0.
struct Composition {
    std::vector<Squad> squads;
    std::size_t at = 0;          ///< the squad that he is changing
    std::vector<Squad> offered;  ///< as they were before he has chosen anything

    Squad& squad() { return squads[at]; }
    const Squad& squad() const { return squads[at]; }
};

namespace rules {

/// Squads filled one after the other with whom the city has, each under a free hero.
Composition compose(const GameState& state, std::size_t squads = 1);
/// Offers heroes and soldiers who have come home since, and lets go whom the city no longer has, or the hero
/// cannot lead.
void recompose(const GameState& state, Composition& composition);

/// The soldiers of a kind that are in the city and in no other squad.
double soldiers_left(const GameState& state, const Composition& composition, Troop troop);
/// How many of them could be chosen, as long as the other kinds stay as they are.
double soldiers_allowed(const GameState& state, const Composition& composition, Troop troop);

void choose_soldiers(const GameState& state, Composition& composition, Troop troop, double count);
/// As many as the hero leads, the best ones first.
void choose_most(const GameState& state, Composition& composition);
void choose_none(Composition& composition);
/// Takes over a preset. Nothing when that is empty, else whether it was cut.
std::optional<bool> choose_preset(const GameState& state, Composition& composition, int place);

/// The squads without those whom nobody has chosen, ready to be sent.
std::vector<Squad> chosen_squads(const Composition& composition);

}  // namespace rules
