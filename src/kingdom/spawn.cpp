#include "kingdom/spawn.h"

#include <algorithm>

#include "content/object_traits.h"
#include "content/world.h"

bool spawn::on(const Terrain& terrain) {
    const SpawnRules& rules = data().world.rings.spawn;
    return terrain.is_ring() && !rules.zones.empty() && terrain.size() >= rules.min_size;
}

double spawn::foreign_gap() {
    return data().world.rings.spawn.foreign_city +
           data().world.footprint.half[ObjectKind::player].value_or(2.95);
}

static_assert(std::ranges::all_of(kinds_with<&ObjectTraits::is_live>,
                                  [](ObjectKind kind) { return bool(kind_named<SpawnKey>(name_of(kind))); }),
              "Live objects are counted by a `SpawnKey` of their name.");

SpawnKey spawn::key_of(const MapObject& object) {
    return object.rally ? SpawnKey::rally : kind_named<SpawnKey>(name_of(object.kind)).value();
}

const MapObject* spawn::city_of(const Kingdom& kingdom, Id uid) {
    const auto id = Id::known("p_" + std::string(uid.text()));
    return id ? kingdom.objects.find(*id) : nullptr;
}

void spawn::add_province(Kingdom& kingdom, SpawnRecord& record, std::vector<MapObject> province, Id uid,
                         std::int64_t now) {
    const bool comes_back = on(kingdom.terrain());
    for (MapObject& object : province) {
        object.id = record.new_id();
        if (comes_back && is_live(object.kind)) object.home = uid, object.born = now;
        kingdom.objects.put(std::move(object));
    }
}

void SpawnRecord::wait(const HomeDue& entry) {
    const auto is_later = [](std::int64_t due, const HomeDue& other) { return due < other.due; };
    home_q.insert(std::upper_bound(home_q.begin(), home_q.end(), entry.due, is_later), entry);
}

void spawn::queue(SpawnRecord& record, const MapObject& object, std::int64_t due) {
    const int x = math::to_int(object.x), y = math::to_int(object.y);
    if (object.home.empty())
        record.spawn_q.push_back({object.area, key_of(object), x, y, due});
    else
        record.wait({object.home, object.kind, object.sub, object.level, x, y, due});
}

namespace {

/// Takes off the map the live objects that `goes` names, unless marches aim at them.
template <class Goes>
std::vector<Id> take_out(Kingdom& kingdom, SpawnRecord& record, std::int64_t now, const PlayerFacts& players,
                         Goes goes) {
    std::vector<Id> removed;
    for (const MapObject& object : kingdom.objects)
        if (spawn::is_live(object.kind) && goes(object) && !players.aim_at(object.id))
            removed.push_back(object.id);
    std::reverse(removed.begin(), removed.end());
    for (const Id id : removed) {
        const MapObject& object = *kingdom.objects.find(id);
        if (!object.home.empty() || !object.area.empty()) spawn::queue(record, object, now);
        kingdom.objects.remove(id);
    }
    return removed;
}

}  // namespace

std::vector<Id> spawn::home_out(Kingdom& kingdom, SpawnRecord& record, Id uid, std::int64_t now,
                                const PlayerFacts& players) {
    return take_out(kingdom, record, now, players,
                    [uid](const MapObject& object) { return object.home == uid; });
}

std::vector<Id> spawn::forest_out(Kingdom& kingdom, SpawnRecord& record, std::int64_t now,
                                  const PlayerFacts& players) {
    const FieldMask* const forest = kingdom.forest();
    if (!forest) return {};
    return take_out(kingdom, record, now, players, [forest](const MapObject& object) {
        return !forest->is_field(object.at()) || !forest->in_reach(object.at());
    });
}
