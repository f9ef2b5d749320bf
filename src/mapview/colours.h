#pragma once

#include "content/kinds.h"
#include "engine/colour.h"

// By which colours the player tells apart who owns what.

constexpr Colour race_colour(Race race) {
    switch (race) {
        case Race::humans:
            return Colour::hex("5b8cff");
        case Race::elves:
            return Colour::hex("5fd27a");
        case Race::dwarves:
            return Colour::hex("f0a050");
        case Race::orcs:
            return Colour::hex("ff5a44");
        default:
            return Colour::hex("cccccc");
    }
}

/// Others never take the blue of the player's own alliance.
Colour alliance_colour(Id alliance, Id own);

/// The camps of the war between kingdoms, and whoever belongs to none.
Colour camp_colour(Id camp);

/// The level of a camp, a spring or a node.
Colour badge_colour(ObjectKind kind, Id sub);
inline constexpr Colour CITY_BADGE = Colour::hex("3a5a9a");

namespace side {

inline constexpr Colour OWN = Colour::hex("4fd16a"), ALLY = Colour::hex("5fb2ff"),
                        ENEMY = Colour::hex("e8483a"), STRANGER = Colour::hex("e6c35a");

}  // namespace side
