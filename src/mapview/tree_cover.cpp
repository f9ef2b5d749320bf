#include "mapview/tree_cover.h"

#include <algorithm>
#include <cmath>

namespace {

/// A thing stands before somebody when it stands lower by more than this.
constexpr double APART = 2;

/// What covers `area` on one tile, in pixels of the tile. Neighbours of the same height are one piece.
std::vector<Rect> pieces_in(const std::vector<land_cover::Run>& runs, const Rect& area, double foot) {
    std::vector<Rect> pieces;
    const auto first = std::ranges::lower_bound(runs, area.left - land_cover::STRIP, {},
                                                [](const auto& run) { return 1.0 * run.x; });
    for (auto run = first; run != runs.end() && run->x < area.right; ++run) {
        if (run->foot <= foot) continue;
        const Rect piece{std::max(1.0 * run->x, area.left), std::max(1.0 * run->top, area.top),
                         std::min(1.0 * run->x + land_cover::STRIP, area.right),
                         std::min(1.0 * run->bottom, area.bottom)};
        if (piece.left >= piece.right || piece.top >= piece.bottom) continue;
        const auto beside = std::ranges::find_if(pieces, [&](const Rect& other) {
            return other.right == piece.left && other.top == piece.top && other.bottom == piece.bottom;
        });
        if (beside == pieces.end())
            pieces.push_back(piece);
        else
            beside->right = piece.right;
    }
    return pieces;
}

}  // namespace

bool draw_tree_cover(Item& item, const LandPaint& paint, double tile, const Rect& area, double foot) {
    const double side = PaintedLand::TILE * tile, pixel = side / PaintedLand::TILE_PIXELS;
    const auto place = [side](double at) { return math::to_int(std::floor(at / side)); };
    bool is_whole = true;
    for (int y = place(area.top); y <= place(area.bottom); ++y)
        for (int x = place(area.left); x <= place(area.right); ++x) {
            const Vec2 corner{x * side, y * side};
            const auto on_tile = [&](const Rect& r) {
                return Rect{(r.left - corner.x) / pixel, (r.top - corner.y) / pixel,
                            (r.right - corner.x) / pixel, (r.bottom - corner.y) / pixel};
            };
            const std::vector<Rect> pieces =
                pieces_in(paint.cover(x, y), on_tile(area), (foot + APART - corner.y) / pixel);
            if (pieces.empty()) continue;
            const Texture picture = paint.tile(x, y);
            is_whole = is_whole && picture;
            const double scale = 1.0 * picture.width() / PaintedLand::TILE_PIXELS;
            for (const Rect& piece : pieces)
                item.draw_texture_part(
                    picture,
                    Rect{piece.left * pixel, piece.top * pixel, piece.right * pixel, piece.bottom * pixel}
                        .moved(corner),
                    {piece.left * scale, piece.top * scale, piece.right * scale, piece.bottom * scale});
        }
    return is_whole;
}
