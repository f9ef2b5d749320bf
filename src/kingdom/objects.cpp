/*
 * Keeps a map's objects in one list, with indexes by id, kind, place and due second that every
 * change has to keep in step. An object's standing, which is its place, due second and blocking
 * second, tells where the indexes hold it. A growing order number sorts the list and the answers
 * to queries. Changed ids also go into a log that readers follow from a place of their own, and a
 * counter tells when obstacles may have changed.
 */
#include "kingdom/objects.h"

#include <algorithm>
#include <unordered_set>

#include "kingdom/farthest.h"

const MapObject* MapObjects::find(Id id) const { return entry_of(id); }

std::vector<const MapObject*> MapObjects::those(std::span<const Id> ids) const {
    std::vector<const Entry*> found;
    for (const Id id : ids)
        if (const Entry* const entry = entry_of(id)) found.push_back(entry);
    return in_order(std::move(found));
}

const std::vector<const MapObject*>& MapObjects::of(ObjectKind kind) const {
    return by_kind_[static_cast<std::size_t>(kind)];
}

std::vector<const MapObject*> MapObjects::in(const Rect& area) const {
    std::vector<const Entry*> found;
    places_.visit(area, [&](const Entry* entry) { found.push_back(entry); });
    return in_order(std::move(found));
}

/// Each once, as the list has them.
std::vector<const MapObject*> MapObjects::in_order(std::vector<const Entry*> found) {
    // Sorting comes first because unique drops just neighbouring repeats; an id asked for twice is
    // answered once.
    std::sort(found.begin(), found.end(), [](auto* a, auto* b) { return a->order < b->order; });
    return {found.begin(), std::unique(found.begin(), found.end())};
}

std::vector<const MapObject*> MapObjects::near(Vec2 point, double distance) const {
    auto found = in(Rect::around(point, point).grown(distance));
    // The corners of the square lie farther off than the distance and are cut away here. An
    // object's cell counts, not where a walking band is now.
    std::erase_if(found, [&](auto* object) { return object->at().distance(point) > distance; });
    return found;
}

void MapObjects::put(MapObject object) {
    Entry* const entry = entry_of(object.id);
    if (entry && entry->kind == object.kind) {
        // Has to be taken before the assignment, as the indexes still hold the entry under its old
        // place and second. Its order and address stay.
        const Standing before = standing_of(*entry);
        static_cast<MapObject&>(*entry) = std::move(object);
        finish_change(*entry, before);
    } else {
        // Another kind belongs in another list of by_kind_, so the object is taken out and comes
        // back at the end with a new order.
        remove(object.id);
        add(std::move(object));
    }
}

void MapObjects::add(MapObject object) {
    auto entry = std::make_unique<Entry>();
    static_cast<MapObject&>(*entry) = std::move(object);
    entry->order = next_order_++;
    const Standing standing = standing_of(*entry);
    by_id_[entry->id] = entry.get();
    by_kind_[static_cast<std::size_t>(entry->kind)].push_back(entry.get());
    places_.add(standing.at, entry.get());
    // The order in the key keeps objects apart that are due in the same second.
    if (standing.due != NEVER) due_[{standing.due, entry->order}] = entry->id;
    if (standing.blocks_from != NEVER) ++obstacles_version_;
    note(entry->id);
    list_.push_back(std::move(entry));
}

bool MapObjects::remove(Id id) {
    const Entry* const entry = entry_of(id);
    if (!entry) return false;
    const Standing standing = standing_of(*entry);
    by_id_.erase(id);
    std::erase(by_kind_[static_cast<std::size_t>(entry->kind)], entry);
    places_.remove(standing.at, entry);
    due_.erase({standing.due, entry->order});
    if (standing.blocks_from != NEVER) ++obstacles_version_;
    note(id);
    // Comes last, since it destroys the entry that the steps above still read. The search relies
    // on orders growing along the list.
    list_.erase(std::lower_bound(list_.begin(), list_.end(), entry->order,
                                 [](const auto& at, std::uint64_t order) { return at->order < order; }));
    return true;
}

