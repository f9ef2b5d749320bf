/*
 * Builds a fresh save from the start tables, puts it into the game state and ties it to a map. The
 * order in `new_game` matters: the save goes in first, then offline play gets its land, and only
 * then can the seed and the AI cities be read from the kingdom. Hero, summons, sight and the day's
 * tasks are set up on that finished state, and one commit closes it all.
 */
#include "game/new_game.h"

#include <random>

#include "content/buildings.h"
#include "content/game.h"
#include "content/races.h"
#include "content/world.h"
#include "game/city/resources.h"
#include "game/city/sight.h"
#include "game/heroes/heroes.h"
#include "game/heroes/summons.h"
#include "game/progress/activity.h"
#include "kingdom/offline_world.h"

namespace {

constexpr int WORLD_SEEDS = 1'000'000;

SaveState first_state(Race race, std::int64_t now) {
    const StartTable& start = data().game.start;
    SaveState state;
    state.race = race;
    for (const Resource res : RES_KEYS) state.resources[res] = start.resources.get(res);
    for (const Building& building : data().buildings)
        state.buildings[building.id] = start.buildings.get(building.id);
    for (const BuildingId key : rules::PROD) state.collected_at[key] = now;
    state.troops = start.troops;
    for (const Speedup size : {Speedup::min_5, Speedup::min_15, Speedup::min_60})
        state.speedups[size] = start.speedups[size];
    state.created_at = state.last_seen = now;
    state.terrain_v = 2;
    // This mark makes `DailyState::repair` return at once, since a new save has no days of another
    // time zone to correct.
    state.daily.time_zone = "utc"_id;
    return state;
}

// The land is generated while it is still owned here; after the move it belongs to the state.
void settle_on_new_land(GameState& state, std::int64_t seed) {
    auto land = std::make_unique<Kingdom>(seed, Kingdom::BASE, 1);
    offline_world::generate(*land, state.race);
    state.settle_on(std::move(land));
}

}  // namespace

OrderedMap<AiCityId, AiCityState> new_neighbours(const MapObjects& objects, std::int64_t now) {
    OrderedMap<AiCityId, AiCityState> cities;
    for (const MapObject* const city : objects.of(ObjectKind::ai)) {
        const AiCity* const row = data().ai_city(city->sub);
        if (!row) continue;  // a kingdom's map can be older than the tables
        const bool raids = row->id == "raider"_id;
        cities[row->id] = {
            .base_power = row->power,
            .loss_at = now,
            .next_raid = raids ? now + math::to_int<std::int64_t>(data().game.ai.raider_period_h * 3600) : 0,
            .race = city->race,
            .obj = city->id};
    }
    return cities;
}

void new_game(GameState& state, Race race, std::optional<std::int64_t> seed) {
    const auto now = math::to_int<std::int64_t>(state.sys_time());
    SaveState first = first_state(race, now);
    // The name is carried over into the new save before `take` puts that save in the state.
    first.pname = std::move(state.pname);
    state.take(std::move(first), Form::file);
    // Without a given seed, one from 0 to 999999 is drawn. In a kingdom the map is already there
    // and the seed is ignored.
    if (state.is_offline()) settle_on_new_land(state, seed.value_or(std::random_device{}() % WORLD_SEEDS));
    state.world_seed = state.kingdom->seed();
    state.ai = new_neighbours(state.kingdom->objects, now);
    rules::unlock_hero(state, data().races[race].start_hero);
    rules::settle_summons(state);
    rules::reveal_home(state);
    rules::begin_day(state);
    state.commit();
}
