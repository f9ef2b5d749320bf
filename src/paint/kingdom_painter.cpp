#include "paint/kingdom_painter.h"

#include <atomic>
#include <cstring>
#include <exception>
#include <map>
#include <mutex>
#include <thread>

#include "base/digest.h"
#include "base/files.h"
#include "base/json_writer.h"
#include "paint/chip.h"
#include "paint/cover.h"
#include "paint/finished_tiles.h"
#include "paint/ground.h"
#include "paint/patterns.h"
#include "paint/scenery.h"

namespace paint {

namespace {

constexpr int TILE = PaintedLand::TILE;
constexpr int PX = PaintedLand::TILE_PIXELS / TILE;  // pixels to a cell
constexpr int FAR_SIDE = 4096, FAR_MOST = 8;         // of the far view: in all, and to a cell at most

/// Calls `work(number)` for each number on all cores. What one of them throws comes out in the end.
template <class Work>
void in_parallel(int count, Work work) {
    std::atomic<int> next = 0;
    std::exception_ptr trouble;
    std::mutex lock;
    {
        std::vector<std::jthread> threads;
        for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
            threads.emplace_back([&] {
                try {
                    for (int n; (n = next++) < count;) work(n);
                } catch (...) {
                    const std::lock_guard guard(lock);
                    trouble = std::current_exception();
                    next = count;
                }
            });
    }
    if (trouble) std::rethrow_exception(trouble);
}

/// The tiles that a screen can show.
struct View {
    int left = 0, top = 0, right = 0, bottom = 0;  ///< the last two are outside
    bool has(int x, int y) const { return x >= left && x < right && y >= top && y < bottom; }
};
View view_around(const std::optional<Vec2>& cell, int tiles, Vec2 cells) {
    if (!cell) return {0, 0, tiles, tiles};
    const auto tile = [&](double at) {
        return std::clamp(math::to_int(std::floor(at / TILE)), 0, tiles - 1);
    };
    return {tile(cell->x - cells.x / 2), tile(cell->y - cells.y / 2), tile(cell->x + cells.x / 2) + 1,
            tile(cell->y + cells.y / 2) + 1};
}

class KingdomPainter {
  public:
    KingdomPainter(const Kingdom& kingdom, const Request& request)
        : request_(request),
          side_(kingdom.size()),
          tiles_((side_ + TILE - 1) / TILE),
          // A wide screen at the zoom where the far view takes over, and at the widest.
          near_(view_around(request.around, tiles_, {150, 80})),
          wide_(view_around(request.around, tiles_, {330, 175})),
          world_(kingdom),
          ground_(side_),
          far_(std::min(FAR_SIDE, FAR_MOST * side_), std::min(FAR_SIDE, FAR_MOST * side_)),
          far_px_((2 * far_.width() + side_ - 1) / side_),
          far_trees_(std::clamp(16.f / static_cast<float>(far_px_), 1.f, 2.2f)),
          far_sprites_(whole(static_cast<float>(far_px_) * far_trees_ + 0.5f)),
          cover_(static_cast<std::size_t>(tiles_ * tiles_)) {
        const Geography marks = geography::of(kingdom.terrain());
        land_.geo = marks.geo, land_.geo_shape = marks.geo_shape, land_.geo_v = marks.geo_v;
        if (const FieldMask* const forest = kingdom.forest()) land_.fmask = forest->digest;
        land_.seed = kingdom.seed(), land_.size = side_, land_.exact = true, land_.rim = PaintedLand::RIM;
        land_.painter = PaintedLand::PAINTER;
        if (world_.has_bridges)
            for (const WaterLine& river : kingdom.terrain().rivers())
                for (const Bridge& bridge : river.bridges)
                    if (!bridge.kind) land_.bridges_in_ground.push_back((bridge.a + bridge.b) / 2);
    }

