#include "kingdom/terrain.h"

#include <iterator>

Terrain::Terrain(int size, std::vector<WaterLine> rivers, std::vector<WaterLine> ridges)
    : size_(size), lines_(std::move(rivers)), river_count_(lines_.size()), water_({}) {
    lines_.insert(lines_.end(), std::make_move_iterator(ridges.begin()),
                  std::make_move_iterator(ridges.end()));
    water_ = Water(lines_);
}
