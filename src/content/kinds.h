#pragma once

#include <array>
#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "base/id.h"
#include "base/ordered_map.h"
#include "base/record.h"

// The kinds that are fixed for good, and the small values made of them. Their order is the one in which
// players see them.

enum class Race : std::uint8_t { none, humans, elves, dwarves, orcs };
template <>
inline constexpr auto names_of<Race> = std::array{"", "humans", "elves", "dwarves", "orcs"};

enum class Resource : std::uint8_t { food, wood, stone, gold, mana };
template <>
inline constexpr auto names_of<Resource> = std::array{"food", "wood", "stone", "gold", "mana"};

enum class TroopType : std::uint8_t { infantry, cavalry, archer, mage, flying, siege };
template <>
inline constexpr auto names_of<TroopType> =
    std::array{"infantry", "cavalry", "archer", "mage", "flying", "siege"};

inline constexpr std::array RACE_KEYS{Race::humans, Race::elves, Race::dwarves, Race::orcs};
inline constexpr std::array RES_KEYS{Resource::food, Resource::wood, Resource::stone, Resource::gold,
                                     Resource::mana};
inline constexpr std::array TROOP_TYPES{TroopType::infantry, TroopType::cavalry, TroopType::archer,
                                        TroopType::mage,     TroopType::flying,  TroopType::siege};
inline constexpr int TIERS = 3;

enum class Rarity : std::uint8_t { common, rare, epic, legendary };
template <>
inline constexpr auto names_of<Rarity> = std::array{"common", "rare", "epic", "legendary"};

/// Speedups come in three sizes; their names are their minutes.
enum class Speedup : std::uint8_t { min_5, min_15, min_60 };
template <>
inline constexpr auto names_of<Speedup> = std::array{"5", "15", "60"};

constexpr int minutes_of(Speedup size) { return std::array{5, 15, 60}[static_cast<std::size_t>(size)]; }

/// What stands on a kingdom's map, or moves over it.
enum class ObjectKind : std::uint8_t {
    camp,
    roam,
    mana,
    node,
    ruins,
    ai,
    boss,
    player,
    flag,
    afort,
    gate,
    holy,
    shrine,
    fort,
    march,
    plot,  ///< the place of a player's city that stands on another map
};
template <>
inline constexpr auto names_of<ObjectKind> =
    std::array{"camp", "roam",  "mana", "node", "ruins",  "ai",   "boss",  "player",
               "flag", "afort", "gate", "holy", "shrine", "fort", "march", "plot"};

/// The barriers of a kingdom, from the outer one to the throne.
enum class GateKind : std::uint8_t { pass1, bridge2, throne };
template <>
inline constexpr auto names_of<GateKind> = std::array{"pass1", "bridge2", "throne"};

enum class HolyKind : std::uint8_t { land, altar };
template <>
inline constexpr auto names_of<HolyKind> = std::array{"land", "altar"};

/// What a fight was about decides how many of the fallen die.
enum class LossKind : std::uint8_t { pve, half, assault, home, field };
template <>
inline constexpr auto names_of<LossKind> = std::array{"pve", "half", "assault", "home", "field"};

template <NamedEnum Kind>
constexpr std::string_view name_of(Kind kind) {
    return names_of<Kind>[static_cast<std::size_t>(kind)];
}

/// The kind of that name, if there is one.
template <NamedEnum Kind>
constexpr std::optional<Kind> kind_named(std::string_view name) {
    for (std::size_t i = 0; i < names_of<Kind>.size(); ++i)
        if (name == names_of<Kind>[i]) return static_cast<Kind>(i);
    return std::nullopt;
}

/// Amounts by resource, in the order in which they were given.
using Resources = OrderedMap<Resource, double>;

/// A kind of soldier: "infantry:2". Armies of monsters may leave out the tier, which then is 1.
struct Troop {
    TroopType type = TroopType::infantry;
    int tier = 1;

    static std::optional<Troop> parse(std::string_view text);
    std::string text() const;

    friend constexpr bool operator==(Troop, Troop) = default;
};

template <>
struct std::hash<Troop> {
    std::size_t operator()(Troop troop) const noexcept {
        return static_cast<std::size_t>(troop.type) * 4 + static_cast<std::size_t>(troop.tier);
    }
};

/// How many soldiers of each kind. Counts are reals: shares of an army are taken without loss.
using Army = OrderedMap<Troop, double>;

double army_size(const Army& army);