    void paint() {
        folder_ = request_.folder + '/' + land_.geo + '/';
        files::make_folders(folder_);
        files::remove(folder_ + "manifest.json");
        const FinishedTiles finished(folder_, json::text(land_));
        std::atomic<int> done = 0;
        const int width = wide_.right - wide_.left, all = width * (wide_.bottom - wide_.top);
        in_parallel(all, [&](int n) {
            const int x = wide_.left + n % width, y = wide_.top + n / width;
            if (request_.around) {
                paint_tile(x, y);
            } else if (const auto tile = finished.take_up(name_of(x, y))) {
                put_in(x, y, *tile);
            } else {
                paint_tile(x, y);
                finished.keep(name_of(x, y), finished_tile(x, y));
            }
            request_.tell(++done, all);
        });
        write_maps();
        write_manifest();
    }

  private:
    static constexpr int AROUND = 1;  ///< cells of its neighbours that are painted with a tile

    static std::string name_of(int x, int y) { return "t_" + std::to_string(x) + '_' + std::to_string(y); }
    std::vector<land_cover::Run>& cover(int x, int y) {
        return cover_[static_cast<std::size_t>(y * tiles_ + x)];
    }

    /// Calls `use(first, count)` for each row of pixels that a tile has in the pictures of the whole land.
    template <class Use>
    void each_row(int x, int y, Use use) {
        const auto rows = [&](Picture& picture, auto first) {
            const int left = first(x * TILE), right = std::min(first((x + 1) * TILE), picture.width());
            for (int row = first(y * TILE); row < std::min(first((y + 1) * TILE), picture.height()); ++row)
                use(&picture.at(left, row), static_cast<std::size_t>(right - left));
        };
        rows(ground_.colours, [](int cell) { return cell * Ground::COLOURS; });
        rows(ground_.weights, [](int cell) { return cell; });
        rows(ground_.dirt, [](int cell) { return cell; });
        rows(far_, [this](int cell) { return far_pixel(cell); });
    }

    FinishedTile finished_tile(int x, int y) {
        FinishedTile tile{.cover = cover(x, y)};
        each_row(x, y, [&](const Pixel* first, std::size_t count) {
            tile.pixels.append(reinterpret_cast<const char*>(first), count * sizeof(Pixel));
        });
        const std::lock_guard guard(lock_);
        if (const auto own = written_.find(name_of(x, y) + ".ctex"); own != written_.end())
            tile.picture = own->second;
        return tile;
    }

    void put_in(int x, int y, const FinishedTile& tile) {
        const char* from = tile.pixels.data();
        each_row(x, y, [&](Pixel* first, std::size_t count) {
            std::memcpy(first, from, count * sizeof(Pixel));
            from += count * sizeof(Pixel);
        });
        cover(x, y) = tile.cover;
        const std::lock_guard guard(lock_);
        if (tile.picture.bytes > 0) written_[name_of(x, y) + ".ctex"] = tile.picture;
    }

    void paint_tile(int x, int y) {
        const Land land(world_, x * TILE, y * TILE, TILE);
        ground_.paint(land, x * TILE, y * TILE, TILE);
        paint_far(land, x * TILE, y * TILE);
        if (!near_.has(x, y)) return;
        Tile tile(world_, land, x * TILE - AROUND, y * TILE - AROUND, TILE + 2 * AROUND, PX);
        paint_scenery(tile, sprites_);
        cover(x, y) = find_cover(tile, AROUND);
        constexpr int SIDE = PaintedLand::TILE_PIXELS + 2 * PaintedLand::RIM,
                      BESIDE = AROUND * PX - PaintedLand::RIM;
        Picture picture(SIDE, SIDE);
        bool is_empty = true;
        for (int j = 0; j < picture.height(); ++j)
            for (int i = 0; i < picture.width(); ++i) {
                const Paint& p = tile.canvas.at(BESIDE + i, BESIDE + j);
                picture.at(i, j) = {byte(p.c.r), byte(p.c.g), byte(p.c.b), byte(p.a)};
                is_empty = is_empty && picture.at(i, j).a == 0;
            }
        if (!is_empty) write(name_of(x, y), for_chip(picture, ChipPicture::Kind::clear_blocks));
    }

    /// Cells to a pixel of the far view, and its first pixel whose middle lies behind a cell's edge.
    float far_scale() const { return static_cast<float>(side_) / static_cast<float>(far_.width()); }
    int far_pixel(int cell) const { return whole(static_cast<float>(cell) / far_scale() + 0.5f); }

