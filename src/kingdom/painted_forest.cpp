#include "base/files.h"
#include "base/json_reader.h"
#include "base/log.h"
#include "kingdom/forest.h"
#include "kingdom/geography.h"

namespace {

/// A file with a forest, and the world for which it was painted.
struct PaintedForest {
    std::int64_t seed = 0;
    int size = 0, w = 0, n = 0;
    std::string geo, geo_shape, geo_v;
    std::string d;  ///< the cells, packed

    static constexpr Fields fields{field("seed", &PaintedForest::seed, required),
                                   field("size", &PaintedForest::size, required),
                                   field("w", &PaintedForest::w, required),
                                   field("n", &PaintedForest::n, required),
                                   field("geo", &PaintedForest::geo),
                                   field("geo_shape", &PaintedForest::geo_shape),
                                   field("geo_v", &PaintedForest::geo_v),
                                   field("d", &PaintedForest::d, required)};

    std::vector<std::uint8_t> cells_for(const Terrain& terrain, std::int64_t world) const {
        const int side = terrain.size() + 1;
        if (seed != world || size != terrain.size() || w != side || n != side * side) return {};
        if (!geography::geo_ok({geo, geo_shape, geo_v}, terrain)) return {};
        return field_mask::unpack_cells(d, static_cast<std::size_t>(n)).value_or(std::vector<std::uint8_t>{});
    }
};

/// Without a sound file, a forest that fits no world.
PaintedForest load(const char* path) {
    PaintedForest forest;
    const auto text = files::read_if_exists(path);
    const auto fault = text ? json::parse(*text, forest) : std::nullopt;
    if (!fault) return forest;
    logs::warning("{}: {}", path, fault->text());
    return {};
}

}  // namespace

forest::Painted forest::painted(const Terrain& terrain, std::int64_t seed) {
    static const PaintedForest FIELD = load("data/paint_field.json"),
                               DRAWN = load("data/paint_drawn_1200.json");
    return {FIELD.cells_for(terrain, seed), DRAWN.cells_for(terrain, seed)};
}
