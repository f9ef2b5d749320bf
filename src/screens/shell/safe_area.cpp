#include "screens/shell/safe_area.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/controls.h"
#include "engine/device.h"
#include "kit/scale.h"
#include "kit/settings.h"

namespace {

constexpr double BESIDE_HOLE = 8;  ///< between a hole and what stands beside it
constexpr double TOUCHING = 4;     ///< by which neighbours may lie on each other
constexpr double ROUNDED = 12;     ///< of the pad, which the HUD's own margins bring along
constexpr double LEAST_BESIDE_ROW = 12;

/// The hole alone stands for the inset of its side: only what is beside it has to give way.
void leave_to_holes(Sides& insets, Vec2 screen, std::span<const Rect> holes) {
    for (const Rect& hole : holes) {
        if (hole.left <= 1 && hole.right >= insets.left - 1)
            insets.left = 0;
        else if (hole.right >= screen.x - 1 && screen.x - hole.left >= insets.right - 1)
            insets.right = 0;
        else if (hole.top <= 1)
            insets.top = 0;
    }
}

struct Aside {
    double by = 0;
    std::size_t first = 0;  ///< who stands at a hole, and has pushed it
};

/// Everything at holes on one side goes towards the middle, and pushes its neighbours on, except who moves
/// `alone`.
std::vector<Aside> moved_aside(const std::vector<Rect>& items, std::span<const Rect> holes, double width,
                               int way, const std::vector<bool>& alone) {
    const auto beside = [](const Rect& a, const Rect& b) { return a.top < b.bottom && b.top < a.bottom; };
    std::vector<std::size_t> order(items.size());
    std::iota(order.begin(), order.end(), std::size_t{0});
    std::ranges::sort(order, {}, [&](std::size_t i) { return way * items[i].left; });

    std::vector<Aside> moved(items.size());
    for (std::size_t n = 0; n < order.size(); ++n) {
        const std::size_t i = order[n];
        const Rect& item = items[i];
        if (item.width() <= 0 || item.width() >= width / 2) continue;
        Aside aside{0, i};
        for (const Rect& hole : holes) {
            if (!beside(item, {0, hole.top - BESIDE_HOLE, 0, hole.bottom + BESIDE_HOLE})) continue;
            if ((hole.center().x < width / 2) != (way > 0)) continue;
            aside.by = std::max(aside.by, way > 0 ? hole.right + BESIDE_HOLE - item.left
                                                  : item.right - hole.left + BESIDE_HOLE);
        }
        for (std::size_t m = 0; m < n; ++m) {
            const Aside& other = moved[order[m]];
            const Rect& there = items[order[m]];
            const double gap = way > 0 ? item.left - there.right : there.left - item.right;
            const double pushed = way * other.by - gap + std::min(gap, BESIDE_HOLE);
            if (other.by != 0 && !alone[other.first] && gap >= -TOUCHING && beside(item, there) &&
                pushed > aside.by)
                aside = {pushed, other.first};
        }
        if (aside.by > 0) moved[i] = {way * aside.by, aside.first};
    }
    return moved;
}

}  // namespace

safe_area::Fit safe_area::fit(Vec2 screen, Sides insets, std::span<const Rect> holes, double pad,
                              const std::optional<Row>& row) {
    leave_to_holes(insets, screen, holes);
    double left = std::max(insets.left, pad), right = std::max(insets.right, pad);
    Fit fit{.margins = {0, std::max(insets.top, pad / 2), 0, std::max(insets.bottom, pad / 2)}};
    if (row) {
        const double least = row->from + row->width + ROW_BESIDE;
        if (screen.x - least < left + right) fit.row_gap = NARROW_GAP;
        double room = screen.x - least + (WIDE_GAP - fit.row_gap) * row->gaps;
        // First the row moves into the player's pad, then both pads give way, but never the device's insets.
        double out = math::clamp(left + right - room, 0, right - insets.right);
        room += out;
        if (left + right > room) {
            const double cut = left + right - std::max(room, insets.left + insets.right);
            const double from_left = std::min(cut / 2, left - insets.left);
            left -= from_left;
            right -= std::min(cut - from_left, right - insets.right);
        }
        const double most = std::max(right + ROW_BESIDE - LEAST_BESIDE_ROW, 0.0);
        if (out > most) {
            left -= std::min(out - most, left - insets.left);
            out = most;
        }
        fit.row_out = out;
    }
    fit.margins.left = left;
    fit.margins.right = right;
    return fit;
}

