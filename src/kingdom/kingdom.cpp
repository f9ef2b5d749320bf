#include "kingdom/kingdom.h"

Kingdom::Kingdom(std::int64_t seed, int size, int map_v)
    : seed_(seed), size_(size < BASE ? SIZE : size), map_v_(map_v) {}

int Kingdom::fog_chunk() const { return size_ > SIZE ? 16 : 8; }
