/*
 * Removes objects that are spent, left behind by their city or without an owner, and queues the
 * first two sorts to come back. `candidates` gathers the ids worth a look, `reason_to_go` judges
 * each, and `reap` acts on the answer. State is carried from call to call: how far the changes and
 * the time have been looked at, the objects that marches aim at, and the former places of cities.
 */
#include "kingdom/reaper.h"

#include <algorithm>

#include "content/world.h"

std::vector<Id> Reaper::reap(std::int64_t now, const PlayerFacts& players) {
    const auto found = kingdom_.objects.those(candidates(now, players));
    Random random(kingdom_.seed() * 31 + now);
    std::vector<Id> removed;
    for (auto at = found.rbegin(); at != found.rend(); ++at) {
        const MapObject& object = **at;
        const Reason reason = reason_to_go(object, now, players);
        if (reason == Reason::none) continue;
        // The object stays, and its id joins the candidates of the next call, where it is judged
        // afresh.
        if (players.aim_at(object.id)) {
            aimed_at_.push_back(object.id);
            continue;
        }
        if (reason == Reason::spent) spawn::queue(record_, object, back_at(object, now, random));
        if (reason == Reason::left_behind) spawn::queue(record_, object, now);
        removed.push_back(object.id);
        kingdom_.objects.remove(object.id);
    }
    return removed;
}

Reaper::Reason Reaper::reason_to_go(const MapObject& object, std::int64_t now, const PlayerFacts& players) {
    if (!spawn::is_live(object.kind) || (object.home.empty() && object.area.empty())) return Reason::none;
    if (!object.home.empty()) {
        const MapObject* const city = spawn::city_of(kingdom_, object.home);
        const double reach = data().world.rings.fill.province_r + 1;
        if (city && city->at().distance(object.at()) > reach) return Reason::left_behind;
        if (!city && !players.are_away(object.home)) return Reason::without_owner;
        // The city is gone but its owner is away, so this object's own cell stands in for the
        // city's until `candidates` can settle the matter.
        if (!city) leave({object.home, object.at()});
    }
    const bool is_old = object.home.empty() && object.expire_at > 0 && object.expire_at <= now;
    return object.is_waiting() || is_old ? Reason::spent : Reason::none;
}

/// When something like it may come back.
std::int64_t Reaper::back_at(const MapObject& object, std::int64_t now, Random& random) {
    if (!object.alive) return std::max(now, object.respawn_at);
    if (!object.left) return now;
    const Range<double> minutes = data().world.rings.spawn.regen_min;
    // The 60 turns minutes into seconds: a draw of 30 gives now + 1800.
    return now + 60 * random.whole(math::to_int(minutes.from), math::to_int(minutes.to));
}

/// What may have to go: all that has changed or is due, and what waited the last time.
std::vector<Id> Reaper::candidates(std::int64_t now, const PlayerFacts& players) {
    const MapObjects& objects = kingdom_.objects;
    std::vector<Id> ids = std::exchange(aimed_at_, {});
    auto changes = objects.changes_since(change_);
    // Every object is looked at anew, so the known cities are dropped and filled in again by
    // `follow_city`.
    if (changes.all) {
        cities_.clear();
        for (const MapObject& object : objects) changes.ids.push_back(object.id);
    } else {
        const auto due = objects.due(time_, now);
        ids.insert(ids.end(), due.begin(), due.end());
    }
    time_ = now;
    // This may add to `left_`, so it comes before the sweep below.
    for (const Id id : changes.ids) follow_city(id);
    ids.insert(ids.end(), changes.ids.begin(), changes.ids.end());

    // A province waits for a city that is at war, and goes when there is none.
    std::erase_if(left_, [&](const City& city) {
        if (!spawn::city_of(kingdom_, city.uid) && players.are_away(city.uid)) return false;
        // The noted cell may be that of an object instead of the city. With a province_r of 12,
        // two objects can each be 13 from the city and 26 from each other, hence twice the reach.
        const double reach = 2 * (data().world.rings.fill.province_r + 1);
        objects.visit(Rect::around(city.cell, city.cell).grown(reach), [&](const MapObject& object) {
            if (object.home == city.uid) ids.push_back(object.id);
        });
        return true;
    });
    return ids;
}

/// Remembers where a city stands, and the place that it has left.
void Reaper::follow_city(Id id) {
    const MapObject* const object = kingdom_.objects.find(id);
    const bool is_city = object && object->kind == ObjectKind::player && !object->uid.empty();
    const auto known = cities_.find(id);
    if (known != cities_.end()) {
        // A city that went from (100, 80) to (140, 80) leaves the first cell in `left_` and the
        // second in `cities_`; one that stayed changes neither.
        if (is_city && known->second.cell == object->at()) return;
        leave(known->second);
        cities_.erase(known);
    }
    if (is_city) cities_[id] = {object->uid, object->at()};
}

void Reaper::leave(const City& city) {
    const auto is_same = [&city](const City& other) { return other.uid == city.uid; };
    if (std::none_of(left_.begin(), left_.end(), is_same)) left_.push_back(city);
}
