#include "nav/territory.h"

#include <algorithm>

#include "content/data.h"
#include "content/game.h"

namespace {

struct Piece {
    Vec2 from, to;
    double cost = 0;
    std::size_t leg = 0;
    bool is_own = false;

    double length() const { return from.distance(to); }
};

/// Cuts the way into pieces of at most a cell, of which each counts as own ground or not by its middle. Legs
/// that stay away from there remain whole. Stops where `visit(piece)` answers true.
template <class Visit>
void for_pieces(std::span<const Vec2> path, const Territory& territory, Visit visit) {
    const KingdomRules& rules = data().game.kingdom;
    const double faster = 1 + std::min(rules.land_speed, rules.march_terrain_cap.value_or(rules.land_speed));
    for (std::size_t leg = 0; leg + 1 < path.size(); ++leg) {
        const Vec2 from = path[leg], to = path[leg + 1];
        const double length = from.distance(to);
        const bool is_near = std::ranges::any_of(territory.circles, [=](const Territory::Circle& circle) {
            return geometry::segment_distance(circle.at, from, to) <= circle.radius;
        });
        const int count = is_near ? std::max(1, math::to_int(std::ceil(length))) : 1;
        for (int i = 0; i < count; ++i) {
            const bool is_own = is_near && territory.holds(from.lerp(to, (i + 0.5) / count));
            const Piece piece{from.lerp(to, 1.0 * i / count), from.lerp(to, (i + 1.0) / count),
                              length / count / (is_own ? faster : 1), leg, is_own};
            if (visit(piece)) return;
        }
    }
}

}  // namespace

bool Territory::holds(Vec2 p) const {
    return std::ranges::any_of(circles,
                               [p](const Circle& circle) { return p.distance(circle.at) <= circle.radius; });
}

double path_cost(std::span<const Vec2> path, const Territory& territory) {
    double cost = 0;
    for_pieces(path, territory, [&](const Piece& piece) {
        cost += piece.cost;
        return false;
    });
    return cost;
}

double path_bonus(std::span<const Vec2> path, const Territory& territory) {
    double own = 0, length = 0;
    for_pieces(path, territory, [&](const Piece& piece) {
        length += piece.length();
        if (piece.is_own) own += piece.length();
        return false;
    });
    return length > 0 ? own / length : 0;
}

Along along_cost(std::span<const Vec2> path, double share, const Territory& territory) {
    double left = path_cost(path, territory) * math::clamp(share, 0, 1);
    Along along{path.back(), path.size() < 2 ? 0 : path.size() - 2};
    if (share >= 1) return along;
    for_pieces(path, territory, [&](const Piece& piece) {
        if (left > piece.cost) {
            left -= piece.cost;
            return false;
        }
        along = {piece.cost > 0 ? piece.from.lerp(piece.to, left / piece.cost) : piece.from, piece.leg};
        return true;
    });
    return along;
}
