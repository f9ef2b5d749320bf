#pragma once

#include <algorithm>

#include "content/kinds.h"

/// What players know of an object before they have explored its place.
enum class InFog : std::uint8_t {
    hidden,
    known,  ///< it is there for whoever asks, but not drawn
    shown,
};

/// What all objects of a kind have in common. Each member is a question, which the table below answers for
/// every kind.
struct ObjectTraits {
    // In cells.
    double clearing;    ///< the open ground that forests leave around it
    double radius;      ///< by which it stands in the way of marches, where the tables name none
    double fight_ring;  ///< from its middle to those who fight it

    double size;      ///< as it is drawn, in map pixels
    LossKind losses;  ///< of those who fight it
    InFog in_fog;

    bool blocks;            ///< marches walk around it
    bool keeps_off_cities;  ///< it never stands on the free ground around them
    bool is_live;           ///< where one is gone others come: maps keep their number
    bool is_gathered;       ///< armies carry away what it holds
    bool is_city;           ///< of a player or of nobody
    bool is_stronghold;     ///< an alliance builds it, and owns the land around it
    bool takes_rallies;     ///< armies of several players go against it
    bool has_walls;         ///< they help those who defend it
    bool fights_close;      ///< a fight there draws closer together when a player's city is near
    bool fights_aside;      ///< and on a side of it where it hides no other picture
    bool is_small;          ///< it has no sign where a whole large kingdom is seen
    bool has_badge;         ///< its level stands beside it, and no name below
    bool has_houses;        ///< scenery and soldiers keep farther away from it
};

#pragma GCC diagnostic push
#pragma GCC diagnostic error "-Wmissing-field-initializers"
constexpr ObjectTraits traits_in_table(ObjectKind kind) {
    using enum ObjectKind;
    using enum LossKind;
    using enum InFog;
    constexpr bool X = true, _ = false;
    // clang-format off
    switch (kind) {
    //                   clearing
    //                   |    radius
    //                   |    |    fight_ring
    //                   |    |    |    size
    //                   |    |    |    |    losses
    //                   |    |    |    |    |        in_fog
    //                   |    |    |    |    |        |       blocks
    //                   |    |    |    |    |        |       |  keeps_off_cities
    //                   |    |    |    |    |        |       |  |  is_live
    //                   |    |    |    |    |        |       |  |  |  is_gathered
    //                   |    |    |    |    |        |       |  |  |  |  is_city
    //                   |    |    |    |    |        |       |  |  |  |  |  is_stronghold
    //                   |    |    |    |    |        |       |  |  |  |  |  |  takes_rallies
    //                   |    |    |    |    |        |       |  |  |  |  |  |  |  has_walls
    //                   |    |    |    |    |        |       |  |  |  |  |  |  |  |  fights_close
    //                   |    |    |    |    |        |       |  |  |  |  |  |  |  |  |  fights_aside
    //                   |    |    |    |    |        |       |  |  |  |  |  |  |  |  |  |  is_small
    //                   |    |    |    |    |        |       |  |  |  |  |  |  |  |  |  |  |  has_badge
    //                   |    |    |    |    |        |       |  |  |  |  |  |  |  |  |  |  |  |  has_houses
    case camp:   return {3.5, 1.5, 2.7, 150, pve,     hidden, X, X, X, _, _, _, _, _, X, X, X, X, _};
    case roam:   return {3.5, 1.5, 2.3, 110, pve,     hidden, _, X, _, _, _, _, _, _, _, _, _, _, _};
    case mana:   return {3.5, 1.5, 2.5, 130, field,   hidden, X, X, X, X, _, _, _, _, X, X, X, X, _};
    case node:   return {3.5, 1.5, 2.4, 120, field,   hidden, X, X, X, X, _, _, _, _, X, X, X, X, _};
    case ruins:  return {3.5, 1.5, 2.4, 120, field,   hidden, X, X, X, _, _, _, _, _, X, X, X, _, _};
    case ai:     return {6,   3.4, 3.4, 220, field,   known,  X, _, _, _, X, _, _, X, _, X, _, _, X};
    case boss:   return {4,   2.5, 3.5, 230, field,   known,  X, X, _, _, _, _, X, _, _, X, _, _, _};
    case player: return {6,   4,   3.3, 210, assault, shown,  X, _, _, _, X, _, _, X, _, _, _, _, X};
    case flag:   return {3.5, 1.2, 2.5, 130, assault, shown,  X, _, _, _, _, X, X, X, _, _, _, _, _};
    case afort:  return {3.5, 2.5, 3.7, 270, assault, shown,  X, _, _, _, _, X, X, X, _, _, _, _, X};
    case gate:   return {5,   1.5, 3.6, 300, half,    shown,  _, _, _, _, _, _, X, _, _, X, _, _, _};
    case holy:   return {5,   2.5, 3.5, 230, half,    shown,  X, _, _, _, _, _, X, _, _, X, _, _, _};
    case shrine: return {3.5, 2.5, 3.5, 230, half,    shown,  X, _, _, _, _, _, X, _, _, _, _, _, _};
    case fort:   return {3.5, 2.5, 3.7, 250, assault, shown,  X, _, _, _, _, _, _, X, _, _, _, _, X};
    case march:  return {3.5, 1.5, 2.6, 110, field,   hidden, _, _, _, _, _, _, _, _, _, _, _, _, _};
    case plot:   return {3.5, 1.5, 2.7, 120, field,   hidden, _, _, _, _, _, _, _, _, _, X, _, _, _};
    }
    // clang-format on
    return {};
}
#pragma GCC diagnostic pop

inline constexpr auto OBJECT_TRAITS = [] {
    std::array<ObjectTraits, names_of<ObjectKind>.size()> rows{};
    for (std::size_t i = 0; i < rows.size(); ++i) rows[i] = traits_in_table(static_cast<ObjectKind>(i));
    return rows;
}();
static_assert(traits_in_table(static_cast<ObjectKind>(OBJECT_TRAITS.size())).size == 0,
              "Each kind has a name.");

constexpr const ObjectTraits& traits_of(ObjectKind kind) {
    return OBJECT_TRAITS[static_cast<std::size_t>(kind)];
}

/// The kinds for which that holds, in their order.
template <bool ObjectTraits::*TRAIT>
inline constexpr auto kinds_with = [] {
    std::array<ObjectKind, std::ranges::count(OBJECT_TRAITS, true, TRAIT)> kinds{};
    std::size_t count = 0;
    for (std::size_t i = 0; i < OBJECT_TRAITS.size(); ++i)
        if (OBJECT_TRAITS[i].*TRAIT) kinds[count++] = static_cast<ObjectKind>(i);
    return kinds;
}();
