#pragma once

#include "content/data.h"
#include "content/game.h"
#include "content/object_traits.h"

/// Kinds of map objects that stand in the way of marches, and how wide they are in cells.
namespace obstacles {

constexpr bool is_kind(ObjectKind kind) { return traits_of(kind).blocks; }

/// What placement keeps clear for an object of that kind.
inline double nav_r(ObjectKind kind, const GameTable& game = data().game) {
    return game.nav.r[kind].value_or(traits_of(kind).radius);
}

/// What the navigation grid closes to marches. Cities have a value of their own in the tables.
inline double r_of(ObjectKind kind, const GameTable& game = data().game) {
    const double usual = kind == ObjectKind::player ? game.kingdom.city_avoid_r : traits_of(kind).radius;
    return game.nav.r[kind].value_or(usual);
}

}  // namespace obstacles
