#include "game/city/sight.h"

#include "content/game.h"
#include "game/city/resources.h"
#include "kingdom/kingdom.h"

bool rules::reveal(GameState& state, Vec2 point, double radius) {
    fog_fit(state);
    if (!state.fog.reveal(point, radius)) return false;
    ++state.fog_v;
    return true;
}

void rules::reveal_home(GameState& state) {
    reveal(state, state.home_pos(), data().game.home_reveal + race_bonus(state, Bonus::scout_radius));
}

bool rules::is_revealed(const GameState& state, Vec2 point) {
    return !state.fog.empty() && state.fog.is_open(state.fog.place_of(point));
}

void rules::fog_fit(GameState& state) {
    const int chunk = state.kingdom->fog_chunk();
    const int side = (state.kingdom->size() + chunk - 1) / chunk;
    if (state.fog.size() == side * side && state.fog.chunk() == chunk) return;
    ++state.fog_v;
    if (state.fog.fit(side, chunk)) return;
    reveal_home(state);
    for (const ObjectKind kind : {ObjectKind::shrine, ObjectKind::fort})
        for (const MapObject* const site : state.kingdom->objects.of(kind)) state.fog.reveal(site->at(), 6);
}

void rules::take_fog(GameState& state, const FogNews& news) {
    if (!news.packed) fog_fit(state);
    const Fog own = state.fog;
    const int size = news.size > 0 ? news.size : own.size();
    const int chunk = news.chunk > 0 ? news.chunk : own.chunk();
    if (news.packed || size != own.size() || chunk != own.chunk())
        state.fog = Fog::unpack(news.packed.value_or(""), size, chunk);
    for (const int place : news.opened)
        if (place >= 0 && place < state.fog.size()) state.fog.open(place);
    fog_fit(state);
    if (!news.packed)
        for (int i = 0; i < own.size(); ++i)
            if (own.is_open(i)) state.fog.open(i);
    ++state.fog_v;
}

bool rules::in_territory(const GameState& state, Vec2 point) {
    return point.distance(state.home_pos()) <= data().game.territory_radius ||
           std::ranges::any_of(state.flags, [&](const OwnLand& land) {
               return point.distance({land.x, land.y}) <= land.r;
           });
}
