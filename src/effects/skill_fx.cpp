#include "effects/skill_fx.h"

#include "content/data.h"
#include "content/heroes.h"

const SkillEffect* SkillFx::effect(std::string_view skill_name) {
    const SkillEffect* found = nullptr;
    for (const Hero& hero : data().heroes)
        if (hero.active_skill.name == skill_name) found = &hero.active_skill.effect;
    return found;
}
