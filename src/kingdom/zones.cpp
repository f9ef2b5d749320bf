#include "kingdom/zones.h"

#include <algorithm>

Ring::Ring(std::vector<Vec2> corners) : corners_(std::move(corners)) {
    near_ = corners_.front().length();
    for (std::size_t i = 0; i < corners_.size(); ++i) {
        const Vec2 next = corners_[(i + 1) % corners_.size()];
        // A side may pass nearer to the centre than both its corners, but never farther away.
        near_ = std::min(near_, geometry::segment_distance({}, corners_[i], next));
        far_ = std::max(far_, next.length());
    }
}

Ring::Side Ring::side_at(double angle) const {
    const double place = angle / math::TAU * static_cast<double>(corners_.size());
    const auto i = math::to_int<std::size_t>(math::mod(place, static_cast<double>(corners_.size())));
    return {corners_[i], corners_[(i + 1) % corners_.size()]};
}

bool Ring::encloses(Vec2 point) const {
    const double distance = point.length();
    // An empty ring has both limits at 0, so it encloses nothing and never looks for a side.
    if (distance < near_) return true;
    if (distance >= far_) return false;
    const auto [from, to] = side_at(point.angle());
    // The cross product with the side's direction is the same all along its line and smaller
    // towards the centre.
    return point.cross(to - from) < from.cross(to - from);
}

Ring::Spot Ring::at_angle(double angle) const {
    const auto [from, to] = side_at(angle);
    const Vec2 along = to - from, ray = Vec2::at_angle(angle);
    return {ray * (from.cross(along) / ray.cross(along)), along.normalised()};
}

Zones::Border::Border(const std::vector<Vec2>& river) {
    for (const Vec2 point : river) {
        const double distance = point.length();
        const double reach = river_.empty() ? 0 : std::max(river_.back().reach, distance);
        // The first reach is 0, so distances short of the river's start give its first point.
        // Distances 5, 9, 7, 12 become reaches 0, 9, 9, 12; at 10 the segment from 7 to 12 is
        // taken, at a share of 0.6.
        river_.push_back({point, distance, reach});
    }
    // An end needs a point before it, so a river has to have at least two points.
    std::uint16_t end = 1;
    for (int distance = 0; distance <= river_.back().reach; ++distance) {
        while (river_[end].reach < distance) ++end;
        ends_.push_back(end);
    }
}

Vec2 Zones::Border::at_distance(double distance) const {
    if (river_.empty()) return ray_;
    if (distance > river_.back().reach) return river_.back().at;
    std::size_t end = ends_[static_cast<std::size_t>(distance)];
    while (river_[end].reach < distance) ++end;
    const Point &from = river_[end - 1], &to = river_[end];
    const double share = (distance - from.distance) / std::max(0.001, to.distance - from.distance);
    return from.at.lerp(to.at, math::clamp(share, 0, 1));
}

Zone Zones::zone_of(Vec2 point) const {
    const Vec2 place = point - center;
    // The centre has no direction; it belongs to the throne even when that ring is empty.
    if (place.length_squared() < 1e-6 || throne.encloses(place)) return THRONE;
    if (venets.encloses(place)) return RING_III;
    return ridge.encloses(place) ? RING_II : RING_I;
}

namespace {

/// Whether a turn from `from`, clockwise as the player sees it, meets `point` before `to`.
bool meets_first(Vec2 from, Vec2 point, Vec2 to) {
    const auto beyond_half = [from](Vec2 v) {
        const double side = from.cross(v);
        return side < 0 || (side == 0 && from.dot(v) < 0);
    };
    const bool point_beyond = beyond_half(point), to_beyond = beyond_half(to);
    // Within one half the cross product gives the order. A point on `from` counts and one on `to`
    // does not, so neighbouring sectors never both claim their common border.
    return point_beyond == to_beyond ? point.cross(to) > 0 : to_beyond;
}

}  // namespace

Race Zones::sector_of(Vec2 point) const {
    const Zone zone = zone_of(point);
    if (zone != RING_I && zone != RING_II) return Race::none;
    const Vec2 place = point - center;
    const double distance = place.length();
    for (const Sector& sector : sectors)
        if (meets_first(borders[sector.from].at_distance(distance), place,
                        borders[sector.to].at_distance(distance)))
            return sector.race;
    return Race::none;
}
