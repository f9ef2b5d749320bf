/*
 * Lists the kinds of deeds that are counted, with their text names, and works out the counter for
 * a camp level or a gathered resource. Both calculations add an offset to a first enumerator, so
 * the order within the camp and gathering groups is part of the contract, and so is the order of
 * the names.
 */
#pragma once

#include <array>
#include <optional>

#include "content/kinds.h"

/// What a player's deeds are counted as. Quests, the day's tasks and the ruler's card read the counts.
enum class Counter : std::uint8_t {
    collect,  ///< harvests of buildings
    builds,
    trained,
    healed,
    research,
    wins,
    raids,    ///< on computers' cities
    defends,  ///< of one's own city
    scout,
    scout_city,
    ruins,
    rallies,
    pvp_wins,
    field_wins,
    helps,
    flags,
    killed,
    dead,
    kp,  ///< points for killed soldiers
    gathered_any,
    // These five must stand together and in the order of Resource, since gathered_of reaches them
    // by adding the resource's number to this one.
    gathered_food,
    gathered_wood,
    gathered_stone,
    gathered_gold,
    gathered_mana,
    camps_all,  ///< nobody counts it: the sum of levels 1 to 3
    // The six levels must stay in a row from here on, since camps_of counts forward from this one.
    camps_1,
    camps_2,
    camps_3,
    camps_4,
    camps_5,
    camps_6,
};
// Names belong to enumerators by position, so a new counter needs its name at the same place here.
// A name left out in the middle would shift the ones after it, and the array's size is deduced, so
// the compiler would not object.
template <>
inline constexpr auto names_of<Counter> = std::array{"collect",
                                                     "builds",
                                                     "trained",
                                                     "healed",
                                                     "research",
                                                     "wins",
                                                     "raids",
                                                     "defends",
                                                     "scout",
                                                     "scout_city",
                                                     "ruins",
                                                     "rallies",
                                                     "pvp_wins",
                                                     "field_wins",
                                                     "helps",
                                                     "flags",
                                                     "killed",
                                                     "dead",
                                                     "kp",
                                                     "gathered_any",
                                                     "gathered_food",
                                                     "gathered_wood",
                                                     "gathered_stone",
                                                     "gathered_gold",
                                                     "gathered_mana",
                                                     "camps_all",
                                                     "camps_1",
                                                     "camps_2",
                                                     "camps_3",
                                                     "camps_4",
                                                     "camps_5",
                                                     "camps_6"};

/// Beaten camps of a level, from 1 to 6.
constexpr Counter camps_of(int level) {
    // Level 1 gives camps_1 itself and level 4 moves three further to camps_4. The level is not
    // tested: 0 would give camps_all, and 7 a value without a name.
    return static_cast<Counter>(static_cast<int>(Counter::camps_1) + level - 1);
}
/// What was gathered of a resource, or of all.
constexpr Counter gathered_of(std::optional<Resource> res) {
    // A resource with the number 2 leads to gathered_stone, two after gathered_food. No resource
    // at all means the total.
    return res ? static_cast<Counter>(static_cast<int>(Counter::gathered_food) + static_cast<int>(*res))
               : Counter::gathered_any;
}
