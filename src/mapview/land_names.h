#pragma once

#include <string_view>

#include "mapview/painter.h"

/// The names of the lands, in large faint letters over the whole kingdom. They keep off the HUD, the player's
/// city, all signs and each other, and don't jump while he looks around.
class MapLandNames : public MapPainter {
  public:
    explicit MapLandNames(const MapStage& stage);
    void update(const MapFrame& frame) override;

    /// A place for a name: the middle of its baseline.
    struct Candidate {
        Vec2 at;
        double icons = 0;  ///< how much of signs and their names it covers
        double cost = 0;   ///< the same, and a little for the way from the middle of the land
    };
    struct Name {
        std::string_view text;
        Vec2 land;  ///< the middle of the land
        double width = 0;
        std::vector<Candidate> candidates;
        std::vector<Rect> blocks;  ///< what stands near them
        Item item{};
    };

  private:
    double letter_size(double zoom) const;
    void find_blocks(const MapFrame& frame);
    void place_all(const MapFrame& frame);
    void lay_out(const MapFrame& frame, std::span<const Rect> hud);
    void record_glow();

    const MapStage stage_;
    Item item_, glow_{&item_};
    std::vector<Name> names_;
    std::vector<Rect> blocks_;  ///< of all the land
    double size_ = 0;           ///< of the letters

    // For what they were placed last.
    int zoom_step_ = 0;
    Vec2 home_;
    std::uint64_t world_ = 0;
    double placed_at_ = -1e9;
    /// For what they were laid out last.
    struct View {
        double top = 0, left = 0;
        std::size_t hud = 0;
        Vec2 canvas;
        bool operator==(const View&) const = default;
    };
    View seen_;
};

namespace land_names {

/// What a name at a place covers of the blocks: the sum of their shares.
double covered(Vec2 at, double width, double size, std::span<const Rect> blocks);

/// The place of each name, or nothing where it has to stay away. `top` is the lower edge of the HUD's upper
/// bar, `hud` the rest of it, `is_strict` keeps names off everything.
std::vector<std::optional<Vec2>> laid_out(std::span<const MapLandNames::Name> names, double size, double top,
                                          std::span<const Rect> hud, double map_height, bool is_strict);

}  // namespace land_names
