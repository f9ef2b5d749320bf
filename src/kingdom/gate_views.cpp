/*
 * Reads two tables of gate pictures once and answers from them. For a gate given by its kind, the
 * direction picks a view, whose pixel measures are divided by the set's ppt to lay it out in cells
 * around the door. Gates of the painted ground are found by their place instead. Covers and ground
 * gates share one key, made of tenths of a cell.
 */
#include "kingdom/gate_views.h"

#include <fmt/core.h>

#include "base/files.h"
#include "base/log.h"

namespace {

constexpr double ABOVE_WALL = 0.9;  ///< so high hangs a badge

// A missing file gives an empty table in silence; a broken one is logged, and what was parsed
// before the fault is dropped.
template <class T>
T read_table(const std::string& path) {
    T table;
    const auto text = files::read_if_exists(path);
    const auto fault = text ? json::parse(*text, table) : std::nullopt;
    if (!fault) return table;
    logs::warning("{}: {}", path, fault->text());
    return {};
}

}  // namespace

bool GateTable::read_other(json::Reader& in, std::string_view key) {
    const auto kind = kind_named<GateKind>(key);
    return kind ? json::read(in, kinds[*kind]) : in.skip();
}

// folder_ is declared before both tables and so is set first; they take their paths from it, as
// the argument has been moved from.
GateViews::GateViews(std::string folder)
    : folder_(std::move(folder)),
      gates_(read_table<GateTable>(folder_ + "/gates.json")),
      ground_(read_table<OrderedMap<std::string, GroundGate>>(folder_ + "/ground/gates_ground.json")) {}

/// Tenths of a cell.
std::string GateViews::key(Vec2 p) {
    return fmt::format("{:.0f}_{:.0f}", math::round(p.x * 10), math::round(p.y * 10));
}

/// The whole path of a file, or nothing where there is none.
std::string GateViews::existing(const std::string& file) const {
    const std::string path = folder_ + '/' + file;
    return !file.empty() && files::exists(path) ? path : "";
}

// Opposite directions share a picture, so angles are folded into 180 degrees. The remainder closes
// the half circle: with 4 views 45 degrees apart, 170 degrees rounds to 4 and gives view 0.
const GateView* GateViews::pick(GateKind kind, Vec2 way) const {
    const GateViewSet& set = gates_.kinds[kind];
    if (set.views.empty() || set.step <= 0 || way == Vec2{}) return nullptr;
    const double degrees = math::mod(math::to_degrees(way.angle()), 180);
    return &set.views[math::to_int<std::size_t>(math::round(degrees / set.step)) % set.views.size()];
}

std::optional<GateViews::Placed> GateViews::place(GateKind kind, Vec2 p, Vec2 a, Vec2 b) const {
    const GateView* const view = pick(kind, b - a);
    if (!view) return {};
    const double ppt = gates_.kinds[kind].ppt;
    const Vec2 corner = p - view->anchor / ppt;
    Placed placed;
    placed.file = folder_ + '/' + view->file;
    placed.rect = Rect::sized(corner.x, corner.y, view->size.x / ppt, view->size.y / ppt);
    placed.axis = view->axis;
    placed.door = p;
    for (const Vec2 tower : view->towers) placed.towers.push_back(corner + tower / ppt);
    // Layers need both back and front: without the pair, shadow and doors stay empty too.
    if (const auto back = existing(view->back), front = existing(view->front);
        !back.empty() && !front.empty()) {
        placed.back = back, placed.front = front, placed.shadow = existing(view->shadow);
        const auto* const one = std::get_if<std::string>(&view->doors);
        for (const std::string& door : one ? std::vector{*one} : std::get<1>(view->doors))
            if (const std::string path = existing(door); !path.empty()) placed.doors.push_back(path);
    }
    if (const GateCover* const cover = gates_.occ.find(key(p)))
        placed.occ = {folder_ + '/' + cover->file, cover->rect.rect()};
    return placed;
}

std::optional<Vec2> GateViews::badge_point(GateKind kind, Vec2 p, Vec2 a, Vec2 b) const {
    const GateView* const view = pick(kind, b - a);
    if (!view || !view->top) return {};
    // With the anchor at row 300, the top at row 100 and a ppt of 100, the badge hangs 2 + 0.9
    // cells above p.
    return Vec2{p.x, p.y - (view->anchor.y - *view->top) / gates_.kinds[kind].ppt - ABOVE_WALL};
}

std::optional<GateViews::Ground> GateViews::ground(Vec2 p) const {
    // The exact key goes first; failing that, the first gate in table order whose door is within
    // 1.5 cells, which need not be the nearest.
    const GroundGate* gate = ground_.find(key(p));
    for (auto at = ground_.begin(); !gate && at != ground_.end(); ++at)
        if (at->second.door.distance(p) < 1.5) gate = &at->second;
    if (!gate) return {};
    const std::string front = existing("ground/" + gate->file), full = existing("ground/" + gate->full);
    if (front.empty()) return {};
    const Rect rect = gate->rect.rect();
    Ground ground{
        {front, rect}, gate->wall_top.value_or(Vec2{gate->door.x, rect.top + 0.3 * rect.height()}), {}};
    // The name is tested by itself, because the "ground/" put before it keeps existing() from
    // seeing that it is empty.
    if (!gate->full.empty() && !full.empty()) ground.full = {full, gate->full_rect.rect()};
    return ground;
}

std::optional<Vec2> GateViews::ground_badge_point(Vec2 p) const {
    const auto gate = ground(p);
    if (!gate) return {};
    return Vec2{gate->wall_top.x, std::min(gate->front.rect.top, gate->wall_top.y - 2.6) - ABOVE_WALL};
}

std::vector<Vec2> GateViews::ground_points() const {
    std::vector<Vec2> points;
    for (const auto& [place, gate] : ground_) points.push_back(gate.door);
    return points;
}

std::array<Vec2, 2> GateViews::bridge_towers(Vec2 a, Vec2 b, bool painted) {
    constexpr double ASIDE = 1.9, AHEAD = 1.04 + 0.6;
    // The towers stand 1.64 cells beyond the ends and 1.9 aside, on opposite sides of the way.
    // Both get the same shift down, so it doesn't touch their order.
    const Vec2 along = (b - a).normalised(), down{0, 0.45 + (painted ? 0.39 : 0)};
    const Vec2 first = a - along * AHEAD + along.normal() * ASIDE + down;
    const Vec2 second = b + along * AHEAD - along.normal() * ASIDE + down;
    return first.y <= second.y ? std::array{first, second} : std::array{second, first};
}