void MapObjects::clear() {
    list_.clear();
    by_id_.clear();
    for (auto& kind : by_kind_) kind.clear();
    places_.clear();
    due_.clear();
    ++obstacles_version_;
    // One more than the log held puts even a reader who was up to date behind: after 5 changes
    // from 0 on his place is 5, the first is now 6, and he is told to look at everything.
    first_change_ += changes_.size() + 1;
    changes_.clear();
}

MapObjects::Standing MapObjects::standing_of(const MapObject& object) {
    return {object.at(), object.due_at(), object.blocks_from()};
}

MapObjects::Entry* MapObjects::entry_of(Id id) const {
    const auto found = by_id_.find(id);
    return found == by_id_.end() ? nullptr : found->second;
}

void MapObjects::finish_change(Entry& entry, const Standing& before) {
    const Standing now = standing_of(entry);
    if (now.at != before.at) {
        places_.remove(before.at, &entry);
        places_.add(now.at, &entry);
    }
    if (now.due != before.due) {
        due_.erase({before.due, entry.order});
        if (now.due != NEVER) due_[{now.due, entry.order}] = entry.id;
    }
    const bool blocks = before.blocks_from != NEVER || now.blocks_from != NEVER;
    if (blocks && (now.blocks_from != before.blocks_from || now.at != before.at)) ++obstacles_version_;
    note(entry.id);
}

void MapObjects::note(Id id) {
    // Readers that come every second never need more than this; the others look at every object again.
    const std::size_t limit = 4096 + 2 * list_.size();
    // With 1000 objects the log is cut at 6096 entries, and the older 3048 go. first_change_ grows
    // by as many, so the places of readers keep their meaning.
    if (changes_.size() >= limit) {
        const std::size_t old = limit / 2;
        changes_.erase(changes_.begin(), changes_.begin() + static_cast<std::ptrdiff_t>(old));
        first_change_ += old;
    }
    changes_.push_back(id);
}

MapObjects::Changes MapObjects::changes_since(std::uint64_t& place) const {
    const std::uint64_t now = first_change_ + changes_.size();
    Changes changes;
    if (place < first_change_) {
        changes.all = true;
    } else {
        std::unordered_set<Id> seen;
        // Goes backwards to keep an id at its latest change: a, b, a becomes b, a. Ids of removed
        // objects are among them.
        for (std::uint64_t at = now; at > place; --at)
            if (const Id id = changes_[at - first_change_ - 1]; seen.insert(id).second)
                changes.ids.push_back(id);
        std::reverse(changes.ids.begin(), changes.ids.end());
    }
    place = now;
    return changes;
}

std::int64_t MapObjects::next_due(std::int64_t now) const {
    const auto next = due_.lower_bound({now + 1, 0});
    return next == due_.end() ? NEVER : next->first.first;
}

// Leaves out the first second and includes the last, so calls from 10 to 20 and then from 20 to 30
// neither skip second 20 nor report it twice.
std::vector<Id> MapObjects::due(std::int64_t from, std::int64_t to) const {
    std::vector<Id> found;
    for (auto at = due_.lower_bound({from + 1, 0}); at != due_.end() && at->first.first <= to; ++at)
        found.push_back(at->second);
    return found;
}

void MapObjects::write_json(json::Writer& out) const { json::write_list(out, *this); }

bool MapObjects::read_json(json::Reader& in) {
    // What was there is gone even if reading fails. A repeated id replaces the earlier object, as
    // put is used below.
    clear();
    return in.list([&] {
        MapObject object;
        if (!json::read(in, object)) return false;
        object.x = math::clamp(object.x, -FARTHEST_PLACE, FARTHEST_PLACE);
        object.y = math::clamp(object.y, -FARTHEST_PLACE, FARTHEST_PLACE);
        put(std::move(object));
        return true;
    });
}
