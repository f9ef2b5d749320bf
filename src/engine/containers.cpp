/*
 * Measures and places children in rows, columns, grids, flowing lines and margins. Widths are
 * settled first, because a child's height is asked for at a given width; the height and `arrange`
 * methods therefore repeat the same width calculation and must stay in step. Children that are not
 * visible are dropped at the start and take neither room nor gap. Rows, columns and grids describe
 * their lines as `Part`s, which `share_out` fits to the room. Setters end in `resized()`, as they
 * alter what the container needs.
 */
#include "engine/containers.h"

#include <algorithm>
#include <numeric>
#include <span>

namespace {

// The pointers belong to the parent and hold only as long as its children stay; callers use them
// within one call.
std::vector<Control*> visible_children(const Control& parent) {
    std::vector<Control*> children;
    children.reserve(parent.children().size());
    for (const auto& child : parent.children())
        if (child->visible()) children.push_back(child.get());
    return children;
}

double widest(const std::vector<Control*>& children) {
    double width = 0;
    for (const Control* child : children) width = std::max(width, child->needed_width());
    return width;
}

/// What one child, row or column needs in one direction, and then gets.
struct Part {
    // `share` is the weight with which a part takes spare room; at 0 it keeps its `length`.
    double length = 0, share = 0;

    // A grid line serves all its cells, so the largest need and the largest share count.
    void make_room(double needed, double wanted_share) {
        length = std::max(length, needed);
        share = std::max(share, wanted_share);
    }
};

double gaps_between(std::size_t count, double gap) {
    // `count` is unsigned: without the test, 0 - 1 would wrap to a huge number.
    return count > 1 ? gap * static_cast<double>(count - 1) : 0;
}

double total(const std::vector<Part>& parts, double gap) {
    return std::accumulate(parts.begin(), parts.end(), gaps_between(parts.size(), gap),
                           [](double sum, const Part& part) { return sum + part.length; });
}

/// Lets the parts that expand share what the others leave over.
void share_out(std::vector<Part>& parts, double room, double gap) {
    // Example: room 300, gap 10, and parts that need 50 (share 0), 30 (share 1) and 180 (share 1).
    // After gaps and the fixed part 230 is left, 115 for each share. The third needs more and
    // keeps 180, so the second gets the remaining 50, and all of it adds up to 300.
    room -= gaps_between(parts.size(), gap);
    double shares = 0;
    for (const Part& part : parts)
        (part.share > 0 ? shares : room) += part.share > 0 ? part.share : -part.length;
    // Who needs more than his share keeps what he needs, which leaves less to the others.
    for (bool settled = false; !settled && shares > 0;) {
        // A part that drops out leaves less for those already checked, so another pass follows.
        // Each pass but the last removes a part, which ends the loop.
        settled = true;
        for (Part& part : parts) {
            // Nobody gets less than he needs, so in too small a room the parts together reach
            // beyond it.
            if (part.share <= 0 || part.length <= room * part.share / shares) continue;
            room -= part.length;
            shares -= part.share;
            part.share = 0;
            settled = false;
        }
    }
    // If all have dropped out, no share is above 0 and the division is not reached.
    for (Part& part : parts)
        if (part.share > 0) part.length = room * part.share / shares;
}

/// Where the first of them begins.
double start(double spare, Align align) {
    // With nothing to spare, or too little room, the children begin at the edge and not before it.
    if (spare <= 0) return 0;
    return align == Align::END ? spare : align == Align::CENTER ? spare / 2 : 0;
}

std::vector<Part> widths(const std::vector<Control*>& children) {
    std::vector<Part> parts;
    parts.reserve(children.size());
    for (const Control* child : children) parts.push_back({child->needed_width(), child->shares().x});
    return parts;
}

std::vector<Part> heights(const std::vector<Control*>& children, double width) {
    std::vector<Part> parts;
    parts.reserve(children.size());
    for (const Control* child : children) parts.push_back({child->height_in(width), child->shares().y});
    return parts;
}

}  // namespace

