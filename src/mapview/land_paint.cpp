#include "mapview/land_paint.h"

#include <fmt/core.h>

#include <algorithm>

#include "base/clock.h"
#include "base/json_reader.h"
#include "base/log.h"
#include "engine/assets.h"
#include "engine/graphics_memory.h"
#include "kingdom/gate_views.h"

namespace {

/// Comes with the game.
constexpr const char* SHIPPED = "assets/paint/";
constexpr std::int64_t SHIPPED_SEED = 4242;

/// What the pictures of a set may take on the graphics chip.
constexpr std::size_t BUDGET = 48 << 20;
/// Seconds for which tiles wait for a player who looks from afar.
constexpr double KEPT = 20;
/// Tiles to each side of the player's city that are fetched before he sees them.
constexpr int AROUND_HOME = 2;

constexpr const char* COVER = "occ.bin";
constexpr const char* GROUND[] = {"overview",     "splat_macro", "splat_weights",
                                  "splat_detail", "splat_var",   "splat_dirt"};

std::string file_of(const std::string& name) { return name + ".ctex"; }

/// Painted bridges where the land has none: the map then draws its own.
void tell_stray_bridges(const PaintedLand& set, const Terrain& terrain) {
    constexpr int TOLD = 4;
    int count = 0;
    std::string places;
    for (const Vec2 p : set.bridges_in_ground) {
        const bool is_known = std::ranges::any_of(terrain.lines(), [p](const WaterLine& line) {
            return std::ranges::any_of(line.bridges, [p](const Bridge& bridge) {
                return ((bridge.a + bridge.b) / 2).distance(p) < 1;
            });
        });
        if (!is_known && ++count <= TOLD) places += fmt::format(" ({:.1f}, {:.1f})", p.x, p.y);
    }
    if (count > 0)
        logs::warning(
            "bridges_in_ground: {} точек манифеста не совпали ни с одним мостом (мост рисует код):{}", count,
            places);
}

/// Gates of the ground need pictures that cover whoever is behind them. Without, the map draws its own.
void choose_gates(PaintedLand& set, const Terrain& terrain, bool takes_all) {
    if (set.gates_in_ground.empty() && !takes_all) return;
    const GateViews views;
    if (takes_all) set.gates_in_ground = views.ground_points();
    for (const WaterLine& line : terrain.lines())
        for (const Bridge& gate : line.bridges) {
            if (!gate.kind || !set.has_gate(gate) || views.ground(gate.p)) continue;
            logs::warning("врата {} в земле по манифесту, а слоя кладки в сборке нет — рисую кодом",
                          GateViews::key(gate.p));
            std::erase_if(set.gates_in_ground, [&](Vec2 p) { return PaintedLand::is_gate(gate, p); });
        }
}

}  // namespace

LandPaint::LandPaint(const MapLand& land, PaintCache* server, const MapTrials& trials)
    : land_(land),
      trials_(trials),
      is_large_(land.is_ring && land.kingdom.size() > 2 * Kingdom::SIZE),
      server_(is_large_ ? server : nullptr) {}

std::string LandPaint::tile_name(int x, int y) { return fmt::format("t_{}_{}", x, y); }

void LandPaint::find_set() {
    const int offer = server_ ? server_->version() : 0;
    if (forest_ == land_.kingdom.forest_version() && offer_ == offer) return;
    forest_ = land_.kingdom.forest_version();
    offer_ = offer;
    is_accepted_ = false;
    from_ = nullptr;
    stand_ = nullptr;
    ++version_;
    pictures_.clear();
    wanted_.clear();
    covers_.clear();
    cover_file_.reset();
    if (is_large_ && trials_.stand) return open_stand();
    if (!trials_.has_paint) return;
    if (!land_.is_ring || (!tried.empty() && open_folder(tried + '/'))) return;
    if (land_.kingdom.size() == Kingdom::SIZE && land_.kingdom.seed() == SHIPPED_SEED) open_folder(SHIPPED);
    if (server_ && !server_->manifest().empty() && !open(server_->manifest(), ""))
        logs::warning("map_view: земля с сервера {} не совпала с географией мира — прежняя земля",
                      server_->url());
}

bool LandPaint::open_folder(const std::string& folder) {
    const auto manifest = assets::read(folder + "manifest.json");
    if (manifest && open(*manifest, folder)) return true;
    logs::warning("map_view: рисованная земля {} не совпала с географией мира — прежняя земля", folder);
    return false;
}

bool LandPaint::open(const std::string& manifest, const std::string& folder) {
    set_ = {};
    if (json::parse(manifest, set_) || !set_.fits(land_.kingdom)) return false;
    folder_ = folder;
    if (folder.empty()) from_ = server_;
    begin();
    return true;
}

void LandPaint::open_stand() {
    stand_ = &*trials_.stand;
    set_ = stand_->set();
    constexpr const char* DIRT = "splat_dirt";
    set_.files[file_of(DIRT)] = {};
    pictures_[DIRT] = Texture(SplatStand::worn_earth(land_.kingdom));
    begin();
}

void LandPaint::begin() {
    is_accepted_ = true;
    tell_stray_bridges(set_, land_.kingdom.terrain());
    choose_gates(set_, land_.kingdom.terrain(), trials_.has_gates_in_ground);
    window_ = {};
    choose_pictures(land_.game.home_pos() / PaintedLand::TILE);
}

std::string LandPaint::path_of(const std::string& name) const {
    if (stand_) return stand_->path_of(name);
    return from_ ? from_->path(file_of(name)) : folder_ + file_of(name);
}

