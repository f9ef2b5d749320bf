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

/// Everything at holes on one side goes towards the middle, and pushes its neighbours on if it shall.
std::vector<double> moved_aside(const std::vector<Rect>& items, std::span<const Rect> holes, double width,
                                int way, bool pushes) {
    const auto beside = [](const Rect& a, const Rect& b) { return a.top < b.bottom && b.top < a.bottom; };
    std::vector<std::size_t> order(items.size());
    std::iota(order.begin(), order.end(), std::size_t{0});
    std::ranges::sort(order, {}, [&](std::size_t i) { return way * items[i].left; });

    std::vector<double> shifts(items.size(), 0);
    for (std::size_t n = 0; n < order.size(); ++n) {
        const std::size_t i = order[n];
        const Rect& item = items[i];
        if (item.width() <= 0 || item.width() >= width / 2) continue;
        double shift = 0;
        for (const Rect& hole : holes) {
            if (!beside(item, {0, hole.top - BESIDE_HOLE, 0, hole.bottom + BESIDE_HOLE})) continue;
            if ((hole.center().x < width / 2) != (way > 0)) continue;
            shift = std::max(
                shift, way > 0 ? hole.right + BESIDE_HOLE - item.left : item.right - hole.left + BESIDE_HOLE);
        }
        for (std::size_t m = 0; m < n && pushes; ++m) {
            const std::size_t j = order[m];
            const double gap = way > 0 ? item.left - items[j].right : items[j].left - item.right;
            const double moved = way * shifts[j];
            if (moved > 0 && gap >= -TOUCHING && beside(item, items[j]))
                shift = std::max(shift, moved - gap + std::min(gap, BESIDE_HOLE));
        }
        if (shift > 0) shifts[i] = way * shift;
    }
    return shifts;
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
        std::vector<double> moved = moved_aside(items, holes, width, way, true);
        const auto leaves = [&](std::size_t i) {
            return moved[i] != 0 && (items[i].left + moved[i] < 0 || items[i].right + moved[i] > width);
        };
        // Without room for all of them, only those move that touch a hole.
        for (std::size_t i = 0; i < items.size(); ++i)
            if (leaves(i)) moved = moved_aside(items, holes, width, way, false);
        for (std::size_t i = 0; i < items.size(); ++i)
            if (moved[i] != 0) shifts[i] = moved[i];
    }
    return shifts;
}

HudRoot::HudRoot(const Canvas& canvas) : canvas(canvas) {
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
    pad_dp = dp;
    fit();
}

void HudRoot::fit() {
    const double unit = 1 / canvas.scale();
    const Sides& safe = device().safe_area;
    const Sides insets{safe.left * unit, safe.top * unit, safe.right * unit, safe.bottom * unit};
    const bool has_pad = (device().mobile() || UI::dpi_override > 0) && pad_dp > 0;
    const double pad = has_pad ? std::max(0.0, UI::dp(pad_dp) - ROUNDED) : 0;

    Row* const resources = find<Row>("res_row");
    Control* const bag = find("items_btn");
    std::optional<safe_area::Row> row;
    if (resources && bag) {
        const int gaps = std::max(0, static_cast<int>(resources->children().size()) - 1);
        const double width = resources->needed_width() + (safe_area::WIDE_GAP - row_gap) * gaps;
        row = {bag->on_canvas().right - on_canvas().left + BESIDE_HOLE, width, gaps};
    }
    const safe_area::Fit fit = safe_area::fit(canvas.size(), insets, holes(), pad, row);
    const Sides& m = fit.margins;
    place(FULL, {m.left, m.top, -m.right, -m.bottom});
    if (resources && std::exchange(row_gap, fit.row_gap) != fit.row_gap) resources->set_gap(row_gap);
    if (std::exchange(row_out, fit.row_out) != row_out) resized();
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
        if (child->name() == "res_row") places.back() = places.back().moved({row_out, 0});
    }
    std::vector<Rect> here = holes();
    for (Rect& hole : here) hole = hole.moved(item().position() * -1);
    const std::vector<double> shifts = safe_area::shifts(places, here, size.x);
    aside.clear();
    for (std::size_t i = 0; i < parts.size(); ++i) {
        put(*parts[i], places[i].moved({shifts[i], 0}));
        if (shifts[i] != 0) aside[parts[i]] = shifts[i];
    }
}

std::vector<Rect> HudRoot::holes() const {
    const double unit = 1 / canvas.scale();
    std::vector<Rect> holes;
    for (const Rect& hole : device().cutouts)
        holes.push_back({hole.left * unit, hole.top * unit, hole.right * unit, hole.bottom * unit});
    return holes;
}
