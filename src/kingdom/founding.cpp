/*
 * Fills an empty map in a fixed order, then starts its spawn record. Holy sites are made with a
 * view of the objects put so far, so the gates must stand first; a terrain without gates ends
 * there, with neither.
 */
#include "kingdom/founding.h"

#include "kingdom/area_filler.h"
#include "kingdom/base_objects.h"
#include "kingdom/gates.h"
#include "kingdom/holy.h"

void lay_out(Kingdom& kingdom) {
    const Terrain& terrain = kingdom.terrain();
    const auto put_all = [&kingdom](std::vector<MapObject> objects) {
        for (MapObject& object : objects) kingdom.objects.put(std::move(object));
    };
    put_all(base_objs(terrain, kingdom.seed(), !spawn::on(terrain)));
    if (terrain.gates.empty()) return;
    put_all(gates::make(terrain));
    put_all(holy::make(terrain, kingdom.seed(), kingdom.objects, kingdom.forest()));
    move_ai_cities(kingdom);
}

void found_kingdom(Kingdom& kingdom, SpawnRecord& record, std::int64_t now) {
    lay_out(kingdom);
    // Counted after lay_out(), so new ids begin past its objects: 120 of them give 121.
    record = {.created = now, .next_id = static_cast<std::int64_t>(kingdom.objects.size()) + 1};
    if (spawn::on(kingdom.terrain())) AreaFiller(kingdom, record).fill(now, true);
}