LandPaint::Window LandPaint::window_for(const Rect& view, double zoom) const {
    if (zoom < GroundLook::NEAR) return {};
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
        if (!window_.empty()) drops_at_ = clocks::steady() + KEPT;
        window_ = seen;
        if (drops_at_ > 0 && clocks::steady() >= drops_at_) {
            drops_at_ = 0;
            choose_pictures(at);
        }
    } else {
        drops_at_ = 0;
        if (seen != window_ || middle != middle_) {
            window_ = seen;
            middle_ = middle;
            choose_pictures(at);
        }
    }
    if (from_) read_pictures();
}

void LandPaint::leave() {
    if (drops_at_ > 0) drops_at_ = clocks::steady();
}

/// The nearest ones first.
std::vector<std::pair<int, int>> LandPaint::tiles_around(const Window& window, Vec2 middle) const {
    struct Tile {
        double distance;
        int y, x;
        auto operator<=>(const Tile&) const = default;
    };
    std::vector<Tile> tiles;
    for (int y = window.top; y < window.bottom; ++y)
        for (int x = window.left; x < window.right; ++x)
            tiles.push_back({(Vec2{x + 0.5, y + 0.5} - middle).length_squared(), y, x});
    std::ranges::sort(tiles);
    std::vector<std::pair<int, int>> places;
    for (const Tile& tile : tiles) places.emplace_back(tile.x, tile.y);
    return places;
}

/// The ground's own, and then tiles, as far as there is room.
void LandPaint::choose_pictures(Vec2 middle) {
    wanted_.clear();
    std::size_t taken = 0;
    const auto want = [&](const std::string& name, std::size_t budget) {
        const PaintedLand::File* const file = set_.files.find(file_of(name));
        if (!file) return true;
        taken += file->chip;
        if (taken <= budget) wanted_.push_back(name);
        return taken <= budget;
    };
    for (const char* const name : GROUND) want(name, ~std::size_t{0});
    for (const auto& [x, y] : tiles_around(window_, middle))
        if (!want(tile_name(x, y), trials_.paint_memory > 0 ? trials_.paint_memory : BUDGET)) break;
    std::erase_if(pictures_,
                  [this](const auto& one) { return std::ranges::find(wanted_, one.first) == wanted_.end(); });
    if (from_) {
        const Vec2 home = land_.game.home_pos() / PaintedLand::TILE;
        const int x = math::to_int(std::floor(home.x)), y = math::to_int(std::floor(home.y));
        std::vector<std::string> now, soon;
        for (const std::string& name : wanted_) now.push_back(file_of(name));
        now.insert(now.begin() + std::min<std::ptrdiff_t>(std::size(GROUND), std::ssize(now)), COVER);
        for (const auto& [column, row] :
             tiles_around({x - AROUND_HOME, y - AROUND_HOME, x + AROUND_HOME + 1, y + AROUND_HOME + 1},
                          Vec2{x + 0.5, y + 0.5}))
            soon.push_back(file_of(tile_name(column, row)));
        from_->want(std::move(now), std::move(soon));
        arrived_ = -1;
    }
    read_pictures();
}

/// Those that lie on this device.
void LandPaint::read_pictures() {
    if (from_)
        std::erase_if(pictures_, [this](const auto& one) {
            const bool is_broken = one.second.state() == Texture::State::ABSENT;
            if (is_broken) from_->spoil(file_of(one.first));
            return is_broken;
        });
    if (from_ && std::exchange(arrived_, from_->arrived()) == from_->arrived()) return;
    for (const std::string& name : wanted_) {
        if (pictures_.contains(name)) continue;
        if (const std::string path = path_of(name); !path.empty())
            pictures_.emplace(name, Texture::load(path, Texture::When::LATER));
    }
}

void LandPaint::keep() {
    if (window_.empty()) return;
    // On a small phone the city may have taken their room. Until they are back, the far view stands in.
    const auto has_gone = [](const auto& one) {
        return !graphics_memory::keep(one.second) && one.first != GROUND[0];
    };
    if (std::erase_if(pictures_, has_gone) == 0) return;
    ++version_;
    arrived_ = -1;
    read_pictures();
}

void LandPaint::finish() const {
    for (const auto& [name, picture] : pictures_) picture.wait();
}

LandPaint::Held LandPaint::held() const {
    const auto is_tile = [](const auto& one) {
        return one.first.starts_with("t_") && one.second.state() == Texture::State::READY;
    };
    return {static_cast<int>(std::ranges::count_if(pictures_, is_tile)), static_cast<int>(covers_.size())};
}

const std::vector<land_cover::Run>& LandPaint::cover(int x, int y) const {
    static const std::vector<land_cover::Run> NONE;
    if (!is_accepted_) return NONE;
    if (!cover_file_) {
        const std::string path = stand_  ? stand_->path_of(COVER)
                                 : from_ ? from_->path(COVER)
                                         : folder_ + COVER;
        if (!path.empty()) cover_file_ = assets::read(path).value_or("");
        if (!cover_file_) return NONE;
    }
    const auto [known, is_new] = covers_.try_emplace({x, y});
    if (is_new) {
        known->second = land_cover::read(*cover_file_, x, y);
        std::ranges::stable_sort(known->second, {}, &land_cover::Run::x);
    }
    return known->second;
}

Texture LandPaint::picture(const std::string& name) const {
    const auto known = pictures_.find(name);
    return known != pictures_.end() ? known->second : Texture();
}
