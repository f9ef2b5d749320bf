/*
 * Turns strokes into strips of quads along a line, and gives polygons a soft edge. `set_line`
 * first puts the cleaned points into `scratch.line`, `fade_ends` may lengthen them, `rail` moves
 * that line sideways, and `lengthwise` fills the space between two such rails. `scratch.opacity`
 * has one entry for each point of the line and has to change along with it. Dashes go through the
 * same path one by one, as short lines of two points.
 */
#include <algorithm>
#include <cmath>

#include "engine/drawing/mesh_builder.h"

void MeshBuilder::add(const Recording::Stroke& stroke) {
    const auto points = std::span(recording_.points).subspan(stroke.points.first, stroke.points.count);
    // Both cases measure something in pixels, which a change of scale would make wrong.
    if (stroke.smooth || stroke.width < 0) mesh_.scalable = false;
    const float width = stroke.width < 0 ? pixel_ : stroke.width;
    if (stroke.dash > 0)
        dashes(points, stroke, width);
    else
        line(points, width, stroke);
}

void MeshBuilder::dashes(std::span<const Point> points, const Recording::Stroke& stroke, float width) {
    // `done` is the length already passed. With dashes of 4 and a first piece of 10, the dash from
    // 8 to 12 is cut at 10; the next piece starts at -fmod(10, 8) = -2 and draws the remaining 0
    // to 2.
    const float period = 2 * stroke.dash;
    float done = 0;
    for (std::size_t i = 1; i < points.size(); ++i) {
        const Point start = points[i - 1], way = points[i] - start;
        const float length = way.length();
        if (length <= 0) continue;
        // A dash that a bend cuts goes on behind it.
        for (float from = -std::fmod(done, period); from < length; from += period) {
            const float to = std::min(from + stroke.dash, length);
            if (to <= 0) continue;
            const Point dash[] = {start + way * (std::max(from, 0.0F) / length), start + way * (to / length)};
            line(dash, width, stroke);
        }
        done += length;
    }
}

void MeshBuilder::line(std::span<const Point> points, float width, const Recording::Stroke& stroke) {
    const bool closed = stroke.closed;
    if (!set_line(points, closed)) return;
    if (stroke.smooth && !closed) fade_ends();

    // What is thinner than a pixel is drawn as a fainter one.
    const Colour colour =
        stroke.smooth && width < pixel_ ? stroke.colour.faded(width / pixel_) : stroke.colour;
    // The full colour ends half a pixel inside the edge and the fade half a pixel outside. A width
    // of 3 pixels has a core of 1 to each side and fades out at 2. Below one pixel the core is 0
    // and only the two fades are left.
    const float core = stroke.smooth ? std::max((width - pixel_) / 2, 0.0F) : width / 2;
    std::vector<Point>&inner = scratch.inner, &outer = scratch.outer;
    rail(core, closed, outer);
    rail(-core, closed, inner);
    lengthwise(outer, inner, colour, colour, closed);
    if (!stroke.smooth) return;
    // `inner` still holds the rail at `-core` here, so this side must be drawn before the lists
    // are filled for the other.
    rail(-core - pixel_, closed, outer);
    lengthwise(inner, outer, colour, invisible(colour), closed);
    rail(core, closed, inner);
    rail(core + pixel_, closed, outer);
    lengthwise(inner, outer, colour, invisible(colour), closed);
}

/// Notes the line without repeated points; false when nothing is left of it.
bool MeshBuilder::set_line(std::span<const Point> points, bool closed) {
    std::vector<Point>& line = scratch.line;
    line.clear();
    // Two equal neighbours would make a piece without a direction, which `rail` needs. For the
    // same reason a closed line drops a last point that repeats the first.
    for (const Point p : points)
        if (line.empty() || p != line.back()) line.push_back(p);
    if (closed && line.size() > 1 && line.front() == line.back()) line.pop_back();
    scratch.opacity.assign(line.size(), 1);
    return line.size() > 1;
}

