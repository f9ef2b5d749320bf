/*
 * Turns the words given to a development run into a game to look at. choose_game comes first and
 * starts a game where one is needed; change_game then works on it and does nothing if there is
 * none. Its steps run in a fixed order, from the kingdom and the staged town down to single
 * values, so a later word overrides what an earlier step has set.
 */
#include "screens/dev/dev_game.h"

#include <cstdio>

#include "base/text.h"
#include "content/heroes.h"
#include "game/city/buildings.h"
#include "game/heroes/heroes.h"
#include "game/new_game.h"
#include "screens/dev/dev_kingdom.h"

namespace {

/// What every staged scene begins with: a town of some days.
void grow(GameState& game) {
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
    // Starts at 1, so this unlocks the second and third heroes of the people, or fewer if the list
    // is shorter. It has to precede the next loop, which brings each hero the game holds to level
    // 12.
    for (std::size_t i = 1; i < 3 && i < heroes.size(); ++i) rules::unlock_hero(game, heroes[i]->id);
    for (auto& [id, hero] : game.heroes) hero.level = 12;
}

// Any scene name gives the grown town; only the two wall scenes add a damaged wall. With
// "wall_burn" the fire lasts 760 seconds from now, while with "wall_out" it ends at this very
// moment.
void set_up(const std::string& scene, GameState& game) {
    grow(game);
    if (scene == "wall_burn" || scene == "wall_out") {
        game.buildings[rules::WALL] = 6;
        game.gems = 45;
        const std::int64_t now = game.now();
        game.wall_s = {.durability = 3200,
                       .at = now,
                       .burns_until = now + (scene == "wall_burn" ? 760 : 0),
                       .hit_from = {}};
    }
}

// Takes a pair such as "barracks:7". A pair without exactly two parts, an unknown building or one
// that the game does not hold is passed over. The level is held between 0 and the building's
// maximum, and text that is no number counts as 0.
void set_level(GameState& game, const std::string& pair) {
    const auto parts = text::split(pair, ":");
    if (parts.size() != 2) return;
    const auto key = BuildingId::known(parts[0]);
    if (int* const level = key ? game.buildings.find(*key) : nullptr)
        *level = math::clamp(std::atoi(parts[1].c_str()), 0, data().buildings.at(*key).max_level);
}

void build(GameState& game, const std::string& name) {
    const auto key = BuildingId::known(name);
    if (!key) return;
    if (const std::string refusal = rules::upgrade_block(game, *key); !refusal.empty())
        std::printf("build=%s: %s\n", name.c_str(), refusal.c_str());
    rules::start_upgrade(game, *key);
}

}  // namespace

// "setup" without "race" means humans. An unknown race, or none, leaves the game as it was. An
// existing game is kept unless "fresh" is there, so the race matters only when a new one starts.
void dev::choose_game(const DevWords& words, GameState& game, std::optional<std::int64_t> land) {
    const std::string race = words.has("setup") && !words.has("race") ? "humans" : words.text("race");
    const auto known = kind_named<Race>(race);
    if (!known || *known == Race::none) return;
    if (words.has("fresh") || !game.has_game()) new_game(game, *known, land);
}

void dev::change_game(const DevWords& words, GameState& game) {
    if (!game.has_game()) return;
    if (words.has("mapv")) build_kingdom(words, game);
    if (words.has("setup")) set_up(words.text("setup"), game);
    if (words.has("reveal")) reveal_all(game);
    const auto amounts = words.list("resv");
    // Amounts go by position in RES_KEYS: two values change the first two resources and leave the
    // others alone, and surplus values are ignored.
    for (std::size_t i = 0; i < amounts.size() && i < RES_KEYS.size(); ++i)
        game.resources[RES_KEYS[i]] = std::strtod(amounts[i].c_str(), nullptr);
    if (words.has("queues")) game.queues_max = static_cast<int>(words.real("queues"));
    for (const std::string& pair : words.list("blv")) set_level(game, pair);
    // Comes after resources, queues and levels, so that upgrades start from the values set above.
    for (const std::string& key : words.list("build")) build(game, key);
    game.touch();
}
