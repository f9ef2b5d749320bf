/*
 * Rebuilds a loaded kingdom on its new land, in memory. Armies come home first, then the former
 * objects are set aside and the map is laid out afresh. Owners return to their gates and holy
 * sites, cities settle, and flags and forts follow their cities. Once everything stands, each
 * player gets new fog, neighbours and a report, and the remaining land is filled. The former
 * objects, kept by id, and the running counts are handed from step to step.
 */
#include "server/growth/growth.h"

#include "base/format.h"
#include "base/log.h"
#include "content/game.h"
#include "content/world.h"
#include "game/city/sight.h"
#include "game/march/reports.h"
#include "game/new_game.h"
#include "kingdom/area_filler.h"
#include "kingdom/founding.h"
#include "kingdom/gates.h"
#include "kingdom/holy.h"
#include "kingdom/lands.h"
#include "server/growth/cities.h"
#include "server/growth/homecoming.h"
#include "server/growth/strongholds.h"

namespace {

// Copies the objects before clearing the map, as later steps still need the owners, builders and
// ids of what stood there.
FormerObjects take_objects(MapObjects& objects) {
    FormerObjects former;
    for (const MapObject& object : objects) former[object.id] = object;
    objects.clear();
    return former;
}

// Relies on a gate or holy site having the same id on both maps. Where the new map has no such id,
// the change reports false and the site is neither counted nor announced. The garrison is made
// from the kind of the new site, not copied from the former one.
void give_back_sites(Realm& realm, const FormerObjects& former, GrowthCounts& counts) {
    MapObjects& objects = realm.home.kingdom.objects;
    for (const auto& [id, before] : former) {
        const bool is_gate = before.kind == ObjectKind::gate;
        if (before.alliance.empty() || !(is_gate || before.kind == ObjectKind::holy)) continue;
        const bool is_kept = objects.change(id, [&, &before = before](MapObject& site) {
            site.alliance = before.alliance;
            site.tag = before.tag;
            site.since = before.since;
            site.garrison =
                is_gate ? gates::owner_guard(gates::kind_of(site)) : holy::owner_guard(holy::kind_of(site));
        });
        if (!is_kept) continue;
        ++counts.owners;
        realm.log_news(
            before.alliance,
            text::filled("«%s» остаётся за альянсом: королевство перестроено, гарнизон — стража альянса",
                         objects.find(id)->name),
            AllianceNews::Kind::held);
    }
    if (counts.owners > 0)
        logs::info("dalvorn: миграция — хозяев проходов и святынь сохранено {}", counts.owners);
}

/// How the new map's AI cities stand towards the player. They still miss whom he has killed.
void meet_neighbours(GameState& player, std::int64_t t) {
    // The new list is built from the new map's objects before it replaces the old one. Just the
    // losses are carried over, by id; AI cities that the new map lacks drop out.
    const OrderedMap<AiCityId, AiCityState> known =
        std::exchange(player.ai, new_neighbours(player.kingdom->objects, t));
    for (auto& [id, city] : player.ai)
        if (const AiCityState* const before = known.find(id)) city.loss = before->loss;
}

// Compares real coordinates, so on a map of another side a city may be told that it has moved
// although it is counted as kept in its corresponding place.
Report told(const GameState& player, const Growth& growth, Vec2 before, std::int64_t t) {
    const Kingdom& land = *player.kingdom;
    const Vec2 home = player.home_pos();
    const int x = math::to_int(home.x), y = math::to_int(home.y);
    const std::string_view name = lands::land_of(land.terrain(), home);
    const std::string line =
        growth.from_old_map
            ? text::filled("Королевство стало кольцевым. Ваш город %s в земле «%s» (%d; %d).",
                           home == before ? "остался" : "теперь", name, x, y)
            : text::filled(
                  "Королевство выросло: теперь оно %d×%d клеток. Ваш город — в земле «%s» (%d; %d), "
                  "рядом с союзниками.",
                  growth.to, growth.to, name, x, y);
    return {.kind = ReportKind::relocate,
            .side = ReportSide::defense,
            .title = growth.from_old_map ? "Королевство стало кольцевым" : "Королевство стало больше",
            .time = t,
            .win = true,
            .target = player.pname,
            .pos = home,
            .from = before,
            .extra = {line, text::filled("Все отряды и гарнизоны вернулись в город целыми, собранное — на "
                                         "складе. Щит на %d ч.",
                                         math::to_int(data().game.kingdom.ring_move_shield_h))}};
}

/// Older clients can't show such a map.
int least_client(const Growth& growth, int known) {
    // The limit can rise but not fall: with 80 known and 76 needed, 80 stays.
    const RingTable& rings = data().world.rings;
    const int least = growth.from_old_map ? rings.min_client : rings.size_min_client;
    if (least <= known) return known;
    logs::info("dalvorn: миграция — min_client поднят до {} (rings.{})", least,
               growth.from_old_map ? "min_client" : "size_min_client");
    return least;
}

// The creation time has to be set before the spawn state copies it. Starting again from the old
// map resets it, while mere growth keeps it. The counter next_id goes on from where it was,
// because former flags and forts return under their old ids.
void begin_anew(Realm& realm, const Growth& growth) {
    RealmRecord& record = realm.record;
    if (growth.from_old_map) record.created = realm.now();
    record.migrated_at = realm.now();
    record.min_client = least_client(growth, record.min_client);
    realm.spawn = {.created = record.created, .next_id = realm.spawn.next_id};
}

void log_counts(const Growth& growth, const GrowthCounts& counts) {
    logs::info(
        "dalvorn: миграция на {} — городов на месте {}, перенесено {}; походов домой {}, сборов отменено {}, "
        "гарнизонов {}, с земель раздора {}; флагов перенесено {}, возврат за {}; крепостей перенесено {}, "
        "возврат за {}; объектов было {}, стало {}",
        growth.from_old_map ? "кольцевую карту" : fmt::format("карту {} (была {})", growth.to, growth.from),
        counts.kept, counts.moved, counts.marches, counts.rallies, counts.garrisons, counts.from_war,
        counts.flags_moved, counts.flags_refund, counts.forts_moved, counts.forts_refund,
        counts.objects_before, counts.objects);
}

}  // namespace

