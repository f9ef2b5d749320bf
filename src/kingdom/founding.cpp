#include "kingdom/founding.h"

#include "kingdom/area_filler.h"
#include "kingdom/base_objects.h"
#include "kingdom/gates.h"
#include "kingdom/holy.h"

void found_kingdom(Kingdom& kingdom, SpawnRecord& record, std::int64_t now) {
    const Terrain& terrain = kingdom.terrain();
    const bool is_live = spawn::on(terrain);
    const auto put_all = [&kingdom](std::vector<MapObject> objects) {
        for (MapObject& object : objects) kingdom.objects.put(std::move(object));
    };
    put_all(base_objs(terrain, kingdom.seed(), !is_live));
    record = {.created = now, .next_id = static_cast<std::int64_t>(kingdom.objects.size()) + 1};
    if (!terrain.gates.empty()) {
        put_all(gates::make(terrain));
        put_all(holy::make(terrain, kingdom.seed(), kingdom.objects, kingdom.forest()));
    }
    if (is_live) AreaFiller(kingdom, record).fill(now, true);
}
