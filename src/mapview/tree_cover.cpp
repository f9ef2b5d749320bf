#include "mapview/tree_cover.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

using Body = TreeCover::Body;

/// A thing stands before somebody when it stands lower by more than this.
constexpr double APART = 2;

Rect around(std::span<const Body> bodies) {
    Rect all = bodies.front().area;
    for (const auto& [area, foot] : bodies)
        all = {std::min(all.left, area.left), std::min(all.top, area.top), std::max(all.right, area.right),
               std::max(all.bottom, area.bottom)};
    return all;
}

struct Span {
    double top, bottom;
};

/// What of a run is seen before those who are behind it.
std::vector<Span> seen_parts(const land_cover::Run& run, std::span<const Body> bodies) {
    std::vector<Span> parts;
    for (const auto& [area, foot] : bodies) {
        if (run.foot <= foot || run.x + land_cover::STRIP <= area.left || run.x >= area.right) continue;
        Span part{std::max(1.0 * run.top, area.top), std::min(1.0 * run.bottom, area.bottom)};
        if (part.top >= part.bottom) continue;
        // Nothing is drawn twice: the edges of trees are half clear.
        std::erase_if(parts, [&](const Span& other) {
            const bool meets = other.top <= part.bottom && other.bottom >= part.top;
            if (meets) part = {std::min(other.top, part.top), std::max(other.bottom, part.bottom)};
            return meets;
        });
        parts.push_back(part);
    }
    return parts;
}

/// What covers them on one tile, in pixels of the tile. Neighbours of the same height are one piece.
std::vector<Rect> pieces_in(const std::vector<land_cover::Run>& runs, std::span<const Body> bodies) {
    const Rect all = around(bodies);
    std::vector<Rect> pieces;
    const auto first = std::ranges::lower_bound(runs, all.left - land_cover::STRIP, {},
                                                [](const auto& run) { return 1.0 * run.x; });
    for (auto run = first; run != runs.end() && run->x < all.right; ++run)
        for (const Span& part : seen_parts(*run, bodies)) {
            const auto beside = std::ranges::find_if(pieces, [&](const Rect& other) {
                return other.right == run->x && other.top == part.top && other.bottom == part.bottom;
            });
            if (beside == pieces.end())
                pieces.push_back({1.0 * run->x, part.top, 1.0 * run->x + land_cover::STRIP, part.bottom});
            else
                beside->right = run->x + land_cover::STRIP;
        }
    return pieces;
}

}  // namespace

TreeCover::Drawn TreeCover::draw(Item& item, std::span<const Body> bodies) const {
    item.clear();
    item.set_material(current_);
    if (bodies.empty() || !is_seen()) return {};
    const double side = PaintedLand::TILE * tile_, pixel = side / PaintedLand::TILE_PIXELS;
    const auto place = [side](double at) { return math::to_int(std::floor(at / side)); };
    const Rect all = around(bodies);
    Drawn drawn;
    std::vector<Body> on_tile(bodies.size());
    for (int y = place(all.top); y <= place(all.bottom); ++y)
        for (int x = place(all.left); x <= place(all.right); ++x) {
            const std::vector<land_cover::Run>& runs = paint_.cover(x, y);
            if (runs.empty()) continue;
            const Vec2 corner{x * side, y * side};
            std::ranges::transform(bodies, on_tile.begin(), [&](const Body& body) {
                const Rect area = body.area.moved(-corner);
                return Body{{area.left / pixel, area.top / pixel, area.right / pixel, area.bottom / pixel},
                            (body.foot + APART - corner.y) / pixel};
            });
            const std::vector<Rect> pieces = pieces_in(runs, on_tile);
            if (pieces.empty()) continue;
            drawn.pieces += static_cast<int>(pieces.size());
            const Texture picture = paint_.tile(x, y);
            drawn.is_whole = drawn.is_whole && picture;
            const double rim = paint_.set()->rim,
                         scale = (picture.width() - 2 * rim) / PaintedLand::TILE_PIXELS;
            for (const Rect& piece : pieces)
                item.draw_texture_part(
                    picture,
                    Rect{piece.left * pixel, piece.top * pixel, piece.right * pixel, piece.bottom * pixel}
                        .moved(corner),
                    Rect{piece.left * scale, piece.top * scale, piece.right * scale, piece.bottom * scale}
                        .moved({rim, rim}),
                    trials_.tree_cover);
        }
    return drawn;
}

void add_bodies(std::vector<TreeCover::Body>& bodies, std::span<const BattleFigure> soldiers) {
    constexpr double AROUND = 4, BELOW = 8;  // their arms swing, and their shadows lie before them
    double foot = -std::numeric_limits<double>::infinity();
    for (const BattleFigure& soldier : soldiers) foot = std::max(foot, soldier.ground.y);
    for (const BattleFigure& soldier : soldiers) {
        Rect area = soldier.box().grown(AROUND);
        area.bottom = std::max(area.bottom, soldier.ground.y + BELOW);
        bodies.push_back({area, foot});
    }
}

void TreesBefore::draw(const TreeCover& trees, Item& to, double foot, std::vector<Body> bodies) {
    constexpr double NEXT = 0.01;  // so little lower, nothing else comes between
    if (!trees.is_seen()) return clear();
    if (std::exchange(layer_, &to) != &to) item_.set_parent(&to);
    item_.set_position({0, foot + NEXT});
    cover_.set_position({0, -foot - NEXT});
    if (bodies == drawn_) {
        cover_.set_material(trees.look());
    } else {
        const TreeCover::Drawn now = trees.draw(cover_, bodies);
        drawn_ = now.is_whole ? std::move(bodies) : std::vector<Body>();
        pieces_ = now.pieces;
    }
    trees.count(pieces_);
}

void TreesBefore::clear() {
    drawn_.clear();
    if (std::exchange(pieces_, 0) > 0) cover_.clear();
}
