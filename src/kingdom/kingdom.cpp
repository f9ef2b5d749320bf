/*
 * Builds the terrain once, at construction, and keeps the forest mask beside it, either made here
 * on demand or taken from the server's copy. A flag tells a forest that nobody has looked for from
 * one that is absent or awaited, and a counter tells readers when to ask again.
 */
#include "kingdom/kingdom.h"

#include <utility>

#include "content/data.h"
#include "content/world.h"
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

// The terrain is made from the resolved map_v_, which must therefore be declared before it.
Kingdom::Kingdom(std::int64_t seed, int size, int map_v, bool has_ridges)
    : seed_(seed),
      map_v_(map_v > 0 ? map_v : data().world.map_v_default),
      terrain_(make_terrain(seed, size, map_v_, has_ridges)) {}

Kingdom::Kingdom(Terrain terrain) : seed_(0), map_v_(1), terrain_(std::move(terrain)) {}

int Kingdom::fog_chunk() const { return size() > SIZE ? data().world.fog_chunk_big : data().world.fog_chunk; }

const FieldMask* Kingdom::forest() const {
    if (!std::exchange(is_forest_known_, true)) forest_ = forest::make(terrain_, seed_);
    return forest_ ? &*forest_ : nullptr;
}

void Kingdom::await_forest() {
    if (forest_) return;
    is_forest_known_ = true;
    ++forest_version_;
}

bool Kingdom::adopt_forest(const FieldMaskPack& pack) {
    auto forest = terrain_.is_ring() ? FieldMask::unpack(pack, size()) : std::nullopt;
    ++forest_version_;
    // With neither a good copy nor an old forest the flag falls back to false, so the next call of
    // forest makes one.
    is_forest_known_ = forest || forest_;
    if (!forest) return false;
    forest->keep = forest::keep(size());
    forest_ = std::move(forest);
    return true;
}
