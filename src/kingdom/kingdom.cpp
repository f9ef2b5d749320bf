#include "kingdom/kingdom.h"

#include "content/data.h"
#include "kingdom/old_map.h"
#include "kingdom/ring_map.h"

namespace {

Terrain make_terrain(std::int64_t seed, int size, int map_v) {
    return map_v >= 2 ? ring_map::terrain(data().world.rings, seed, size) : old_map::terrain(seed, size);
}

}  // namespace

Kingdom::Kingdom(std::int64_t seed, int size, int map_v)
    : seed_(seed), map_v_(map_v), terrain_(make_terrain(seed, size < BASE ? SIZE : size, map_v)) {}

int Kingdom::fog_chunk() const { return size() > SIZE ? data().world.fog_chunk_big : data().world.fog_chunk; }
