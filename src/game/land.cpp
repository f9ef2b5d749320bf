#include "game/land.h"

#include "content/object_traits.h"
#include "content/world.h"
#include "game/march/repath.h"
#include "game/march/routes.h"
#include "kingdom/kingdom.h"
#include "kingdom/new_object.h"

namespace {

void revive(MapObject& object) {
    object.alive = true;
    if (const Behemoth* const boss = data().behemoth(object.sub)) object.hp_left = boss->hp;
    if (!traits_of(object.kind).is_gathered) return;
    const auto resource = kind_named<Resource>(object.sub.text()).value_or(Resource::mana);
    const MapObject full = resource == Resource::mana ? new_object::mana(object.level)
                                                      : new_object::node(resource, object.level);
    object.left = full.left;
    object.guard = full.guard;
}

bool comes_back(const MapObject& object) {
    const bool is_replaced = object.kind == ObjectKind::ruins && object.born > 0;  // by others elsewhere
    return object.is_waiting() && !is_replaced;
}

/// Whether something should be back already. Saving a game counts the present second as seen, even when it
/// has not been played yet.
bool is_overdue(const MapObjects& objects, std::int64_t now) {
    return std::ranges::any_of(objects.due(0, now), [&](Id id) { return comes_back(*objects.find(id)); });
}

/// Armies on their way walk around what stands there again.
void come_back(GameState& state, std::size_t, std::int64_t t) {
    rules::bring_back(*state.kingdom, 0, t);
    if (!state.marches.empty()) rules::repath_blocked(state, Roadblocks(rules::nav(state).take_fresh()), t);
}

}  // namespace

void rules::bring_back(Kingdom& kingdom, std::int64_t from, std::int64_t to) {
    for (const Id id : kingdom.objects.due(from, to))
        if (comes_back(*kingdom.objects.find(id))) kingdom.objects.change(id, revive);
}

void rules::offer_returns(const GameState& state, NextEvent& next) {
    if (!state.is_offline()) return;
    const MapObjects& objects = state.kingdom->objects;
    const std::int64_t seen = state.last_seen;
    next.offer(is_overdue(objects, seen) ? seen : objects.next_due(seen), come_back);
}
