#pragma once

#include "content/table.h"

// What heroes, cards and artifacts do in a battle. The battle's own records carry these on, so that they are
// written as well as read.

enum class AreaShape : std::uint8_t { single, circle_target, circle_self, fan, chain };
template <>
inline constexpr auto names_of<AreaShape> =
    std::array{"single", "circle_target", "circle_self", "fan", "chain"};

enum class AreaSide : std::uint8_t { enemy, ally, both };
template <>
inline constexpr auto names_of<AreaSide> = std::array{"enemy", "ally", "both"};

/// Whom a skill or a card reaches.
struct Aim {
    AreaShape shape = AreaShape::single;
    double r = 2.5;
    int max = 3;
    AreaSide who = AreaSide::enemy;
    double falloff = 0;
    std::optional<double> k;       ///< strength of the hit; the effect's own when absent
    std::optional<double> ally_k;  ///< share for friends other than the hero's own squad

    static constexpr Fields fields{field("shape", &Aim::shape),
                                   field("r", &Aim::r),
                                   field("max", &Aim::max),
                                   field("who", &Aim::who),
                                   field("falloff", &Aim::falloff, omit_empty),
                                   field("k", &Aim::k),
                                   field("ally_k", &Aim::ally_k)};
};

enum class SkillKind : std::uint8_t {
    burst,
    volley,
    dot,
    stun,
    armor_break,
    warcry,
    shield,
    fortify,
    heal,
    dive,
    berserk,
    rage_steal,
};
template <>
inline constexpr auto names_of<SkillKind> =
    std::array{"burst",  "volley",  "dot",  "stun", "armor_break", "warcry",
               "shield", "fortify", "heal", "dive", "berserk",     "rage_steal"};

/// A hero's active skill. Zero is "not there": a kind reads only its own values.
struct SkillEffect {
    SkillKind kind = SkillKind::burst;
    double k = 0;               ///< strength of the hit, in blows of the squad
    std::vector<TroopType> vs;  ///< types that the hit prefers
    double vs_mult = 1;
    int hits = 0;         ///< volley: seconds, the first included
    int dur = 0;          ///< seconds
    double fallback = 0;  ///< dive: strength when the enemy has none of the preferred types
    double vuln = 0, atk = 0, reduce = 0, reflect = 0, def = 0, enemy_atk = 0;
    double revive = 0;  ///< heal: share of the squad's first strength
    double steal = 0;   ///< rage_steal: rage from each enemy hero
    double grow = 0;    ///< berserk: growth of the hit with the losses
    double rage_burn = 0, rage_allies = 0, rage_start = 0;
    std::optional<Aim> target;

    static constexpr Fields fields{field("kind", &SkillEffect::kind, required),
                                   field("k", &SkillEffect::k, omit_empty),
                                   field("vs", &SkillEffect::vs, omit_empty),
                                   field("vs_mult", &SkillEffect::vs_mult),
                                   field("hits", &SkillEffect::hits, omit_empty),
                                   field("dur", &SkillEffect::dur, omit_empty),
                                   field("fallback", &SkillEffect::fallback, omit_empty),
                                   field("vuln", &SkillEffect::vuln, omit_empty),
                                   field("atk", &SkillEffect::atk, omit_empty),
                                   field("reduce", &SkillEffect::reduce, omit_empty),
                                   field("reflect", &SkillEffect::reflect, omit_empty),
                                   field("def", &SkillEffect::def, omit_empty),
                                   field("enemy_atk", &SkillEffect::enemy_atk, omit_empty),
                                   field("revive", &SkillEffect::revive, omit_empty),
                                   field("steal", &SkillEffect::steal, omit_empty),
                                   field("grow", &SkillEffect::grow, omit_empty),
                                   field("rage_burn", &SkillEffect::rage_burn, omit_empty),
                                   field("rage_allies", &SkillEffect::rage_allies, omit_empty),
                                   field("rage_start", &SkillEffect::rage_start, omit_empty),
                                   field("target", &SkillEffect::target)};
};

enum class ArtifactKind : std::uint8_t { burst, stun, revive, shield, warcry };
template <>
inline constexpr auto names_of<ArtifactKind> = std::array{"burst", "stun", "revive", "shield", "warcry"};

/// What an artifact does by itself, either every so many seconds or once, below a share of the side's
/// strength.
struct ArtifactEffect {
    ArtifactKind kind = ArtifactKind::burst;
    int every = 0;
    double below = 0;
    double k = 0;
    std::vector<TroopType> vs;
    double vs_mult = 1;
    int dur = 0;
    double revive = 0, reduce = 0, atk = 0, rage = 0;
    std::string text;  ///< told when nothing was dealt or restored

    static constexpr Fields fields{field("kind", &ArtifactEffect::kind, required),
                                   field("every", &ArtifactEffect::every, omit_empty),
                                   field("below", &ArtifactEffect::below, omit_empty),
                                   field("k", &ArtifactEffect::k, omit_empty),
                                   field("vs", &ArtifactEffect::vs, omit_empty),
                                   field("vs_mult", &ArtifactEffect::vs_mult),
                                   field("dur", &ArtifactEffect::dur, omit_empty),
                                   field("revive", &ArtifactEffect::revive, omit_empty),
                                   field("reduce", &ArtifactEffect::reduce, omit_empty),
                                   field("atk", &ArtifactEffect::atk, omit_empty),
                                   field("rage", &ArtifactEffect::rage, omit_empty),
                                   field("text", &ArtifactEffect::text, omit_empty)};
};
