/*
 * Holds the settings for raising heroes and skill cards, with usable initial values for nearly all
 * of them. HeroRules covers stars and shards by rarity, and CardRules covers slots, upgrades and,
 * through CardSummonRules, the draw. Only the star costs are marked required.
 */
#pragma once

#include "content/battle_caps.h"
#include "content/table.h"

struct RarityRules {
    int stars = 6;

    static constexpr Fields fields{field("stars", &RarityRules::stars)};
};

struct HeroRules {
    ByKind<Rarity, RarityRules> rarity;
    // A rarity with 6 stars needs five costs. In {10, 20, 40}, going from 3 stars to 4 reads index
    // 2 and costs 40.
    EachKind<Rarity, std::vector<int>> star_cost;  ///< shards from 1 star to 2, and so on
    int unlock_shards = 10;
    int dup_shards = 10;
    int personal_star = 3;
    double star_bonus = 0.02;
    BattleCaps caps;

    static constexpr Fields fields{field("rarity", &HeroRules::rarity),
                                   field("star_cost", &HeroRules::star_cost, required),
                                   field("unlock_shards", &HeroRules::unlock_shards),
                                   field("dup_shards", &HeroRules::dup_shards),
                                   field("personal_star", &HeroRules::personal_star),
                                   field("star_bonus", &HeroRules::star_bonus),
                                   field("caps", &HeroRules::caps)};
};

struct CardSummonRules {
    // The three rates add up to 1, so raising one means lowering another.
    std::array<double, 3> rates{0.7, 0.25, 0.05};  ///< common, rare, epic
    int pity = 10;                                 ///< every tenth card, say, is rare or better

    static constexpr Fields fields{field("rates", &CardSummonRules::rates),
                                   field("pity", &CardSummonRules::pity)};
};

struct CardRules {
    std::array<int, 2> slot_levels{5, 20};
    // Runs parallel to upgrade_mana: the first upgrade takes 10 shards and 500 mana, the last 80
    // and 10000.
    std::array<int, 4> upgrade_shards{10, 20, 40, 80};
    std::array<double, 4> upgrade_mana{500, 1500, 4000, 10000};
    int dup_shards = 10;
    int second_slots = 2;
    CardSummonRules summon;
    double falloff_floor = 0.5;

    static constexpr Fields fields{
        field("slot_levels", &CardRules::slot_levels),    field("upgrade_shards", &CardRules::upgrade_shards),
        field("upgrade_mana", &CardRules::upgrade_mana),  field("dup_shards", &CardRules::dup_shards),
        field("second_slots", &CardRules::second_slots),  field("summon", &CardRules::summon),
        field("falloff_floor", &CardRules::falloff_floor)};
};