void MeshBuilder::soft_edge(std::span<const Point> polygon, const Colour& colour) {
    if (!set_line(polygon, true)) return;
    mesh_.scalable = false;
    // Twice the signed area; its sign tells which way round the points go. For (0,0), (1,0),
    // (1,1), (0,1) it is 2, and a positive distance in `rail` then leads outward.
    float area = 0;
    for (std::size_t i = 0; i < polygon.size(); ++i)
        area += polygon[i].cross(polygon[(i + 1) % polygon.size()]);
    rail(area > 0 ? pixel_ : -pixel_, true, scratch.outer);
    lengthwise(scratch.line, scratch.outer, colour, invisible(colour), true);
}

/// Both ends fade over one pixel.
void MeshBuilder::fade_ends() {
    std::vector<Point>& line = scratch.line;
    const auto half_pixel = [this](Point from, Point to) {
        const Point way = to - from;
        const float length = way.length();
        // At most half the piece, so that the two ends of a very short line meet in its middle and
        // don't cross.
        return way * (std::min(pixel_, length) / length / 2);
    };
    // Needs the two points that `set_line` ensures, and both steps are taken before either end
    // moves. A line from 0 to 10 becomes -0.5, 0.5, 9.5, 10.5 with the opacities 0, 1, 1, 0.
    const Point at_front = half_pixel(line[0], line[1]), at_back = half_pixel(line.end()[-1], line.end()[-2]);
    const Point first = line.front() - at_front, last = line.back() - at_back;
    line.front() = line.front() + at_front;
    line.back() = line.back() + at_back;
    line.insert(line.begin(), first);
    line.push_back(last);
    scratch.opacity.assign(line.size(), 1);
    scratch.opacity.front() = scratch.opacity.back() = 0;
}

/// The line moved sideways, mitred at its bends, but there by no more than twice the distance.
void MeshBuilder::rail(float distance, bool closed, std::vector<Point>& result) const {
    const std::vector<Point>& line = scratch.line;
    const std::size_t count = line.size();
    const auto side = [](std::size_t from, std::size_t to) {
        const Point way = scratch.line[to] - scratch.line[from];
        const float length = way.length();
        return length > 0 ? Point{way.y / length, -way.x / length} : Point{};
    };
    result.resize(count);
    for (std::size_t i = 0; i < count; ++i) {
        const bool starts = i == 0 && !closed, ends = i + 1 == count && !closed;
        const Point after = ends ? side(i - 1, i) : side(i, (i + 1) % count);
        const Point before = starts ? after : side((i + count - 1) % count, i);
        const Point middle = before + after;
        const float length = middle.length();
        // Where the line turns straight back, the two sides cancel out and the middle has no
        // direction, so the side of the next piece is used.
        const Point way = length > 1e-3F ? middle * (1 / length) : after;
        // Dividing by the cosine of half the bend keeps the width even: a right angle moves the
        // point by 1.41 times the distance. The lower limit of 0.5 stops sharp bends from growing
        // long spikes.
        result[i] = line[i] + way * (distance / std::max(way.dot(after), 0.5F));
    }
}

void MeshBuilder::lengthwise(std::span<const Point> left, std::span<const Point> right, const Colour& on_left,
                             const Colour& on_right, bool closed) {
    const std::size_t count = left.size();
    // A closed line starts with the piece from the last point to the first; an open one has one
    // piece fewer than points.
    for (std::size_t i = closed ? 0 : 1; i < count; ++i) {
        const std::size_t last = (i + count - 1) % count;
        Corner* const corners = quad({}, left[last], left[i], right[i], right[last]);
        set_colour(corners[0], on_left.faded(scratch.opacity[last]));
        set_colour(corners[1], on_left.faded(scratch.opacity[i]));
        set_colour(corners[2], on_right.faded(scratch.opacity[i]));
        set_colour(corners[3], on_right.faded(scratch.opacity[last]));
    }
}
