#pragma once

#include <array>

#include "content/data.h"
#include "content/game.h"

/// Kinds of map objects that stand in the way of marches, and how wide they are in cells.
namespace obstacles {

inline constexpr std::array KINDS{ObjectKind::camp,  ObjectKind::boss,  ObjectKind::mana,
                                  ObjectKind::node,  ObjectKind::ruins, ObjectKind::shrine,
                                  ObjectKind::holy,  ObjectKind::flag,  ObjectKind::fort,
                                  ObjectKind::afort, ObjectKind::ai,    ObjectKind::player};

constexpr bool is_kind(ObjectKind kind) {
    for (const ObjectKind known : KINDS)
        if (kind == known) return true;
    return false;
}

/// The radius that applies where the tables name none.
constexpr double default_radius(ObjectKind kind) {
    switch (kind) {
        case ObjectKind::boss:
        case ObjectKind::shrine:
        case ObjectKind::holy:
        case ObjectKind::fort:
        case ObjectKind::afort:
            return 2.5;
        case ObjectKind::flag:
            return 1.2;
        case ObjectKind::ai:
            return 3.4;
        case ObjectKind::player:
            return 4;
        default:
            return 1.5;
    }
}

/// What placement keeps clear for an object of that kind.
inline double nav_r(ObjectKind kind, const GameTable& game = data().game) {
    return game.nav.r[kind].value_or(default_radius(kind));
}

/// What the navigation grid closes to marches. Cities have a value of their own in the tables.
inline double r_of(ObjectKind kind, const GameTable& game = data().game) {
    const double usual = kind == ObjectKind::player ? game.kingdom.city_avoid_r : default_radius(kind);
    return game.nav.r[kind].value_or(usual);
}

}  // namespace obstacles
