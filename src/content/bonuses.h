#pragma once

#include "content/kinds.h"

/// Everything that races, research, talents, heroes, holy sites and alliances can make better, under one name
/// each. The troops' own values stand first, in the order of the troop types.
enum class Bonus : std::uint8_t {
    infantry_atk,
    cavalry_atk,
    archer_atk,
    mage_atk,
    flying_atk,
    siege_atk,
    infantry_def,
    cavalry_def,
    archer_def,
    mage_def,
    flying_def,
    siege_def,
    infantry_hp,
    cavalry_hp,
    archer_hp,
    mage_hp,
    flying_hp,
    siege_hp,
    all_atk,
    all_def,
    all_hp,
    city_atk,
    city_def,
    wall_hp,
    siege_vs_wall,
    skill_dmg,
    rage_start,
    food_prod,
    wood_prod,
    stone_prod,
    gold_prod,
    build_speed,
    train_speed,
    troop_cost,
    hospital,
    wounded,
    march_speed,
    capacity,
    load,
    gather,
    loot,
    scout_radius,
    tier,
    tax_cut,  ///< of markets
};
template <>
inline constexpr auto names_of<Bonus> =
    std::array{"infantry_atk",  "cavalry_atk", "archer_atk",  "mage_atk",   "flying_atk", "siege_atk",
               "infantry_def",  "cavalry_def", "archer_def",  "mage_def",   "flying_def", "siege_def",
               "infantry_hp",   "cavalry_hp",  "archer_hp",   "mage_hp",    "flying_hp",  "siege_hp",
               "all_atk",       "all_def",     "all_hp",      "city_atk",   "city_def",   "wall_hp",
               "siege_vs_wall", "skill_dmg",   "rage_start",  "food_prod",  "wood_prod",  "stone_prod",
               "gold_prod",     "build_speed", "train_speed", "troop_cost", "hospital",   "wounded",
               "march_speed",   "capacity",    "load",        "gather",     "loot",       "scout_radius",
               "tier",          "tax_cut"};

constexpr Bonus bonus_after(Bonus first, std::size_t place) {
    return static_cast<Bonus>(static_cast<std::size_t>(first) + place);
}
constexpr Bonus atk_bonus(TroopType type) {
    return bonus_after(Bonus::infantry_atk, static_cast<std::size_t>(type));
}
constexpr Bonus def_bonus(TroopType type) {
    return bonus_after(Bonus::infantry_def, static_cast<std::size_t>(type));
}
constexpr Bonus hp_bonus(TroopType type) {
    return bonus_after(Bonus::infantry_hp, static_cast<std::size_t>(type));
}
/// Of what the city's own buildings make, so not of mana.
constexpr Bonus production_bonus(Resource res) {
    return bonus_after(Bonus::food_prod, static_cast<std::size_t>(res));
}

/// Shares by bonus, 0.05 for 5 %, in the order in which players see them.
using Bonuses = OrderedMap<Bonus, double>;
