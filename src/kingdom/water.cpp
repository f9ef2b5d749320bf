#include "kingdom/water.h"

#include <algorithm>

namespace {

constexpr double BUCKET = 8;
constexpr double DECK_EXT = 1.2;  ///< how far the open ground of a bridge reaches beyond its ends
constexpr double DECK_HALF = 1;   ///< and to both sides
constexpr double KEEP_EXT = 3.5;  ///< the same for its approach, where nothing may stand
constexpr double KEEP_HALF = 1.5;

}  // namespace

Water::Water(std::span<const WaterLine> lines) {
    Rect area;
    for (std::size_t place = 0; place < lines.size(); ++place) {
        const WaterLine& line = lines[place];
        for (std::size_t i = 1; i < line.points.size(); ++i) {
            segments_.push_back({line.points[i - 1], line.points[i], place});
            area = Rect::around(std::array{Vec2{area.left, area.top}, Vec2{area.right, area.bottom},
                                           line.points[i - 1], line.points[i]});
        }
        for (const Bridge& bridge : line.bridges)
            decks_.push_back({bridge, (bridge.b - bridge.a).normalised()});
    }
    corner_ = {area.left, area.top};
    columns_ = math::to_int(area.width() / BUCKET) + 1;
    rows_ = math::to_int(area.height() / BUCKET) + 1;

    starts_.resize(static_cast<std::size_t>(columns_) * static_cast<std::size_t>(rows_) + 1);
    const auto for_members = [&](auto visit) {
        for (std::uint32_t i = 0; i < segments_.size(); ++i)
            for_buckets(Rect::around(segments_[i].a, segments_[i].b), [&](std::size_t at) { visit(at, i); });
    };
    for_members([&](std::size_t bucket, std::uint32_t) { ++starts_[bucket]; });
    std::uint32_t end = 0;
    for (std::uint32_t& start : starts_) start = end += start;
    members_.resize(end);
    for_members([&](std::size_t bucket, std::uint32_t segment) { members_[--starts_[bucket]] = segment; });
}

template <class Visit>
void Water::for_buckets(const Rect& area, Visit visit) const {
    const auto line_of = [](double from_corner, int count) {
        return math::clamp(math::to_int(std::floor(from_corner / BUCKET)), 0, count - 1);
    };
    const int left = line_of(area.left - corner_.x, columns_),
              right = line_of(area.right - corner_.x, columns_);
    const int top = line_of(area.top - corner_.y, rows_), bottom = line_of(area.bottom - corner_.y, rows_);
    for (int row = top; row <= bottom; ++row)
        for (int column = left; column <= right; ++column)
            visit(static_cast<std::size_t>(row) * static_cast<std::size_t>(columns_) +
                  static_cast<std::size_t>(column));
}

template <class Look>
bool Water::any_near(const Rect& area, Look look) const {
    bool found = false;
    for_buckets(area, [&](std::size_t bucket) {
        for (std::uint32_t at = starts_[bucket]; !found && at < starts_[bucket + 1]; ++at)
            found = look(segments_[members_[at]]);
    });
    return found;
}

double Water::river_dist(Vec2 p, double within) const {
    double nearest = within * within;
    const auto look = [&](const Segment& segment) {
        nearest = std::min(nearest, segment.distance_squared(p));
        return false;
    };
    any_near(Rect::around(p, p).grown(within), look);
    return nearest < within * within ? std::sqrt(nearest) : within;
}

double Water::bridge_dist(Vec2 p, double ext) const {
    double nearest = NONE * NONE;
    for (const auto& [bridge, along] : decks_)
        nearest =
            std::min(nearest, Segment{bridge.a - along * ext, bridge.b + along * ext}.distance_squared(p));
    return std::sqrt(nearest);
}

bool Water::bridge_ok(Vec2 p, double radius) const {
    return bridge_dist(p, KEEP_EXT) >= radius + KEEP_HALF + 0.75;
}

template <class Look>
bool Water::any_along(Vec2 a, Vec2 b, Look look) const {
    const int pieces = math::to_int(a.distance(b) / BUCKET) + 1;
    for (int i = 0; i < pieces; ++i) {
        // A little more, so that rounding cannot hide a bucket that the line just touches.
        const Rect piece =
            Rect::around(a.lerp(b, 1.0 * i / pieces), a.lerp(b, (i + 1.0) / pieces)).grown(1e-6);
        if (any_near(piece, look)) return true;
    }
    return false;
}

bool Water::crosses(Vec2 a, Vec2 b) const {
    return any_along(a, b, [&](const Segment& s) { return geometry::crossing(a, b, s.a, s.b).has_value(); });
}

