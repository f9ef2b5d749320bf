#pragma once

#include <algorithm>

#include "content/effects.h"
#include "content/ids.h"

enum class CardType : std::uint8_t { passive, every, below, chance, after_skill };
template <>
inline constexpr auto names_of<CardType> = std::array{"passive", "every", "below", "chance", "after_skill"};

/// The first eight belong to passive cards, the others to those that act during a battle.
enum class CardKind : std::uint8_t {
    atk,
    rage_start,
    banner,
    breach,
    skill_crit,
    forge,
    march_speed,
    load,
    burst,
    heal,
    shield,
    frost,
    rage,
    rage_regen,
};
template <>
inline constexpr auto names_of<CardKind> =
    std::array{"atk",  "rage_start", "banner", "breach", "skill_crit", "forge", "march_speed",
               "load", "burst",      "heal",   "shield", "frost",      "rage",  "rage_regen"};

constexpr bool is_passive(CardKind kind) { return kind <= CardKind::load; }

enum class CardTrigger : std::uint8_t { strike, hit_taken };
template <>
inline constexpr auto names_of<CardTrigger> = std::array{"", "hit_taken"};

/// A value that grows evenly from card level 1 to level 5. The file has one number for both, or two.
struct CardValue {
    double first = 0, last = 0;

    constexpr double at(int level) const {
        return first + (last - first) * (std::clamp(level, 1, 5) - 1) / 4;
    }
    bool read_json(json::Reader& in);
};

struct CardEffect {
    CardKind kind = CardKind::atk;
    double lv1 = 0;
    std::optional<double> lv5;
    double mult = 1.5;       ///< skill_crit
    double atk = -0.08;      ///< frost
    std::optional<int> dur;  ///< seconds; 3 for shield and 5 for frost when absent

    constexpr CardValue value() const { return {lv1, lv5.value_or(lv1)}; }

    static constexpr Fields fields{field("kind", &CardEffect::kind, required),
                                   field("lv1", &CardEffect::lv1),
                                   field("lv5", &CardEffect::lv5),
                                   field("mult", &CardEffect::mult),
                                   field("atk", &CardEffect::atk),
                                   field("dur", &CardEffect::dur)};
};

struct SkillCard {
    CardId id;
    std::string name;
    Rarity rarity = Rarity::common;
    Race race = Race::none;  ///< none: every race draws it
    Id fam;                  ///< of a family only the strongest card acts in a squad
    CardType type = CardType::passive;
    CardEffect effect;
    CardValue chance;
    int every = 0;
    double below = 0;
    CardTrigger on = CardTrigger::strike;
    std::optional<Aim> target;
    std::string text;  ///< "{v}" is the value, "{c}" the chance

    static constexpr Fields fields{field("id", &SkillCard::id, required),
                                   field("name", &SkillCard::name, required),
                                   field("rarity", &SkillCard::rarity, required),
                                   field("race", &SkillCard::race),
                                   field("fam", &SkillCard::fam, required),
                                   field("type", &SkillCard::type, required),
                                   field("effect", &SkillCard::effect, required),
                                   field("chance", &SkillCard::chance),
                                   field("every", &SkillCard::every),
                                   field("below", &SkillCard::below),
                                   field("on", &SkillCard::on),
                                   field("target", &SkillCard::target),
                                   field("text", &SkillCard::text, required)};
};

struct SkillTable {
    Table<SkillCard> cards;

    static constexpr Fields fields{field("cards", &SkillTable::cards, required)};
};

extern template bool json::read(json::Reader&, SkillTable&);