Vec2 Container::content_shares() const {
    Vec2 most;
    // A container wants to expand as much as the most eager of its visible children, in each
    // direction separately.
    for (const auto& child : children()) {
        if (!child->visible()) continue;
        const Vec2 shares = child->shares();
        most = {std::max(most.x, shares.x), std::max(most.y, shares.y)};
    }
    return most;
}

void RowOrColumn::set_gap(double gap) {
    // From here on the theme's gap no longer counts, even if this one is 0.
    own_gap_ = gap;
    resized();
}

void RowOrColumn::set_content_align(Align align) {
    content_align = align;
    resized();
}

double Row::content_width() const { return total(widths(visible_children(*this)), gap()); }

double Row::content_height(double width) const {
    const std::vector<Control*> children = visible_children(*this);
    std::vector<Part> parts = widths(children);
    // Shares the width as `arrange` does, so that each child is measured at the width it will get.
    share_out(parts, width, gap());
    double height = 0;
    for (std::size_t i = 0; i < children.size(); ++i)
        height = std::max(height, children[i]->height_in(parts[i].length));
    return height;
}

void Row::arrange(Vec2 size) {
    const std::vector<Control*> children = visible_children(*this);
    std::vector<Part> parts = widths(children);
    share_out(parts, size.x, gap());
    // If a child expanded, it has used up the spare room and the alignment has no effect.
    double x = start(size.x - total(parts, gap()), content_align);
    for (std::size_t i = 0; i < children.size(); ++i) {
        // Each child gets the full height of the row; what it doesn't fill is left to its own
        // alignment.
        put_aligned(*children[i], {x, 0, x + parts[i].length, size.y});
        x += parts[i].length + gap();
    }
}

double Column::content_width() const { return widest(visible_children(*this)); }

double Column::content_height(double width) const {
    return total(heights(visible_children(*this), width), gap());
}

void Column::arrange(Vec2 size) {
    const std::vector<Control*> children = visible_children(*this);
    // Heights are taken at the column's full width, as in `content_height`.
    std::vector<Part> parts = heights(children, size.x);
    share_out(parts, size.y, gap());
    double y = start(size.y - total(parts, gap()), content_align);
    for (std::size_t i = 0; i < children.size(); ++i) {
        put_aligned(*children[i], {0, y, size.x, y + parts[i].length});
        y += parts[i].length + gap();
    }
}

namespace {

struct Lines {
    std::vector<Part> columns, rows;
};

std::vector<Part> columns_of(const std::vector<Control*>& children, std::size_t count) {
    // Fewer children than columns make fewer columns, so empty ones cost no gaps. `count` must not
    // be 0, as it divides below.
    std::vector<Part> columns(std::min(count, children.size()));
    for (std::size_t i = 0; i < children.size(); ++i)
        columns[i % count].make_room(children[i]->needed_width(), children[i]->shares().x);
    return columns;
}

Lines lines_of(const std::vector<Control*>& children, std::size_t count, double width, double gap) {
    // The number of rows is rounded up: 7 children in 3 columns give (7 + 2) / 3 = 3.
    Lines lines{columns_of(children, count), std::vector<Part>((children.size() + count - 1) / count)};
    // Must come before the rows are measured, since cell heights depend on the final column
    // widths.
    share_out(lines.columns, width, gap);
    for (std::size_t i = 0; i < children.size(); ++i)
        lines.rows[i / count].make_room(children[i]->height_in(lines.columns[i % count].length),
                                        children[i]->shares().y);
    return lines;
}

}  // namespace

double Grid::content_width() const { return total(columns_of(visible_children(*this), columns_), gaps_.x); }
double Grid::content_height(double width) const {
    return total(lines_of(visible_children(*this), columns_, width, gaps_.x).rows, gaps_.y);
}

