#include "game/heroes/heroes.h"

int rules::hero_star_max(HeroId id) {
    const Hero* const hero = data().hero(id);
    return data().game.heroes.rarity[hero ? hero->rarity : Rarity::epic].stars;
}

void rules::unlock_hero(GameState& state, HeroId id) {
    if (!state.heroes.contains(id)) state.heroes[id] = {.stars = 1};
}

void rules::migrate_heroes(GameState& state) {
    for (auto& [id, hero] : state.heroes)
        if (hero.stars == 0)
            hero.stars = std::min(1 + (hero.level >= 15) + (hero.level >= 30), hero_star_max(id));
}
