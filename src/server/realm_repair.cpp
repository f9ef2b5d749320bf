#include <charconv>

#include "base/log.h"
#include "game/march/repath.h"
#include "kingdom/gates.h"
#include "kingdom/holy.h"
#include "kingdom/repair.h"
#include "server/realm.h"

// Rules for what may stand where have changed since older kingdoms were stored, and cities come to stand
// beside what was there before.

namespace {

/// The number in an id of letters and digits, "k1234"; 0 in any other.
std::int64_t number_of(Id id) {
    const std::string_view text = id.text();
    const std::size_t letters = std::min(text.find_first_of("0123456789"), text.size());
    std::int64_t number = 0;
    const char* const end = text.data() + text.size();
    const auto [stop, fault] = std::from_chars(text.data() + letters, end, number);
    const bool is_word = std::ranges::all_of(text.substr(0, letters), [](char sign) {
        return (sign >= 'a' && sign <= 'z') || (sign >= 'A' && sign <= 'Z');
    });
    return letters > 0 && is_word && fault == std::errc() && stop == end ? number : 0;
}

std::vector<Vec2> players_cities(const MapObjects& objects) {
    std::vector<Vec2> cities;
    for (const ObjectKind kind : {ObjectKind::player, ObjectKind::plot})
        for (const MapObject* const city : objects.of(kind)) cities.push_back(city->at());
    return cities;
}

/// Gates and holy sites came to the map of rings later than the first kingdoms.
void add_sites(Kingdom& land) {
    const Terrain& terrain = land.terrain();
    MapObjects& objects = land.objects;
    if (terrain.gates.empty()) return;
    const auto count = [&objects](std::string_view sub) {
        return std::ranges::count(objects.of(ObjectKind::holy), sub,
                                  [](const auto* site) { return site->sub.text(); });
    };
    if (objects.of(ObjectKind::gate).empty()) {
        for (MapObject& gate : gates::make(terrain)) objects.put(std::move(gate));
        logs::info("dalvorn: проходов кольцевой карты {} — у стражи, проход только альянсу-хозяину (Z-364)",
                   terrain.gates.size());
    }
    if (objects.of(ObjectKind::holy).empty()) {
        for (MapObject& site : holy::make(terrain, land.seed(), objects, land.forest()))
            objects.put(std::move(site));
        logs::info("dalvorn: святынь кольцевой карты {} (святилищ земель {}, алтарей {})",
                   objects.of(ObjectKind::holy).size(), count("land"), count("altar"));
    }
}

}  // namespace

void Realm::begin() {
    add_sites(home.kingdom);
    raise_next_id();
    for (Land* const land : {&home, war.get()}) {
        if (!land) continue;
        Kingdom& map = land->kingdom;
        const auto cities = players_cities(map.objects);
        const auto moved = repair::fix_bridges(map.objects, {map.terrain(), map.forest()}, {}, cities);
        if (!moved.empty()) logs::info("dalvorn: у мостов перенесено объектов {}", moved.size());
        follow_moved(moved);
    }
    clear_cities();
    for (const auto& service : services_) service->begin();
}

/// No new object may be taken for one that somebody still heads for.
void Realm::raise_next_id() {
    constexpr std::int64_t GAP = 1000;
    std::int64_t in_world = 0, in_marches = 0;
    for (const Land* const land : {&home, war.get()})
        if (land)
            for (const MapObject& object : land->kingdom.objects)
                in_world = std::max(in_world, number_of(object.id));
    for (const GameState* const player : players())
        for (const March& march : player->marches)
            in_marches = std::max({in_marches, number_of(march.target.object), number_of(march.rally)});
    const std::int64_t before = spawn.next_id, last = std::max(in_world, in_marches);
    if (last < before) return;
    spawn.next_id = last + 1 + GAP;
    logs::info("dalvorn: next_id {} → {} (наибольший id в маршах {}, в мире {})", before, spawn.next_id,
               in_marches, in_world);
}

repair::ZoneFix Realm::clear_cities() {
    constexpr std::int64_t PAUSE = 60;
    std::vector<Id> busy;
    for (const GameState* const player : players()) {
        const std::vector<Id> own = rules::zone_skip(*player);
        busy.insert(busy.end(), own.begin(), own.end());
        for (const March& march : player->marches)
            if (march.phase == MarchPhase::rally) busy.push_back(march.target.object);
    }
    repair::ZoneFix all;
    for (Land* const land : {&home, war.get()}) {
        if (!land) continue;
        Kingdom& map = land->kingdom;
        const auto cities = players_cities(map.objects);
        if (cities.empty()) continue;
        const auto fix =
            repair::fix_city_zone(map.objects, {map.terrain(), map.forest()}, cities, busy, {}, true);
        follow_moved(fix.moved);
        all.moved.insert(all.moved.end(), fix.moved.begin(), fix.moved.end());
        all.pending.insert(all.pending.end(), fix.pending.begin(), fix.pending.end());
    }
    next_clearing_ = all.pending.empty() ? NEVER : now() + PAUSE;
    if (!all.moved.empty() || !all.pending.empty())
        logs::info("dalvorn: свободная зона у городов — перенесено {}, ждут ухода отряда {} {}",
                   all.moved.size(), all.pending.size(), json::text(all.pending));
    return all;
}

void Realm::follow_moved(std::span<const Id> moved) {
    if (moved.empty()) return;
    for (GameState* const player : players()) rules::repath_moved(*player, moved, now());
}
