#pragma once

#include "effects/skill_fx.h"

/// What all kinds of skills are drawn from.
struct SkillLook {
    Colour colour;
    double fade = 1;  ///< goes out at the end
    Vec2 fwd, side;   ///< from the caster to the target, and across
    double R = 118;   ///< radius of the ground that it covers
    int step = 1;     ///< of what flies about, every so many are drawn
};

void draw_skill_kind(Item& item, const SkillFx::Cast& cast, const SkillLook& look);