    /// A tile's part of the far view: the pixels whose middle lies in it.
    void paint_far(const Land& land, int left, int top) {
        Tile tile(world_, land, left, top, TILE, far_px_);
        paint_scenery(tile, far_sprites_, far_trees_);
        const float scale = far_scale();
        const auto range = [&](float from, float to) {  // in pixels of the tile
            const int a = std::clamp(whole(from + 0.5f), 0, tile.canvas.width - 1);
            return std::pair(a, std::clamp(whole(to + 0.5f), a + 1, tile.canvas.width));
        };
        for (int v = far_pixel(top); v < std::min(far_pixel(top + TILE), far_.height()); ++v)
            for (int u = far_pixel(left); u < std::min(far_pixel(left + TILE), far_.width()); ++u) {
                const float x = static_cast<float>(u) * scale, y = static_cast<float>(v) * scale;
                const auto [x0, x1] = range(tile.column(x), tile.column(x + scale));
                const auto [y0, y1] = range(tile.row(y), tile.row(y + scale));
                Paint sum;
                for (int j = y0; j < y1; ++j)
                    for (int i = x0; i < x1; ++i)
                        sum.c = sum.c + tile.canvas.at(i, j).c, sum.a += tile.canvas.at(i, j).a;
                const float share = 1.f / static_cast<float>((x1 - x0) * (y1 - y0));
                const Tone c = far_colour(land, x + scale / 2, y + scale / 2, {sum.c * share, sum.a * share});
                far_.at(u, v) = {byte(c.r), byte(c.g), byte(c.b), 255};
            }
    }

    void write_maps() {
        using Kind = ChipPicture::Kind;
        const Patterns patterns;
        // Only the far view is ever drawn smaller than it is, and what repeats.
        const std::function<void()> works[] = {
            [&] { write("overview", for_chip(far_, Kind::blocks)); },
            [&] { write("splat_macro", for_chip(ground_.colours, Kind::blocks, false)); },
            [&] { write("splat_weights", for_chip(ground_.weights, Kind::plain, false)); },
            [&] { write("splat_dirt", for_chip(ground_.dirt, Kind::grey, false)); },
            [&] { write("splat_detail", for_chip(patterns.kinds, Kind::plain)); },
            [&] { write("splat_var", for_chip(patterns.variation, Kind::grey)); },
            [&] { write_file("occ.bin", land_cover::write(tiles_, tiles_, cover_), 0); },
            // What stands on the small map has a pad of the grass around it.
            [&] {
                if (side_ == Kingdom::SIZE) write_file("pad_kind.png", ground_.meadows().to_png(), 0);
            }};
        in_parallel(static_cast<int>(std::size(works)), [&](int n) { works[n](); });
    }

    void write(const std::string& name, const ChipPicture& picture) {
        write_file(name + ".ctex", picture.pack(), picture.weight());
    }

    void write_file(const std::string& name, const std::string& bytes, std::size_t chip) {
        files::replace(folder_ + name, bytes);
        const std::lock_guard guard(lock_);
        written_[name] = {bytes.size(), digest::hex(digest::md5(bytes)), chip};
    }

    void write_manifest() {
        for (const auto& [name, file] : written_) land_.files[name] = file;
        for (const std::string& name : files::list(folder_))  // of an older painting
            if (!written_.contains(name)) files::remove(folder_ + name);
        files::replace(folder_ + "manifest.json", json::text(land_));
    }

    const Request& request_;
    const int side_, tiles_;
    const View near_, wide_;
    const World world_;
    Ground ground_;
    Picture far_;
    const int far_px_;       ///< the far view is painted twice as large as it is seen
    const float far_trees_;  ///< in it trees are so much larger that they are told apart
    const Sprites sprites_{PX}, far_sprites_;
    std::vector<std::vector<land_cover::Run>> cover_;
    PaintedLand land_;
    std::string folder_;
    std::mutex lock_;
    std::map<std::string, PaintedLand::File> written_;  ///< in the order of their names, whoever was first
};

}  // namespace

void paint_kingdom(const Kingdom& kingdom, const Request& request) {
    KingdomPainter(kingdom, request).paint();
}

}  // namespace paint
