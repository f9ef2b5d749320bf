#pragma once

#include "battle/state.h"

// What a battle leaves to those who write reports.

struct HeroStats {
    HeroId id;
    std::string name;
    int level = 0;
    bool second = false;
    int squad = 0;

    static constexpr Fields fields{field("id", &HeroStats::id, omit_empty), field("name", &HeroStats::name),
                                   field("level", &HeroStats::level),
                                   field("second", &HeroStats::second, omit_empty),
                                   field("squad", &HeroStats::squad)};
};

struct CardStats {
    CardId id;
    int casts = 0;
    double damage = 0, heal = 0;
    std::string silenced_by;  ///< the hero whose card silenced this one

    static constexpr Fields fields{field("id", &CardStats::id), field("casts", &CardStats::casts),
                                   field("dmg", &CardStats::damage, omit_empty),
                                   field("heal", &CardStats::heal, omit_empty),
                                   field("off", &CardStats::silenced_by, omit_empty)};
};

/// How a hero's skill fared, or an artifact, whose hero is "Артефакт".
struct SkillStats {
    std::string hero, skill;
    int casts = 0;
    double damage = 0, heal = 0;
    int hits = 0, best = 0;  ///< units reached in all and by the widest cast, where casts reach an area
    std::vector<CardStats> cards;

    static constexpr Fields fields{field("hero", &SkillStats::hero),
                                   field("skill", &SkillStats::skill),
                                   field("casts", &SkillStats::casts),
                                   field("dmg", &SkillStats::damage, omit_empty),
                                   field("heal", &SkillStats::heal, omit_empty),
                                   field("hits", &SkillStats::hits, omit_empty),
                                   field("best", &SkillStats::best, omit_empty),
                                   field("cards", &SkillStats::cards, omit_empty)};
};

/// An attacker's type and the type it strikes: "infantry>cavalry".
struct TroopPair {
    TroopType attacker{}, target{};

    static std::optional<TroopPair> parse(std::string_view text);
    std::string text() const;

    friend constexpr bool operator==(TroopPair, TroopPair) = default;
};

struct CounterStats {
    TroopPair pair;
    double bonus = 0;  ///< damage added by fighting the right type

    static constexpr Fields fields{field("pair", &CounterStats::pair), field("bonus", &CounterStats::bonus)};
};

/// All sums are whole numbers.
struct SideStats {
    std::vector<HeroStats> heroes;
    std::vector<SkillStats> skills;
    double dealt = 0, taken = 0, healed = 0;
    std::vector<CounterStats> counters;  ///< the largest first
    std::vector<BattleJoin> joined;
    int crits = 0;  ///< seconds with crits
    double crit_dmg = 0, dot_dmg = 0, absorbed = 0, reflected = 0;
};

/// A unit as reports keep it.
struct BriefUnit {
    std::string name;  ///< its name, or its first hero's
    SideKey side{};
    Vec2 pos;

    static constexpr Fields fields{field("n", &BriefUnit::name), field("s", &BriefUnit::side),
                                   field("p", &BriefUnit::pos)};
};

struct BattleResult {
    int seconds = 0;
    std::vector<BattleGroup> att, def;
    bool att_win = false;
    BattleEnd why = BattleEnd::none;
    std::vector<BattleEvent> log;
    std::vector<BattleFrame> frames;
    std::vector<std::array<double, 2>> timeline;    ///< both sides at every fifth second and at the last
    std::optional<std::array<SideStats, 2>> stats;  ///< none when there was nobody to fight
    std::string key_moment;
    std::vector<BriefUnit> units;

    const std::vector<BattleGroup>& groups(SideKey side) const { return side == SideKey::a ? att : def; }
};
