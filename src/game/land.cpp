#include "game/land.h"

#include "content/game.h"
#include "content/resources.h"
#include "content/world.h"
#include "kingdom/kingdom.h"

namespace {

void refill(MapObject& object) {
    const bool is_mana = object.kind == ObjectKind::mana;
    const NodeRules& nodes = data().game.resource_node;
    const Source* const level = (is_mana ? data().resources.mana_points : nodes.levels).find(object.level);
    const double more = object.sub == "gold"_id ? nodes.gold_factor : 1;
    object.left = level ? level->capacity * more : 0;
    object.guard = is_mana;
}

void revive(MapObject& object) {
    object.alive = true;
    if (object.kind == ObjectKind::mana || object.kind == ObjectKind::node) refill(object);
    if (const Behemoth* const boss = data().behemoth(object.sub); boss && object.kind == ObjectKind::boss)
        object.hp_left = boss->hp;
}

/// Others of these come up elsewhere.
bool is_replaced(const MapObject& object) { return object.kind == ObjectKind::ruins && object.born > 0; }

void come_back(GameState& state, std::size_t, std::int64_t t) { rules::bring_back(*state.kingdom, t - 1, t); }

}  // namespace

void rules::bring_back(Kingdom& kingdom, std::int64_t from, std::int64_t to) {
    for (const Id id : kingdom.objects.due(from, to)) {
        const MapObject& object = *kingdom.objects.find(id);
        if (object.is_waiting() && !is_replaced(object)) kingdom.objects.change(id, revive);
    }
}

void rules::offer_returns(const GameState& state, NextEvent& next) {
    if (state.is_offline()) next.offer(state.kingdom->objects.next_due(state.last_seen), come_back);
}
