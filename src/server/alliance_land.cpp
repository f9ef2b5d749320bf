#include "server/alliance_land.h"

#include "content/object_traits.h"

namespace {

std::optional<std::pair<Id, OwnLand>> land_around(const MapObject* object, std::int64_t t) {
    const bool has_land = object && traits_of(object->kind).is_stronghold && object->built_at <= t;
    if (!has_land) return std::nullopt;
    return std::pair(object->alliance, OwnLand{object->x, object->y, object->land_radius});
}

}  // namespace

bool AllianceLand::follow(std::int64_t t) {
    MapObjects::Changes changes = objects_.changes_since(change_);
    const std::vector<Id> due = objects_.due(time_, t);
    changes.ids.insert(changes.ids.end(), due.begin(), due.end());
    time_ = t;
    bool is_new = changes.all;
    for (const Id id : changes.ids) {
        const auto now = land_around(objects_.find(id), t);
        const auto known = around_.find(id);
        if (known == around_.end() ? !now : now == known->second) continue;
        is_new = true;
    }
    if (is_new) measure(t);
    return is_new;
}

const std::vector<OwnLand>& AllianceLand::of(Id alliance) const {
    static const std::vector<OwnLand> NONE;
    const auto found = lands_.find(alliance);
    return found == lands_.end() ? NONE : found->second;
}

void AllianceLand::measure(std::int64_t t) {
    around_.clear();
    lands_.clear();
    for (const ObjectKind kind : kinds_with<&ObjectTraits::is_stronghold>)
        for (const MapObject* const object : objects_.of(kind))
            if (const auto land = land_around(object, t)) {
                around_.emplace(object->id, *land);
                lands_[land->first].push_back(land->second);
            }
}
