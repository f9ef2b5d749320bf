/*
 * Replaces the land of an offline game with a newly founded one, and opens the fog of any game.
 * The new land is finished, with the player's province in it, before the game takes it over.
 */
#include "screens/dev/dev_kingdom.h"

#include <cstdio>

#include "content/game.h"
#include "game/city/sight.h"
#include "kingdom/founding.h"
#include "kingdom/homes.h"

void dev::build_kingdom(const DevWords& words, GameState& game) {
    const int version = static_cast<int>(words.real("mapv"));
    // Versions below 2 and online games are left untouched.
    if (version < 2 || !game.is_offline()) return;
    const std::int64_t seed =
        words.has("kseed") ? static_cast<std::int64_t>(words.real("kseed")) : data().game.kingdom.seed;
    const int asked = static_cast<int>(words.real("razmer"));
    // A side smaller than BASE gives the usual SIZE instead.
    auto land = std::make_unique<Kingdom>(seed, asked < Kingdom::BASE ? Kingdom::SIZE : asked, version);
    SpawnRecord record;
    found_kingdom(*land, record, game.now());
    auto home = find_home(*land, {.seed = seed, .race = game.race});
    // Up to here the game has not been changed, so without a place for the city the old land
    // simply stays.
    if (!home) return;
    game.home_cell = home->cell.rounded();
    spawn::add_province(*land, record, std::move(home->province), game.uid, game.now());
    game.marches.clear();
    game.world_seed = seed;
    game.settle_on(std::move(land));
    game.nav.reset();
    reveal_all(game);
    std::printf("mapv=%d: кольцевая карта, зерно %lld, замок (%.0f, %.0f), целей %zu\n", version,
                static_cast<long long>(seed), game.home_cell->x, game.home_cell->y,
                game.kingdom->objects.size());
}

void dev::reveal_all(GameState& game) {
    // The fog must have its proper size first, since the loop runs up to fog.size().
    rules::fog_fit(game);
    for (int place = 0; place < game.fog.size(); ++place) game.fog.open(place);
    ++game.fog_v;
}
