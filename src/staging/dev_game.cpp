/*
 * Applies a developer's words to a game. `choose_game` decides whether a new game begins, and
 * `change_game` then alters the one that is there, doing nothing without one. Its steps run in a
 * fixed order: land, scene, fog, resources, queues, levels and at last upgrades, so a later word
 * overrides or builds on what an earlier step did.
 */
#include "staging/dev_game.h"

#include <cstdio>

#include "base/text.h"
#include "content/game.h"
#include "game/city/buildings.h"
#include "game/new_game.h"
#include "kingdom/kingdom.h"
#include "staging/land.h"
#include "staging/town.h"

namespace {

void set_up(const std::string& scene, GameState& game) {
    staging::grow(game);
    // The town is grown for any scene, and only these two touch the wall: 760 seconds of burning
    // for the first, 0 for the second.
    if (scene == "wall_burn" || scene == "wall_out") {
        staging::damage_wall(game, scene == "wall_burn" ? 760 : 0);
        game.gems = 45;
    }
}

void settle(const DevWords& words, GameState& game) {
    const int version = static_cast<int>(words.real("mapv"));
    // The seed passes through a double, which holds whole numbers exactly up to 2^53.
    const std::int64_t seed =
        words.has("kseed") ? static_cast<std::int64_t>(words.real("kseed")) : data().game.kingdom.seed;
    // A bare `mapv` reads as 0 and is refused like any version below 2. An absent `razmer` is 0 as
    // well, which `found_land` replaces by the usual size.
    if (!staging::found_land(game, version, static_cast<int>(words.real("razmer")), seed)) return;
    std::printf("mapv=%d: кольцевая карта, зерно %lld, замок (%.0f, %.0f), целей %zu\n", version,
                static_cast<long long>(seed), game.home_cell->x, game.home_cell->y,
                game.kingdom->objects.size());
}

void set_level(GameState& game, const std::string& pair) {
    const auto parts = text::split(pair, ":");
    // Takes "town_hall:8", for instance: key, colon, level. A pair of another shape, or a building
    // that the game lacks, changes nothing.
    if (parts.size() != 2) return;
    const auto key = BuildingId::known(parts[0]);
    if (key && game.buildings.contains(*key)) staging::set_level(game, *key, std::atoi(parts[1].c_str()));
}

void build(GameState& game, const std::string& name) {
    const auto key = BuildingId::known(name);
    if (!key) return;
    if (const std::string refusal = rules::upgrade_block(game, *key); !refusal.empty())
        std::printf("build=%s: %s\n", name.c_str(), refusal.c_str());
    rules::start_upgrade(game, *key);
}

}  // namespace

void staging::choose_game(const DevWords& words, GameState& game, std::optional<std::int64_t> land) {
    // `setup` alone is enough to begin with: it stands for humans unless a race is given too.
    const std::string race = words.has("setup") && !words.has("race") ? "humans" : words.text("race");
    const auto known = kind_named<Race>(race);
    if (!known || *known == Race::none) return;
    // A game that exists is kept unless `fresh` is among the words.
    if (words.has("fresh") || !game.has_game()) new_game(game, *known, land);
}

void staging::change_game(const DevWords& words, GameState& game) {
    if (!game.has_game()) return;
    if (words.has("mapv")) settle(words, game);
    if (words.has("setup")) set_up(words.text("setup"), game);
    if (words.has("reveal")) reveal_all(game);
    const auto amounts = words.list("resv");
    // Amounts go by position: `resv=100,200` sets the first two of `RES_KEYS` and leaves the
    // others. Surplus amounts are dropped, and one that is no number counts as 0.
    for (std::size_t i = 0; i < amounts.size() && i < RES_KEYS.size(); ++i)
        game.resources[RES_KEYS[i]] = std::strtod(amounts[i].c_str(), nullptr);
    if (words.has("queues")) game.queues_max = static_cast<int>(words.real("queues"));
    // The `::` picks the helper above, which takes a pair. Without it the lookup would stop at
    // `staging::set_level`.
    for (const std::string& pair : words.list("blv")) ::set_level(game, pair);
    for (const std::string& key : words.list("build")) build(game, key);
    game.touch();
}
