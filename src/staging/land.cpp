/*
 * Makes a land for an offline game, opens its fog and finds the nearest object on it. The kingdom
 * is built apart from the game and handed over only once a home was found, so a refusal leaves the
 * game as it was.
 */
#include "staging/land.h"

#include "game/city/sight.h"
#include "kingdom/founding.h"
#include "kingdom/homes.h"
#include "kingdom/kingdom.h"

bool staging::found_land(GameState& game, int version, int side, std::int64_t seed, int placed) {
    if (version < 2 || !game.is_offline()) return false;
    auto land = std::make_unique<Kingdom>(seed, side < Kingdom::BASE ? Kingdom::SIZE : side, version);
    SpawnRecord record;
    found_kingdom(*land, record, game.now());
    auto home = find_home(*land, {.seed = seed, .n_players = placed, .race = game.race});
    if (!home) return false;
    game.home_cell = home->cell.rounded();
    spawn::add_province(*land, record, std::move(home->province), game.uid, game.now());
    // Marches lead to places and objects of the old land, so none is carried over to the new one.
    game.marches.clear();
    game.world_seed = seed;
    game.settle_on(std::move(land));
    reveal_all(game);
    return true;
}

void staging::reveal_all(GameState& game) {
    // Fitting comes first, because the loop opens as many places as the fog has by then.
    rules::fog_fit(game);
    for (int place = 0; place < game.fog.size(); ++place) game.fog.open(place);
    ++game.fog_v;
}

const MapObject* staging::nearest(const GameState& game, ObjectKind kind,
                                  const std::function<bool(const MapObject&)>& fits) {
    const MapObject* found = nullptr;
    const auto away = [&](const MapObject& object) { return object.at().distance(game.home_pos()); };
    // The strict comparison keeps the earlier of two equally near objects: at distances 5, 3 and 3
    // the second one is found.
    for (const MapObject* const object : game.kingdom->objects.of(kind))
        if (fits(*object) && (!found || away(*object) < away(*found))) found = object;
    return found;
}