std::vector<Water::Crossing> Water::crossings(Vec2 a, Vec2 b) const {
    std::vector<Crossing> found;
    any_along(a, b, [&](const Segment& segment) {
        const auto at = geometry::crossing(a, b, segment.a, segment.b);
        if (at) found.push_back({*at, segment.line});
        return false;
    });
    const auto sort_by = [&found](auto key) {
        std::sort(found.begin(), found.end(),
                  [key](const Crossing& one, const Crossing& other) { return key(one) < key(other); });
    };
    const auto way_to = [&](const Crossing& crossing) { return (crossing.at - a).dot(b - a); };
    // Buckets share segments, and two of a line's segments share each corner.
    sort_by([&](const Crossing& crossing) { return std::pair{crossing.line, way_to(crossing)}; });
    const auto is_same = [](const Crossing& one, const Crossing& other) {
        return one.line == other.line && one.at.distance(other.at) < 1e-6;
    };
    found.erase(std::unique(found.begin(), found.end(), is_same), found.end());
    sort_by([&](const Crossing& crossing) { return std::pair{way_to(crossing), crossing.line}; });
    for (Crossing& crossing : found) crossing.bridge = bridge_at(crossing.at);
    return found;
}

const Bridge* Water::bridge_at(Vec2 p) const {
    const Deck* nearest = nullptr;
    double way = DECK_HALF;
    for (const Deck& deck : decks_) {
        const auto& [bridge, along] = deck;
        const double distance =
            geometry::segment_distance(p, bridge.a - along * DECK_EXT, bridge.b + along * DECK_EXT);
        if (distance <= way) nearest = &deck, way = distance;
    }
    return nearest ? &nearest->bridge : nullptr;
}

std::vector<Vec2> Water::route(Vec2 a, Vec2 b) const {
    if (!crosses(a, b)) return {a, b};
    struct Node {
        Vec2 at;
        double way = NONE;
        std::size_t from = 0;
        bool settled = false;
    };
    constexpr std::size_t START = 0, GOAL = 1;
    // After these two the ends of each bridge follow each other, so a node and its pair differ in the last
    // bit.
    std::vector<Node> nodes{{.at = a, .way = 0}, {.at = b}};
    for (const auto& [bridge, along] : decks_)
        nodes.insert(nodes.end(), {{.at = bridge.a}, {.at = bridge.b}});
    while (!nodes[GOAL].settled) {
        const auto next =
            std::min_element(nodes.begin(), nodes.end(), [](const Node& one, const Node& other) {
                return (one.settled ? NONE : one.way) < (other.settled ? NONE : other.way);
            });
        if (next->settled || next->way == NONE) return {a, b};
        next->settled = true;
        const auto here = static_cast<std::size_t>(next - nodes.begin());
        for (std::size_t to = 0; to < nodes.size(); ++to) {
            const double way = next->way + next->at.distance(nodes[to].at);
            if (nodes[to].settled || way >= nodes[to].way) continue;
            const bool is_bridge = here > GOAL && (here ^ 1) == to;
            if (is_bridge || !crosses(next->at, nodes[to].at)) nodes[to].way = way, nodes[to].from = here;
        }
    }
    std::vector<Vec2> route{b};
    for (std::size_t at = GOAL; at != START; at = nodes[at].from) route.push_back(nodes[nodes[at].from].at);
    std::reverse(route.begin(), route.end());
    return route;
}

void water::band(std::vector<std::uint8_t>& grid, int w, int h, Vec2 a, Vec2 b, double r, std::uint8_t v) {
    const Rect area = Rect::around(a, b).grown(r);
    const int left = std::max(0, math::to_int(std::floor(area.left)));
    const int top = std::max(0, math::to_int(std::floor(area.top)));
    const int right = std::min(w - 1, math::to_int(std::ceil(area.right)));
    const int bottom = std::min(h - 1, math::to_int(std::ceil(area.bottom)));
    for (int y = top; y <= bottom; ++y)
        for (int x = left; x <= right; ++x) {
            const Vec2 p{1.0 * x, 1.0 * y};
            if ((p - geometry::nearest_on_segment(p, a, b)).length_squared() <= r * r)
                grid[static_cast<std::size_t>(y) * static_cast<std::size_t>(w) +
                     static_cast<std::size_t>(x)] = v;
        }
}

void water::deck(std::vector<std::uint8_t>& grid, int w, int h, const Bridge& bridge, std::uint8_t v) {
    const Vec2 ext = (bridge.b - bridge.a).normalised() * DECK_EXT;
    band(grid, w, h, bridge.a - ext, bridge.b + ext, DECK_HALF, v);
}

WaterMask water::water_mask(std::span<const WaterLine> lines, int w, int h) {
    const auto cells = static_cast<std::size_t>(w) * static_cast<std::size_t>(h);
    WaterMask mask{std::vector<std::uint8_t>(cells), std::vector<std::uint8_t>(cells)};
    for (const WaterLine& line : lines)
        for (std::size_t i = 1; i < line.points.size(); ++i)
            band(mask.solid, w, h, line.points[i - 1], line.points[i], Water::BANK, 1);
    // Only now, since a bridge also opens another line that runs beneath it.
    for (const WaterLine& line : lines)
        for (const Bridge& bridge : line.bridges) {
            const Vec2 along = (bridge.b - bridge.a).normalised();
            deck(mask.solid, w, h, bridge, 0);
            band(mask.keep, w, h, bridge.a - along * KEEP_EXT, bridge.b + along * KEEP_EXT, KEEP_HALF, 1);
        }
    return mask;
}
