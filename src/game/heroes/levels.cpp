/*
 * Raises heroes by experience and their skills by medals. Costs are read through own_hero for the
 * current level, so they are taken before a level changes. add_hero_exp leaves saving to its
 * caller, while upgrade_skill calls touch.
 */
#include "game/heroes/levels.h"

#include "base/format.h"
#include "content/game.h"
#include "content/heroes.h"
#include "game/heroes/heroes.h"

double rules::hero_exp_need(const GameState& state, HeroId id) {
    const auto hero = own_hero(state, id);
    if (!hero) return 0;
    const std::vector<double>& curve = hero->row.exp_curve;
    // Entry 0 leads from level 1 to 2. Levels past the end of the curve use its last entry, so it
    // needs at least one.
    return curve[std::min(static_cast<std::size_t>(hero->level), curve.size()) - 1];
}

int rules::add_hero_exp(GameState& state, HeroId id, double amount) {
    const auto hero = own_hero(state, id);
    if (!hero) return 0;
    HeroRecord& record = state.heroes[id];
    const int before = record.level;
    record.experience += amount * data().game.hero_exp_mult;
    // The need is read anew for each level. With needs of 100 and 150, 260 points give two levels
    // and leave 10. At the top level experience just gathers.
    for (; record.level < hero->row.max_level && record.experience >= hero_exp_need(state, id);
         ++record.level)
        record.experience -= hero_exp_need(state, id);
    const int level = record.level;
    if (level == before) return 0;
    state.toast(text::filled(Toast::HERO_LEVEL, hero->row.name, level));
    // A gain of several levels can open more than one slot, and each is announced.
    for (const int opens : data().game.skills.slot_levels)
        if (before < opens && opens <= level)
            state.toast(text::filled("Открылась ячейка умения: %s — «Командиры» → «Умения»", hero->row.name));
    return level - before;
}

int rules::skill_medal_cost(const GameState& state, HeroId id) {
    const auto hero = own_hero(state, id);
    const std::vector<int>& costs = data().game.medal_cost;
    // The current level is the index: skill 1 pays costs[1], and entry 0 is not used.
    return hero && hero->skill < std::ssize(costs) ? costs[static_cast<std::size_t>(hero->skill)] : -1;
}

bool rules::can_upgrade_skill(const GameState& state, HeroId id) {
    const int cost = skill_medal_cost(state, id);
    return cost >= 0 && state.medals >= cost;
}

bool rules::upgrade_skill(GameState& state, HeroId id) {
    if (!can_upgrade_skill(state, id)) return false;
    state.medals -= skill_medal_cost(state, id);
    state.heroes[id].skill = own_hero(state, id)->skill + 1;
    state.touch();
    return true;
}
