#pragma once

#include <string_view>

#include "battle/log.h"
#include "content/effects.h"
#include "effects/figures.h"

/// How the skills of heroes look in battles. A skill at one moment always gives the same picture.
namespace SkillFx {

/// What the hero's skill of that name does; null when no hero has such a skill.
const SkillEffect* effect(std::string_view skill_name);
/// The same of an event in a battle; null when it is no cast.
const SkillEffect* effect(const BattleEvent& event);

/// How long it is seen, in seconds.
double life(const SkillEffect& effect);

/// It is seen around the caster's squad, not around its target.
constexpr bool is_on_own(SkillKind kind) {
    return kind == SkillKind::shield || kind == SkillKind::fortify || kind == SkillKind::heal;
}

struct Cast {
    const SkillEffect* effect = nullptr;
    Vec2 own, tgt;   ///< the ground of the caster's squad, and of its target
    double age = 0;  ///< seconds since it was cast
    double sc = 1;
    int seed = 0;  ///< casts with different ones look different
};
/// With `fx_low` about half as much flies about, for weak devices.
void draw(Item& item, const Cast& cast, bool fx_low = false);

/// Pushes away, and lights up, whom casts have just hit.
void recoil(std::span<BattleFigure> figures, std::span<const Cast> casts);

}  // namespace SkillFx
