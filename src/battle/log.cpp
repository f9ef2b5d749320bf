/*
 * Holds one constant table with what sets the kinds of battle events apart: their sign above the
 * fight, their wording in the key moment and their weight there. row_of finds a row by using the
 * kind as an index, which works only because the order of the rows is checked while compiling.
 */
#include "battle/log.h"

#include "base/format.h"
#include "battle/battle_sim.h"

namespace {

std::string worth(const BattleEvent& event, const char* healed) {
    // The inner brackets join the space to the number first; without them it would be added to a
    // char pointer and shift it by 32 places.
    return (event.heal ? healed : "урон") + (' ' + BattleSim::fmt(event.value));
}

// A row has to say all that has no default.
#pragma GCC diagnostic push
#pragma GCC diagnostic error "-Wmissing-field-initializers"

constexpr std::array<BattleEventRow, names_of<BattleEventKind>.size()> ROWS{{
    {.kind = BattleEventKind::skill,
     .is_deed = true,
     .is_cast = true,
     .counts_killed = true,
     .sign = [](const BattleEvent& event) { return event.name; },
     .in_short =
         [](const BattleEvent& event) {
             return text::filled("сработало умение «%s» героя %s (%s)", event.name, event.who,
                                 worth(event, "в строй вернулись"));
         }},
    {.kind = BattleEventKind::art,
     .is_deed = true,
     .counts_killed = false,  // it knows them at once
     .sign = [](const BattleEvent& event) { return text::filled("Артефакт «%s»", event.name); },
     .in_short =
         [](const BattleEvent& event) {
             return text::filled("артефакт «%s» (%s)", event.name, worth(event, "в строй"));
         }},
    {.kind = BattleEventKind::boss,
     .is_deed = true,
     .counts_killed = false,
     .sign = [](const BattleEvent& event) { return event.name; },
     .turns_from = 0,
     .in_short = [](const BattleEvent& event) { return text::filled("%s: «%s»", event.who, event.name); }},
    {.kind = BattleEventKind::join,
     .is_deed = false,
     .counts_killed = false,
     .sign = [](const BattleEvent&) -> std::string { return "Подмога!"; },
     .has_number = false,
     .turns_from = 0,
     .weight = 2,
     .in_short =
         [](const BattleEvent& event) {
             return text::filled("подошла подмога (%s, +%d бойцов)", event.who, math::to_int(event.value));
         }},
    {.kind = BattleEventKind::retreat,
     .is_deed = false,
     .counts_killed = false,
     .sign = nullptr,
     .in_short = [](const BattleEvent& event) { return event.text; }},
}};
#pragma GCC diagnostic pop

// The array's size comes from the names of the kinds, so a kind named without a row leaves a last
// row whose kind is zero, which reads as skill, and the check fails.
constexpr bool are_in_order() {
    for (std::size_t i = 0; i < ROWS.size(); ++i)
        if (ROWS[i].kind != static_cast<BattleEventKind>(i)) return false;
    return true;
}
static_assert(are_in_order(), "Each kind of event has a row, in the order of the kinds.");

}  // namespace

// No bounds are checked, so the kind must be one of the named ones. The row lives as long as the
// program.
const BattleEventRow& row_of(BattleEventKind kind) { return ROWS[static_cast<std::size_t>(kind)]; }
