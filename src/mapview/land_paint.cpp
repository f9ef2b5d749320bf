#include "mapview/land_paint.h"

#include <fmt/core.h>

#include <algorithm>

#include "base/clock.h"
#include "base/json_reader.h"
#include "base/log.h"
#include "engine/assets.h"

namespace {

/// Comes with the game.
constexpr const char* SHIPPED = "assets/paint/";
constexpr std::int64_t SHIPPED_SEED = 4242;

/// What the pictures of a set may take on the graphics chip.
constexpr std::size_t BUDGET = 56 << 20;
/// Seconds for which tiles wait for a player who looks from afar.
constexpr double KEPT = 20;

constexpr const char* GROUND[] = {"overview",     "splat_macro", "splat_weights",
                                  "splat_detail", "splat_var",   "splat_dirt"};

}  // namespace

LandPaint::LandPaint(const MapLand& land) : land_(land) {}

std::string LandPaint::tile_name(int x, int y) { return fmt::format("t_{}_{}", x, y); }

void LandPaint::find_set() {
    if (forest_ == land_.kingdom.forest_version()) return;
    forest_ = land_.kingdom.forest_version();
    is_accepted_ = false;
    ++version_;
    pictures_.clear();
    if (!land_.is_ring) return;
    if (!tried.empty()) open(tried + '/');
    const bool is_shipped = land_.kingdom.size() == Kingdom::SIZE && land_.kingdom.seed() == SHIPPED_SEED;
    if (!is_accepted_ && is_shipped) open(SHIPPED);
}

void LandPaint::open(const std::string& folder) {
    const auto manifest = assets::read(folder + "manifest.json");
    if (!manifest) return;
    set_ = {};
    if (const auto fault = json::parse(*manifest, set_); fault || !set_.fits(land_.kingdom))
        return logs::warning("{}: this painted ground is not that of the land", folder);
    folder_ = folder;
    is_accepted_ = true;
    window_ = {};
    want_pictures({});
}

LandPaint::Window LandPaint::window_for(const Rect& view, double zoom) const {
    if (zoom < NEAR) return {};
    const double side = PaintedLand::TILE * land_.tile;
    const int count = (land_.kingdom.size() + PaintedLand::TILE - 1) / PaintedLand::TILE;
    const auto tile = [&](double at, int more) {
        return std::clamp(math::to_int(std::floor(at / side)) + more, 0, count);
    };
    return {tile(view.left, -1), tile(view.top, -1), tile(view.right, 2), tile(view.bottom, 2)};
}

void LandPaint::look(const Rect& view, double zoom) {
    find_set();
    if (!is_accepted_) return;
    const Window seen = window_for(view, zoom);
    const Vec2 at = view.center() / (PaintedLand::TILE * land_.tile);
    const Vec2 middle{std::floor(at.x), std::floor(at.y)};
    if (seen.empty()) {
        if (!window_.empty()) empty_since_ = clocks::steady();
        window_ = seen;
        if (empty_since_ > 0 && clocks::steady() > empty_since_ + KEPT) {
            empty_since_ = 0;
            want_pictures(at);
        }
        return;
    }
    empty_since_ = 0;
    if (seen == window_ && middle == middle_) return;
    window_ = seen;
    middle_ = middle;
    want_pictures(at);
}

/// The ground's own, and then tiles, the nearest first, as far as there is room.
void LandPaint::want_pictures(Vec2 middle) {
    struct Tile {
        double distance;
        int y, x;
        auto operator<=>(const Tile&) const = default;
    };
    std::vector<Tile> tiles;
    for (int y = window_.top; y < window_.bottom; ++y)
        for (int x = window_.left; x < window_.right; ++x)
            tiles.push_back({(Vec2{x + 0.5, y + 0.5} - middle).length_squared(), y, x});
    std::ranges::sort(tiles);

    std::unordered_map<std::string, Texture> wanted;
    std::size_t taken = 0;
    const auto want = [&](const std::string& name, std::size_t budget) {
        const PaintedLand::File* const file = set_.files.find(name + ".ctex");
        if (!file) return true;
        taken += file->chip;
        if (taken > budget) return false;
        const auto known = pictures_.find(name);
        wanted[name] = known != pictures_.end()
                           ? known->second
                           : Texture::load(folder_ + name + ".ctex", Texture::When::LATER);
        return true;
    };
    for (const char* const name : GROUND) want(name, ~std::size_t{0});
    for (const Tile& tile : tiles)
        if (!want(tile_name(tile.x, tile.y), BUDGET)) break;
    pictures_ = std::move(wanted);
}

void LandPaint::finish() const {
    for (const auto& [name, picture] : pictures_) picture.wait();
}

Texture LandPaint::picture(const std::string& name) const {
    const auto known = pictures_.find(name);
    return known != pictures_.end() ? known->second : Texture();
}
