#include "mapview/soil.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/clock.h"
#include "kit/gfx_materials.h"
#include "kit/sprites.h"
#include "mapview/soil_kind.h"

namespace {

constexpr double WORK_MS = 1.5;  ///< in each frame
constexpr int STEP = 4;          ///< cells between two samples
constexpr int TILES = 24;        ///< soil is painted in so many a side

/// How much the four samples around a place count, for the smoothest way between them.
std::array<double, 4> weights(double k) {
    const double k2 = k * k, k3 = k2 * k;
    return {(1 - 3 * k + 3 * k2 - k3) / 6, (4 - 6 * k2 + 3 * k3) / 6, (1 + 3 * k + 3 * k2 - 3 * k3) / 6,
            k3 / 6};
}

}  // namespace

MapSoil::MapSoil(const MapStage& stage)
    : land(stage.land),
      tint(&stage.layers.soil),
      soil(&stage.layers.soil),
      noise{.seed = stage.land.kingdom.seed() + 533, .frequency = 0.08} {
    tint.set_filter(Item::Filter::LINEAR);
    soil.set_filter(Item::Filter::LINEAR);
    if (!land.is_ring) return;
    dry = UI::tex("assets/sprites/bg/t_soil_dry.jpg", Texture::When::LATER);
    basalt = UI::tex("assets/sprites/bg/t_soil_basalt.jpg", Texture::When::LATER);
    biome.emplace(land.kingdom.terrain(), land.kingdom.seed());
    const int side = land.kingdom.size();
    samples = Picture(side / STEP, side / STEP);
    mask = Picture(side / 2, side / 2);
}

void MapSoil::update(const MapFrame& frame) {
    tint.set_visible(!frame.paint);
    soil.set_visible(!frame.paint);
}

void MapSoil::work() {
    // What is finished goes to the graphics chip in a frame of its own.
    if (biome && !biome->is_done()) {
        biome->work(WORK_MS);
    } else if (biome) {
        land_tints = Texture(*biome->work(0));
        tint.draw_texture_rect(land_tints, land.area());
        biome.reset();
    } else if (!mask.empty()) {
        work_on_soil();
    }
}

void MapSoil::work_on_soil() {
    const int all = samples.height() + mask.height();
    if (next_row == all) {
        if (dry.state() == Texture::State::LOADING || basalt.state() == Texture::State::LOADING) return;
        show_soil();
        samples = mask = {};
        return;
    }
    const double end = clocks::steady() + WORK_MS / 1000;
    for (; next_row < all && clocks::steady() < end; ++next_row) {
        if (const int row = next_row - samples.height(); row < 0)
            for (int x = 0; x < samples.width(); ++x)
                samples.at(x, next_row) = sampled(Vec2{x + 0.5, next_row + 0.5} * STEP);
        else
            for (int x = 0; x < mask.width(); ++x)
                mask.at(x, row) = smoothed(Vec2{x + 0.5, row + 0.5} * 2 / STEP - Vec2{0.5, 0.5});
    }
}

/// The borders wind. Basalt lies around the throne.
Pixel MapSoil::sampled(Vec2 cell) const {
    constexpr double WINDS = 3, AROUND_THRONE = 11;
    constexpr std::uint8_t BASALT = 163;
    const Zones& zones = land.kingdom.terrain().zones;
    const Vec2 by{noise.at(cell.x, cell.y), noise.at(cell.y + 91, cell.x)};
    const SoilKind kind = soil_at(land.kingdom.terrain(), cell + by * WINDS);
    if (kind == SoilKind::grass) return {0, 0, 0, 255};
    const Vec2 inwards = (land.kingdom.center() - cell).normalised() * AROUND_THRONE;
    const bool is_basalt = kind == SoilKind::basalt && zones.zone_of(cell + inwards) == THRONE;
    return {255, is_basalt ? BASALT : std::uint8_t{0}, 0, 255};
}

Pixel MapSoil::smoothed(Vec2 at) const {
    const int column = static_cast<int>(std::floor(at.x)), row = static_cast<int>(std::floor(at.y));
    const auto across = weights(at.x - column), down = weights(at.y - row);
    double red = 0, green = 0;
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 4; ++x) {
            const Pixel sample = samples.at(std::clamp(column + x - 1, 0, samples.width() - 1),
                                            std::clamp(row + y - 1, 0, samples.height() - 1));
            const double weight = across[static_cast<std::size_t>(x)] * down[static_cast<std::size_t>(y)];
            red += weight * sample.r;
            green += weight * sample.g;
        }
    return {static_cast<std::uint8_t>(red + 0.5), static_cast<std::uint8_t>(green + 0.5), 0, 255};
}

/// Only where there is any: its program is the most expensive one of the land.
void MapSoil::show_soil() {
    Material material = Gfx::mat("soil").copy();
    material.set("dry_tex", dry);
    material.set("bas_tex", basalt);
    material.set("reps", land.kingdom.size() / 12.0);
    soil.set_material(material);

    const int side = mask.width();
    std::vector<Rect> parts;
    for (int row = 0; row < TILES; ++row)
        for (int column = 0; column < TILES; ++column) {
            const auto edge = [side](int tile) { return tile * side / TILES; };
            const int left = edge(column), right = edge(column + 1);
            bool has_any = false;
            for (int y = edge(row); y < edge(row + 1) && !has_any; ++y)
                has_any = std::any_of(&mask.at(left, y), &mask.at(left, y) + (right - left),
                                      [](Pixel pixel) { return pixel.r > 0; });
            if (has_any) parts.push_back({1.0 * left, 1.0 * edge(row), 1.0 * right, 1.0 * edge(row + 1)});
        }
    const Texture texture(mask);
    const double scale = land.size.x / side;
    for (const Rect& part : parts)
        soil.draw_texture_part(
            texture, {part.left * scale, part.top * scale, part.right * scale, part.bottom * scale}, part);
}
