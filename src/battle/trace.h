#pragma once

#include "battle/state.h"

// Writes the log and the frames of a battle. A quick battle keeps neither; callers ask before they make
// texts.
namespace battle {

inline bool traced(const BattleState& st) { return !st.quick; }

/// A share as the log tells it.
constexpr int percent(double share) { return math::to_int(math::round(share * 100)); }

/// Adds an event of this second; the caller fills what only its kind has.
BattleEvent& add_event(BattleState& st, SideKey side, BattleEventKind kind, std::string who, std::string name,
                       double value, bool heal, std::string text);

/// The troops that points of this second killed on a side: their part of all that reached it.
int kills_of(const BattleSide& victim, double points);

/// Tells the events of this second how many they killed, where their kind counts that.
void count_kills(BattleState& st);

/// Sums up the crits of a side in this second.
void sum_up_crits(BattleState& st, SideKey side);

void add_frame(BattleState& st);

}  // namespace battle
