#pragma once

#include "content/rewards.h"
#include "content/table.h"

/// What a hero chest gives: a hero of a rarity, shards of one, or plain amounts.
struct Give {
    enum class Kind : std::uint8_t { hero, shards, items };

    Kind kind = Kind::items;
    Rarity rarity = Rarity::common;
    int shards = 0;
    Reward items;

    bool read_json(json::Reader& in);

  private:
    bool read_part(json::Reader& in, std::string_view key);
};

struct Chance {
    double percent = 0;
    Give give;
    static constexpr auto row = std::tuple{&Chance::percent, &Chance::give};
};

/// A sure gift in every tenth chest, say.
struct SilverPity {
    int every = 0;
    Give give;

    static constexpr Fields fields{field("every", &SilverPity::every, required),
                                   field("give", &SilverPity::give, required)};
};

struct SilverChest {
    std::vector<Chance> rates;
    SilverPity pity;
    double free_every_s = 14400;
    int free_stack = 2;

    static constexpr Fields fields{
        field("rates", &SilverChest::rates, required), field("pity", &SilverChest::pity, required),
        field("free_every_s", &SilverChest::free_every_s), field("free_stack", &SilverChest::free_stack)};
};

struct GoldChest {
    std::vector<Chance> rates;
    int pity_epic = 0, pity_legendary = 0;  ///< after so many chests a sure one
    int soft_legendary_from = 0;            ///< from then on each chest makes a legendary hero likelier
    double soft_legendary_step = 0;         ///< in percent

    static constexpr Fields fields{field("rates", &GoldChest::rates, required),
                                   field("pity_epic", &GoldChest::pity_epic, required),
                                   field("pity_legendary", &GoldChest::pity_legendary, required),
                                   field("soft_legendary_from", &GoldChest::soft_legendary_from, required),
                                   field("soft_legendary_step", &GoldChest::soft_legendary_step, required)};
};

struct SummonTable {
    std::vector<int> multi{1, 10};  ///< how many chests can be opened at once
    double new_hero_weight = 2;
    int dup_shards = 10;
    SilverChest silver;
    GoldChest gold;

    static constexpr Fields fields{
        field("multi", &SummonTable::multi), field("new_hero_weight", &SummonTable::new_hero_weight),
        field("dup_shards", &SummonTable::dup_shards), field("silver", &SummonTable::silver, required),
        field("gold", &SummonTable::gold, required)};
};

extern template bool json::read(json::Reader&, SummonTable&);
