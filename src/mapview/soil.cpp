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
    : land_(stage.land),
      tint_(&stage.layers.soil),
      soil_(&stage.layers.soil),
      noise_{.seed = stage.land.kingdom.seed() + 533, .frequency = 0.08} {
    tint_.set_filter(Item::Filter::LINEAR);
    soil_.set_filter(Item::Filter::LINEAR);
    if (!land_.is_ring) return;
    dry_ = UI::tex("assets/sprites/bg/t_soil_dry.jpg", Texture::When::LATER);
    basalt_ = UI::tex("assets/sprites/bg/t_soil_basalt.jpg", Texture::When::LATER);
    biome_.emplace(land_.kingdom.terrain(), land_.kingdom.seed());
    const int side = land_.kingdom.size();
    samples_ = Picture(side / STEP, side / STEP);
    mask_ = Picture(side / 2, side / 2);
}

void MapSoil::update(const MapFrame& frame) {
    tint_.set_visible(!frame.paint);
    soil_.set_visible(!frame.paint);
}

void MapSoil::work() {
    // What is finished goes to the graphics chip in a frame of its own.
    if (biome_ && !biome_->is_done()) {
        biome_->work(WORK_MS);
    } else if (biome_) {
        land_tints_ = Texture(*biome_->work(0));
        tint_.draw_texture_rect(land_tints_, land_.area());
        biome_.reset();
    } else if (!mask_.empty()) {
        work_on_soil();
    }
}

void MapSoil::work_on_soil() {
    const int all = samples_.height() + mask_.height();
    if (next_row_ == all) {
        if (dry_.state() == Texture::State::LOADING || basalt_.state() == Texture::State::LOADING) return;
        show_soil();
        samples_ = mask_ = {};
        return;
    }
    const double end = clocks::steady() + WORK_MS / 1000;
    for (; next_row_ < all && clocks::steady() < end; ++next_row_) {
        if (const int row = next_row_ - samples_.height(); row < 0)
            for (int x = 0; x < samples_.width(); ++x)
                samples_.at(x, next_row_) = sampled(Vec2{x + 0.5, next_row_ + 0.5} * STEP);
        else
            for (int x = 0; x < mask_.width(); ++x)
                mask_.at(x, row) = smoothed(Vec2{x + 0.5, row + 0.5} * 2 / STEP - Vec2{0.5, 0.5});
    }
}

/// The borders wind. Basalt lies around the throne.
Pixel MapSoil::sampled(Vec2 cell) const {
    constexpr double WINDS = 3, AROUND_THRONE = 11;
    constexpr std::uint8_t BASALT = 163;
    const Zones& zones = land_.kingdom.terrain().zones;
    const Vec2 by{noise_.at(cell.x, cell.y), noise_.at(cell.y + 91, cell.x)};
    const SoilKind kind = soil_at(land_.kingdom.terrain(), cell + by * WINDS);
    if (kind == SoilKind::grass) return {0, 0, 0, 255};
    const Vec2 inwards = (land_.kingdom.center() - cell).normalised() * AROUND_THRONE;
    const bool is_basalt = kind == SoilKind::basalt && zones.zone_of(cell + inwards) == THRONE;
    return {255, is_basalt ? BASALT : std::uint8_t{0}, 0, 255};
}

Pixel MapSoil::smoothed(Vec2 at) const {
    const int column = static_cast<int>(std::floor(at.x)), row = static_cast<int>(std::floor(at.y));
    const auto across = weights(at.x - column), down = weights(at.y - row);
    double red = 0, green = 0;
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 4; ++x) {
            const Pixel sample = samples_.at(std::clamp(column + x - 1, 0, samples_.width() - 1),
                                             std::clamp(row + y - 1, 0, samples_.height() - 1));
            const double weight = across[static_cast<std::size_t>(x)] * down[static_cast<std::size_t>(y)];
            red += weight * sample.r;
            green += weight * sample.g;
        }
    return {static_cast<std::uint8_t>(red + 0.5), static_cast<std::uint8_t>(green + 0.5), 0, 255};
}

/// Only where there is any: its program is the most expensive one of the land.
void MapSoil::show_soil() {
    Material material = Gfx::mat("soil").copy();
    material.set("dry_tex", dry_);
    material.set("bas_tex", basalt_);
    material.set("reps", land_.kingdom.size() / 12.0);
    soil_.set_material(material);

    const int side = mask_.width();
    std::vector<Rect> parts;
    for (int row = 0; row < TILES; ++row)
        for (int column = 0; column < TILES; ++column) {
            const auto edge = [side](int tile) { return tile * side / TILES; };
            const int left = edge(column), right = edge(column + 1);
            bool has_any = false;
            for (int y = edge(row); y < edge(row + 1) && !has_any; ++y)
                has_any = std::any_of(&mask_.at(left, y), &mask_.at(left, y) + (right - left),
                                      [](Pixel pixel) { return pixel.r > 0; });
            if (has_any) parts.push_back({1.0 * left, 1.0 * edge(row), 1.0 * right, 1.0 * edge(row + 1)});
        }
    const Texture texture(mask_);
    const double scale = land_.size.x / side;
    for (const Rect& part : parts)
        soil_.draw_texture_part(
            texture, {part.left * scale, part.top * scale, part.right * scale, part.bottom * scale}, part);
}
