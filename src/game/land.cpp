#include "game/land.h"

#include "content/world.h"
#include "kingdom/kingdom.h"
#include "kingdom/new_object.h"

namespace {

void revive(MapObject& object) {
    object.alive = true;
    if (const Behemoth* const boss = data().behemoth(object.sub)) object.hp_left = boss->hp;
    if (object.kind != ObjectKind::mana && object.kind != ObjectKind::node) return;
    const auto resource = kind_named<Resource>(object.sub.text()).value_or(Resource::mana);
    const MapObject full = resource == Resource::mana ? new_object::mana(object.level)
                                                      : new_object::node(resource, object.level);
    object.left = full.left;
    object.guard = full.guard;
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
