#include "kingdom/painted_forest.h"

#include "base/files.h"
#include "base/json_reader.h"
#include "base/log.h"
#include "kingdom/field_mask.h"
#include "kingdom/geography.h"

PaintedForest PaintedForest::load(const std::string& path) {
    PaintedForest forest;
    const auto text = files::read_if_exists(path);
    const auto fault = text ? json::parse(*text, forest) : std::nullopt;
    if (!fault) return forest;
    logs::warning("{}: {}", path, fault->text());
    return {};
}

std::vector<std::uint8_t> PaintedForest::cells_for(const Terrain& terrain, std::int64_t world_seed) const {
    const int side = terrain.size() + 1;
    if (seed != world_seed || size != terrain.size() || w != side || n != side * side) return {};
    if (!geography::geo_ok({geo, geo_shape, geo_v}, terrain)) return {};
    return field_mask::unpack_cells(d, static_cast<std::size_t>(n)).value_or(std::vector<std::uint8_t>{});
}
