/*
 * Turns discs and boxes into quads whose edges fade over a pixel. A disc is one square that the
 * shader cuts round. A box is a row of closed outlines, one inside the other, filled by a fan and
 * joined by bands; its shadow is put down first and an uneven border last. Bands join points by
 * index, so outlines that are joined must come from `outline` with the same area, radii and
 * `reach`. They lie in the shared `scratch` lists, which later steps overwrite, so the order of
 * steps counts.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/drawing/mesh_builder.h"

// Edges fade over one pixel, half of it inside.

namespace {

constexpr float TURN = 2 * std::numbers::pi_v<float>;

Point at_angle(float angle) { return {std::cos(angle), std::sin(angle)}; }

}  // namespace

// Keeps the gap between arc and straight piece near a tenth of a pixel, up to the limit of 256. A
// quarter circle with a radius of 16 pixels gets 7 * 4 * 0.25 = 7 pieces. A radius of 0 still
// gives 1, so callers can divide by the result.
int MeshBuilder::steps(float radius, float share) const {
    return std::clamp(static_cast<int>(std::ceil(7 * std::sqrt(radius * scale_) * share)), 1, 256);
}

void MeshBuilder::add(const Recording::Disc& disc) {
    const Point& at = disc.centre;
    // The shader measures the hole as a part of the radius; -1 stands for none.
    const float radius = disc.radius, hole = disc.hole > 0 ? disc.hole / radius : -1;
    const Area area{at.x - radius, at.y - radius, at.x + radius, at.y + radius};
    leave_out(corners_of(area.grown(pixel_)));
    rectangle({.discs = true}, area, {-1, -1, 1, 1}, disc.colour);
    // These are the four corners that `rectangle` has just added, so nothing may be added in
    // between.
    Corner* const corners = &mesh_.corners.back() - 3;
    for (int i = 0; i < 4; ++i) {
        corners[i].slot = Corner::DISC;
        corners[i].across = static_cast<std::int16_t>(hole * Corner::MOST);
    }
}

/// The edge of a box, moved inward. Outside, corners are round up to the distance `reach`. How many points
/// there are does not depend on `inset`.
void MeshBuilder::outline(const Area& area, const Box::Corners& radii, float inset, float reach,
                          std::vector<Point>& result) const {
    const float most = std::min(area.right - area.left, area.bottom - area.top) / 2;
    result.clear();
    const auto corner = [&](Point at, Point inward, double wanted, float start) {
        const float radius = std::min(static_cast<float>(wanted), most);
        const bool sharp = radius + reach <= 0;
        // While the inset is below the radius, the centre stays and only the bend shrinks: radius
        // 10 and inset 3 give a bend of 7 around a centre 10 from both sides. From inset 10 on,
        // the bend is 0 and the points meet in one corner.
        const float bend = sharp ? 0 : std::max(radius - inset, 0.0F);
        const Point centre = at + inward * (inset + bend);
        // Counted from `radius + reach`, not from `bend`, which changes with the inset. A sharp
        // corner gives the same point twice.
        const int count = sharp ? 1 : steps(radius + reach, 0.25F);
        for (int i = 0; i <= count; ++i) {
            const float angle = (start + static_cast<float>(i) / static_cast<float>(count)) * TURN / 4;
            result.push_back(centre + at_angle(angle) * bend);
        }
    };
    // With y pointing down, quarter 2 runs from left to top, so the four arcs join into one loop.
    corner({area.left, area.top}, {1, 1}, radii.top_left, 2);
    corner({area.right, area.top}, {-1, 1}, radii.top_right, 3);
    corner({area.right, area.bottom}, {-1, -1}, radii.bottom_right, 0);
    corner({area.left, area.bottom}, {1, -1}, radii.bottom_left, 1);
}

void MeshBuilder::add(const Recording::BoxShape& shape) {
    mesh_.scalable = false;
    const Box& box = recording_.boxes[shape.box];
    if (box.shadow.a > 0 && box.shadow_size > 0) shadow(shape.area, box);

    std::vector<Point>&inner = scratch.inner, &outer = scratch.outer;
    const bool even = box.border_width == Sides(box.border_width.left);
    const float border = even ? static_cast<float>(box.border_width.left) : 0, half = pixel_ / 2;
    // An unseen fill or border takes its neighbour's colour with no opacity, so the fade between
    // them passes through no foreign colour.
    const Colour fill = box.fill.a > 0 || border <= 0 ? box.fill : invisible(box.border);
    const Colour edge = border <= 0 ? fill : box.border.a > 0 ? box.border : invisible(fill);

    outline(shape.area, box.radius, border + half, 0, inner);
    if (fill.a > 0) fan(inner, fill);
    if (border > 0) {
        // With a border of 3 and a pixel of 1 the insets are 3.5, 2.5, 0.5 and -0.5. For borders
        // thinner than a pixel, both middle ones become half the border and don't cross.
        outline(shape.area, box.radius, std::max(border - half, border / 2), 0, outer);
        band(inner, outer, fill, edge);
        outline(shape.area, box.radius, std::min(half, border / 2), 0, inner);
        band(outer, inner, edge, edge);
    }
    outline(shape.area, box.radius, -half, 0, outer);
    band(inner, outer, edge, invisible(edge));
    if (!even) uneven_border(shape.area, box);
}

/// Straight bars along the sides.
void MeshBuilder::uneven_border(const Area& area, const Box& box) {
    const Sides& widths = box.border_width;
    const auto bar = [&](const Area& a) {
        if (a.right > a.left && a.bottom > a.top) rectangle({}, a, {0, 0, 1, 1}, box.border);
    };
    const float top = area.top + static_cast<float>(widths.top);
    const float bottom = area.bottom - static_cast<float>(widths.bottom);
    bar({area.left, area.top, area.right, top});
    bar({area.left, bottom, area.right, area.bottom});
    // The side bars end at the top and bottom ones, so a translucent border isn't drawn twice in
    // the corners.
    bar({area.left, top, area.left + static_cast<float>(widths.left), bottom});
    bar({area.right - static_cast<float>(widths.right), top, area.right, bottom});
}

/// It lies only around the box, so that it doesn't darken one that can be seen through.
void MeshBuilder::shadow(const Area& area, const Box& box) {
    constexpr int BANDS = 5;
    const float size = static_cast<float>(box.shadow_size);
    const Point offset(box.shadow_offset);
    const Point centre = Point{area.left + area.right, area.top + area.bottom} * 0.5F + offset;
    const float radius = static_cast<float>(box.radius.widest());
    const Point straight{(area.right - area.left) / 2 - radius, (area.bottom - area.top) / 2 - radius};
    const auto darkness = [&](Point p) {
        const Point from = p - centre;
        // The distance to a rounded box: negative inside, 0 on its edge. With a shadow size of 10,
        // a point 5 outside gets k = 0.5 and a quarter of the opacity.
        const Point beyond{std::abs(from.x) - straight.x, std::abs(from.y) - straight.y};
        const float distance = Point{std::max(beyond.x, 0.0F), std::max(beyond.y, 0.0F)}.length() +
                               std::min(std::max(beyond.x, beyond.y), 0.0F) - radius;
        const float k = std::clamp(1 - distance / size, 0.0F, 1.0F);
        return box.shadow.faded(k * k);
    };

    std::vector<Point>&inner = scratch.inner, &outer = scratch.outer;
    std::vector<Colour>&inner_colours = scratch.inner_colours, &outer_colours = scratch.outer_colours;
    // The offset is added so that the rings also cover the side the shadow is moved to: size 10
    // and offset (0, 4) give rings up to 14 outside the box, 2.8 apart.
    const float reach = size + std::max(std::abs(offset.x), std::abs(offset.y));
    for (int i = 0; i <= BANDS; ++i) {
        outline(area, box.radius, -reach * static_cast<float>(i) / BANDS, reach, outer);
        outer_colours.clear();
        for (const Point p : outer) outer_colours.push_back(darkness(p));
        // The first ring only supplies points and colours; from the second on, each is joined to
        // the one before, and `last` starts at the end to close the loop.
        for (std::size_t at = 0, last = outer.size() - 1; i > 0 && at < outer.size(); last = at++) {
            Corner* const corners = quad({}, inner[last], inner[at], outer[at], outer[last]);
            set_colour(corners[0], inner_colours[last]);
            set_colour(corners[1], inner_colours[at]);
            set_colour(corners[2], outer_colours[at]);
            set_colour(corners[3], outer_colours[last]);
        }
        inner.swap(outer);
        inner_colours.swap(outer_colours);
    }
}