void Grid::arrange(Vec2 size) {
    const std::vector<Control*> children = visible_children(*this);
    Lines lines = lines_of(children, columns_, size.x, gaps_.x);
    // Rows that expand grow only here, where the height is known; `content_height` counts what
    // they need.
    share_out(lines.rows, size.y, gaps_.y);
    Vec2 at;
    for (std::size_t i = 0; i < children.size(); ++i) {
        const double width = lines.columns[i % columns_].length, height = lines.rows[i / columns_].length;
        put_aligned(*children[i], Rect::sized(at.x, at.y, width, height));
        at.x += width + gaps_.x;
        // After the last column, back to the left and down by the height of the row just filled.
        if ((i + 1) % columns_ == 0) at = {0, at.y + height + gaps_.y};
    }
}

namespace {

/// What wants to expand gets a row of its own.
double width_in_flow(const Control& child, double row) {
    // A child wider than the row is cut down to it.
    return child.shares().x > 0 ? row : std::min(child.needed_width(), row);
}

/// Calls `row` with the children of each row, its top and its height; answers where the last one ends.
template <class Visitor>
double each_row(const std::vector<Control*>& children, double width, Vec2 gaps, const Visitor& row) {
    double top = 0, bottom = 0;
    for (std::size_t from = 0, to = 0; from < children.size(); from = to) {
        double end = 0, height = 0;
        for (; to < children.size(); ++to) {
            const double needed = width_in_flow(*children[to], width);
            // `end` already holds the gap after each earlier child. At width 100 and gap 10,
            // children of 40 and 30 bring it to 90, so another 30 begins a new row. `to > from`
            // lets each row take at least one child, without which the outer loop would not
            // advance.
            if (to > from && end + needed > width) break;
            end += needed + gaps.x;
            height = std::max(height, children[to]->needed_height(needed));
        }
        row(std::span(children).subspan(from, to - from), top, height);
        // Kept apart from `top` so that no gap is counted below the last row; without children the
        // answer is 0.
        bottom = top + height;
        top = bottom + gaps.y;
    }
    return bottom;
}

}  // namespace

void Flow::set_content_align(Align align) {
    content_align_ = align;
    resized();
}

double Flow::content_width() const { return widest(visible_children(*this)); }

double Flow::content_height(double width) const {
    // Only the end of the last row matters here, so the visitor does nothing.
    return each_row(visible_children(*this), width, gaps_, [](auto, double, double) {});
}

void Flow::arrange(Vec2 size) {
    each_row(visible_children(*this), size.x, gaps_,
             [&](std::span<Control* const> children, double top, double height) {
                 // Each row is aligned by itself, from its own length with the gaps between its
                 // children.
                 double length = gaps_between(children.size(), gaps_.x);
                 for (const Control* child : children) length += width_in_flow(*child, size.x);
                 double x = start(size.x - length, content_align_);
                 for (Control* child : children) {
                     const double width = width_in_flow(*child, size.x);
                     put_aligned(*child, Rect::sized(x, top, width, height));
                     x += width + gaps_.x;
                 }
             });
}

void Margins::set_margins(const Sides& margins) {
    if (own_margins_ == margins) return;
    own_margins_ = margins;
    resized();
}

double Margins::content_width() const {
    return margins().left + widest(visible_children(*this)) + margins().right;
}

double Margins::content_height(double width) const {
    const double room = width - margins().left - margins().right;
    double height = 0;
    // The children share one area and may overlap, so the tallest counts and not the sum.
    for (const Control* child : visible_children(*this)) height = std::max(height, child->height_in(room));
    return margins().top + height + margins().bottom;
}

void Margins::arrange(Vec2 size) {
    const Sides& m = margins();
    const Rect room{m.left, m.top, size.x - m.right, size.y - m.bottom};
    for (Control* child : visible_children(*this)) put_aligned(*child, room);
}

void Panel::set_style(Style style) {
    if (own_style_ == style) return;
    own_style_ = std::move(style);
    // The padding is part of the style and serves as the margins, so a new style can move the
    // children.
    resized();
}

// Covers the whole area, padding included.
void Panel::draw(Item& item, Vec2 size) { style().draw(item, {0, 0, size.x, size.y}); }
