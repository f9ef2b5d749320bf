#pragma once

#include <string_view>

#include "content/effects.h"

/// How the skills of heroes look in battles.
namespace SkillFx {

/// What the hero's skill of that name does; null when no hero has such a skill.
const SkillEffect* effect(std::string_view skill_name);

}  // namespace SkillFx
