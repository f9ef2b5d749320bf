#pragma once

#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/texture.h"
#include "kingdom/land_cover.h"
#include "mapview/land.h"
#include "mapview/trials.h"
#include "wire/paint_cache.h"

/// The painted ground of the land that the map shows. It alone knows whether there is one; its pictures are
/// in memory as far as the map needs them.
class LandPaint {
  public:
    /// `server` brings that of a large kingdom; null where there is none.
    LandPaint(const MapLand& land, PaintCache* server, const MapTrials& trials);

    /// A folder with a set that is taken before all others, if it fits: to try one out.
    static inline std::string tried;

    /// The set in use, or null where the ground is not painted, or not to be seen yet.
    const PaintedLand* set() const { return is_accepted_ && picture("overview") ? &set_ : nullptr; }
    /// Changes with the set, and when its pictures are read anew.
    int version() const { return version_; }

    /// Sees to what the map needs for a view, which is in map pixels.
    void look(const Rect& view, double zoom);

    /// The player leaves the map: tiles that only wait for him to look closer go.
    void leave();

    /// To be called in each frame that shows the map: from near, what it may show next stays on the graphics
    /// chip.
    void keep();

    /// Reads at once what is still on its way: to see the map as it will be.
    void finish() const;

    /// How much of what the map needs has come from the server.
    PaintCache::Progress progress() const { return from_ ? from_->progress() : PaintCache::Progress(); }

    /// Tiles from the first to the last one, these outside.
    struct Window {
        int left = 0, top = 0, right = 0, bottom = 0;
        bool has(int x, int y) const { return x >= left && x < right && y >= top && y < bottom; }
        bool empty() const { return left >= right || top >= bottom; }
        bool operator==(const Window&) const = default;
    };
    /// Those that are in sight, and their neighbours; none from afar.
    const Window& window() const { return window_; }

    /// A picture of the set, by its name without the ending. Absent when there is none; what is still being
    /// read can already be drawn.
    Texture picture(const std::string& name) const;
    Texture tile(int x, int y) const { return picture(tile_name(x, y)); }

    /// How many pictures of tiles are in memory, and of how many it is known what stands there.
    struct Held {
        int pictures = 0, covers = 0;
    };
    Held held() const;

    /// What stands there and hides armies, from left to right.
    const std::vector<land_cover::Run>& cover(int x, int y) const;

  private:
    static std::string tile_name(int x, int y);
    void find_set();
    /// Where no folder is given, its files come from the server.
    bool open(const std::string& manifest, const std::string& folder);
    bool open_folder(const std::string& folder);
    void open_stand();
    void begin();
    std::string path_of(const std::string& name) const;
    std::vector<std::pair<int, int>> tiles_around(const Window& window, Vec2 middle) const;
    Window window_for(const Rect& view, double zoom) const;
    void choose_pictures(Vec2 middle);
    void read_pictures();

    const MapLand& land_;
    const MapTrials& trials_;
    const bool is_large_;  ///< its ground lies on a server
    PaintCache* const server_;
    std::uint64_t forest_ = ~std::uint64_t{0};  ///< its version when the set was looked for,
    int offer_ = -1;                            ///< and that of what the server has
    std::string folder_;
    PaintCache* from_ = nullptr;         ///< the server, if the set is its
    const SplatStand* stand_ = nullptr;  ///< or a developer's folder
    PaintedLand set_;
    bool is_accepted_ = false;
    int version_ = 0;
    Window window_;
    Vec2 middle_;                      ///< the tile there
    double drops_at_ = 0;              ///< when tiles go that are no longer in sight; 0 when there are none
    std::vector<std::string> wanted_;  ///< pictures, the most urgent first
    int arrived_ = 0;                  ///< from the server, when they were last looked for
    std::unordered_map<std::string, Texture> pictures_;
    mutable std::optional<std::string> cover_file_;
    mutable std::map<std::pair<int, int>, std::vector<land_cover::Run>> covers_;  ///< of tiles asked for
};
