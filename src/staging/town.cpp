#include "staging/town.h"

#include "content/game.h"
#include "content/heroes.h"
#include "game/city/buildings.h"
#include "game/heroes/heroes.h"
#include "game/progress/activity.h"

void staging::grow(GameState& game) {
    game.buildings["town_hall"] = 5;
    game.buildings["academy"] = 4;
    game.buildings["barracks"] = 5;
    for (const Resource resource : {Resource::food, Resource::wood, Resource::stone, Resource::gold})
        game.resources[resource] = 200'000;
    game.troops = {{{TroopType::infantry, 1}, 5000},
                   {{TroopType::archer, 1}, 4000},
                   {{TroopType::mage, 1}, 2500},
                   {{TroopType::cavalry, 1}, 2000}};
    const auto& heroes = data().race_heroes(game.race);
    for (std::size_t i = 1; i < 3 && i < heroes.size(); ++i) rules::unlock_hero(game, heroes[i]->id);
    for (auto& [id, hero] : game.heroes) hero.level = 12;
}

void staging::set_level(GameState& game, BuildingId key, int level) {
    game.buildings[key] = math::clamp(level, 0, data().buildings.at(key).max_level);
}

void staging::do_activity(GameState& game, int points, const std::vector<int>& opened) {
    rules::begin_day(game);
    ActivityState& day = *game.daily.activity;
    int done = 0;
    for (const ActivityTask& task : data().game.activity.tasks) {
        if (done >= points) break;
        day.base[task.stat] = rules::act_stat(game, task.stat) - task.need;
        done += task.pts;
    }
    day.opened = {};
    for (const int chest : opened) day.opened.add(chest);
}

void staging::damage_wall(GameState& game, int burns_s) {
    game.buildings[rules::WALL] = 6;
    const std::int64_t now = game.now();
    game.wall_s = {.durability = 3200, .at = now, .burns_until = now + burns_s, .hit_from = {}};
}
