#include "kingdom/kingdom.h"

#include "content/data.h"
#include "kingdom/forest.h"
#include "kingdom/old_map.h"
#include "kingdom/ring_map.h"

namespace {

Terrain make_terrain(std::int64_t seed, int size, int map_v, bool has_ridges) {
    if (map_v < 2)
        return old_map::terrain(seed, size == Kingdom::BASE ? Kingdom::BASE : Kingdom::SIZE, has_ridges);
    return ring_map::terrain(data().world.rings, seed, size < Kingdom::BASE ? Kingdom::SIZE : size);
}

}  // namespace

Kingdom::Kingdom(std::int64_t seed, int size, int map_v, bool has_ridges)
    : seed_(seed),
      map_v_(map_v > 0 ? map_v : data().world.map_v_default),
      terrain_(make_terrain(seed, size, map_v_, has_ridges)) {}

int Kingdom::fog_chunk() const { return size() > SIZE ? data().world.fog_chunk_big : data().world.fog_chunk; }

const FieldMask* Kingdom::forest() const {
    if (!forest_ && !awaits_forest_ && !is_without_forest_) {
        forest_ = forest::make(terrain_, seed_);
        is_without_forest_ = !forest_;
    }
    return forest_ ? &*forest_ : nullptr;
}

bool Kingdom::adopt_forest(const FieldMaskPack& pack) {
    awaits_forest_ = false;
    auto forest = terrain_.is_ring() ? FieldMask::unpack(pack, size()) : std::nullopt;
    if (!forest) return false;
    forest->keep = forest::keep(size());
    forest_ = std::move(forest);
    ++forest_version_;
    return true;
}