std::vector<double> safe_area::shifts(const std::vector<Rect>& items, std::span<const Rect> holes,
                                      double width) {
    std::vector<double> shifts(items.size(), 0);
    for (const int way : {1, -1}) {
        std::vector<Aside> moved;
        std::vector<bool> alone(items.size());
        for (bool fits = false; !fits;) {
            fits = true;
            moved = moved_aside(items, holes, width, way, alone);
            for (std::size_t i = 0; i < items.size(); ++i) {
                const auto& [by, first] = moved[i];
                const bool leaves = by != 0 && (items[i].left + by < 0 || items[i].right + by > width);
                if (leaves && !alone[first]) alone[first] = true, fits = false;
            }
        }
        for (std::size_t i = 0; i < items.size(); ++i)
            if (moved[i].by != 0) shifts[i] = moved[i].by;
    }
    return shifts;
}

HudRoot::HudRoot(const Canvas& canvas) : canvas_(canvas) {
    place(FULL);
    // The device can report its safe area late, and the row of resources grows with its numbers.
    every(0.5, [this] { fit(); });
}

double HudRoot::edge_pad() { return settings::get(settings::EDGE_PAD); }

void HudRoot::set_edge_pad(double dp) {
    settings::set(settings::EDGE_PAD, dp);
    try_edge_pad(dp);
}

void HudRoot::try_edge_pad(double dp) {
    pad_dp_ = dp;
    fit();
}

void HudRoot::fit() {
    const double unit = 1 / canvas_.scale();
    const Sides& safe = device().safe_area;
    const Sides insets{safe.left * unit, safe.top * unit, safe.right * unit, safe.bottom * unit};
    const bool has_pad = (device().mobile() || UI::dpi_override > 0) && pad_dp_ > 0;
    const double pad = has_pad ? std::max(0.0, UI::dp(pad_dp_) - ROUNDED) : 0;

    Row* const resources = find<Row>("res_row");
    Control* const bag = find("items_btn");
    std::optional<safe_area::Row> row;
    if (resources && bag) {
        const int gaps = std::max(0, static_cast<int>(resources->children().size()) - 1);
        const double width = resources->needed_width() + (safe_area::WIDE_GAP - row_gap_) * gaps;
        row = {bag->on_canvas().right - on_canvas().left + BESIDE_HOLE, width, gaps};
    }
    const safe_area::Fit fit = safe_area::fit(canvas_.size(), insets, holes(), pad, row);
    const Sides& m = fit.margins;
    place(FULL, {m.left, m.top, -m.right, -m.bottom});
    if (resources && std::exchange(row_gap_, fit.row_gap) != fit.row_gap) resources->set_gap(row_gap_);
    if (std::exchange(row_out_, fit.row_out) != row_out_ || holes() != arranged_around_) resized();
}

std::vector<Control*> HudRoot::parts() const {
    constexpr double ALL = 0.9;  // of its width
    std::vector<Control*> parts;
    for (const auto& child : children())
        if (child->shown() && child->size().x < ALL * size().x) parts.push_back(child.get());
    return parts;
}

void HudRoot::arrange(Vec2 size) {
    Control::arrange(size);
    std::vector<Control*> parts;
    std::vector<Rect> places;
    for (const auto& child : children()) {
        if (!child->visible()) continue;
        const Vec2 at = child->item().position(), extent = child->size();
        parts.push_back(child.get());
        places.push_back(Rect::sized(at.x, at.y, extent.x, extent.y));
        if (child->name() == "res_row") places.back() = places.back().moved({row_out_, 0});
    }
    arranged_around_ = holes();
    std::vector<Rect> here = arranged_around_;
    for (Rect& hole : here) hole = hole.moved(item().position() * -1);
    const std::vector<double> shifts = safe_area::shifts(places, here, size.x);
    aside_.clear();
    for (std::size_t i = 0; i < parts.size(); ++i) {
        put(*parts[i], places[i].moved({shifts[i], 0}));
        if (shifts[i] != 0) aside_[parts[i]] = shifts[i];
    }
}

std::vector<Rect> HudRoot::holes() const {
    const double unit = 1 / canvas_.scale();
    std::vector<Rect> holes;
    for (const Rect& hole : device().cutouts)
        holes.push_back({hole.left * unit, hole.top * unit, hole.right * unit, hole.bottom * unit});
    return holes;
}
