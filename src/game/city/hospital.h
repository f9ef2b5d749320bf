#pragma once

#include "game/events.h"
#include "game/state.h"

// What becomes of soldiers who were hurt in a fight.

/// The losses of a fight, by what becomes of them. Only counts above 0 stand here.
struct LossSplit {
    Army light;      ///< back in the ranks at once
    Army heavy;      ///< all others: `dead_rule` and `wounded`
    Army dead_rule;  ///< die whatever the hospital can do
    Army wounded;    ///< need a bed
};

namespace rules {

int hospital_capacity(const GameState& state);
/// Beds taken: by the wounded, and by those who are being healed.
std::int64_t hosp_used(const GameState& state);
/// Whether new wounded will soon find no bed.
bool hosp_full(const GameState& state);

Resources heal_cost(const GameState& state, const Army& part);
/// The same share of all wounded, as large as the stock pays for.
Army heal_part(const GameState& state);
/// Heals that share.
bool start_heal(GameState& state);
void offer_healing(const GameState& state, NextEvent& next);

/// Whether the player still counts as a newcomer, whose wounded never die for want of a bed.
bool rookie_guard(const GameState& state);

/// `spared`: the share of those who would die that the army's hero saves.
LossSplit loss_split(const Army& lost, LossKind kind, double spared = 0);
/// Notes in a report what the split was.
void loss_fields(Report& report, const LossSplit& split, LossKind kind);

/// Puts wounded to bed. Answers those who died for want of one; those who went home instead stand in
/// `last_back_city`.
Army add_wounded(GameState& state, const Army& wounded, LossKind kind);

}  // namespace rules