GrowthCounts grow(Realm& realm, const Growth& growth, std::int64_t now) {
    constexpr double HOUR = 3600;
    const std::int64_t t = realm.now();
    GrowthCounts counts;
    bring_all_home(realm, counts);
    Kingdom& land = realm.home.kingdom;
    // Armies must be home by now: the garrisons' donors are found through the objects that this
    // takes away.
    const FormerObjects former = take_objects(land.objects);
    counts.objects_before = former.size();
    begin_anew(realm, growth);

    // Hours become seconds, so 24 would give 86400. The shield counts from `now`, while the rest
    // of the move uses the realm's own time.
    const auto shield = math::to_int<std::int64_t>(data().game.kingdom.ring_move_shield_h * HOUR);
    OrderedMap<Id, Vec2> homes;
    // The former positions are noted before settling overwrites them, since the reports need both.
    // A shield that already lasts longer is not shortened.
    for (GameState* const player : realm.players()) {
        homes[player->uid] = player->home_pos();
        player->wall_s = {};
        player->shield_until = std::max(player->shield_until, now + shield);
    }
    // The order matters from here on. Sites must exist before they can get their owners back, and
    // strongholds look for ground around cities that already stand.
    lay_out(land);
    give_back_sites(realm, former, counts);
    settle_cities(realm, growth, counts);
    move_strongholds(realm, growth, former, counts);

    // A separate pass, because reports and neighbours depend on the finished positions and
    // objects. The fog is emptied before the new home is revealed, or that view would be lost.
    for (GameState* const player : realm.players()) {
        player->fog = player->fog_back = {};
        rules::reveal_home(*player);
        meet_neighbours(*player, t);
        rules::add_report(*player, told(*player, growth, homes.at(player->uid), t));
        player->touch();
    }
    // Filling comes after the cities and strongholds: objects put down earlier would block cells
    // that these could have had.
    if (spawn::on(land.terrain())) AreaFiller(land, realm.spawn).fill(t, true);
    counts.objects = land.objects.size();
    log_counts(growth, counts);
    return counts;
}
