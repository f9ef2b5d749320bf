/*
 * Measures and paints a table of text as a single control, and builds a small card of captions
 * with values. Measuring goes in two stages, both kept: `needed` finds the least width of each
 * column, and `layout` spreads a given width over the columns and derives the height of each line.
 * Height and drawing both start from `layout`, so they agree on where lines break. Adding a line
 * drops both results.
 */
#include "kit/tables.h"

#include <algorithm>
#include <numeric>

#include "engine/text_layout.h"
#include "kit/containers.h"
#include "kit/labels.h"
#include "kit/sprites.h"

namespace {

constexpr double GAP = 18, EDGE = 10, ABOVE_AND_BELOW = 8;
constexpr double LEAST_WRAPPED = 160;
constexpr Colour STRIPE{1, 1, 1, 0.05F}, RULE{1, 1, 1, 0.18F};

}  // namespace

// `has_headings_` looks at the member, since the parameter has been moved from by then; `columns_`
// must therefore stay declared before it. The fonts are made available here because measuring
// needs them.
TextTable::TextTable(std::vector<Column> columns, double text_size, double line_height)
    : columns_(std::move(columns)),
      text_size_(text_size),
      least_height_(line_height),
      has_headings_(std::ranges::any_of(this->columns_, [](const Column& c) { return !c.heading.empty(); })) {
    UI::fonts();
}

void TextTable::add_line(std::vector<Cell> cells) {
    // Short lines are filled up with empty cells and surplus cells are dropped, so other methods
    // can index each line by column.
    cells.resize(columns_.size());
    lines_.push_back(std::move(cells));
    widest_.clear();
    // A fresh `Layout` has width -1, which makes the next `layout` call compute anew.
    known_ = {};
    resized();
}

const std::vector<double>& TextTable::needed() const {
    if (!widest_.empty()) return widest_;
    for (std::size_t i = 0; i < columns_.size(); ++i) {
        double width = std::max(columns_[i].width, UI::font_body.width(columns_[i].heading, text_size_));
        // A wrapping column doesn't ask for the width of its texts, or one long text would stretch
        // the whole table. It settles for its own least width, its heading or `LEAST_WRAPPED`,
        // whichever is largest.
        if (columns_[i].wraps)
            width = std::max(width, LEAST_WRAPPED);
        else
            for (const std::vector<Cell>& line : lines_)
                width = std::max(width, UI::font_body.width(line[i].text, text_size_));
        widest_.push_back(width);
    }
    return widest_;
}

double TextTable::content_width() const {
    const double gaps = GAP * static_cast<double>(columns_.size() - 1);
    return std::accumulate(needed().begin(), needed().end(), gaps + 2 * EDGE);
}

/// What is left over goes to the columns that wrap, or to all alike.
const TextTable::Layout& TextTable::layout(double width) const {
    if (known_.width == width) return known_;
    known_ = {.width = width, .columns = needed()};
    const auto wrapping = std::ranges::count(columns_, true, &Column::wraps);
    // Columns that need 100 and 160 make a content width of 260 + 18 + 20 = 298. At 400 there are
    // 102 to spare, and if only the second wraps, it grows to 262. A table that is too narrow gets
    // no spare width and keeps its least widths.
    const double spare = std::max(0.0, width - content_width());
    for (std::size_t i = 0; i < columns_.size(); ++i)
        if (wrapping == 0 || columns_[i].wraps)
            known_.columns[i] +=
                spare /
                static_cast<double>(wrapping == 0 ? columns_.size() : static_cast<std::size_t>(wrapping));
    const double letters = UI::font_body.line_height(text_size_);
    for (const std::vector<Cell>& line : lines_) {
        std::size_t rows = 1;
        for (std::size_t i = 0; i < columns_.size(); ++i)
            if (columns_[i].wraps)
                rows = std::max(
                    rows,
                    text_layout::wrap(UI::font_body, line[i].text, text_size_, known_.columns[i]).size());
        // The cell with the most rows sets the height of its line. Cells with their own drawing
        // don't add to it, so they need a sufficient `line_height`.
        known_.heights.push_back(
            std::max(least_height_, static_cast<double>(rows) * letters + ABOVE_AND_BELOW));
    }
    return known_;
}

double TextTable::content_height(double width) const {
    const double headings = has_headings_ ? UI::font_body.line_height(text_size_) + ABOVE_AND_BELOW : 0;
    const std::vector<double>& heights = layout(width).heights;
    return std::accumulate(heights.begin(), heights.end(), headings);
}

void TextTable::draw(Item& item, Vec2 size) {
    const Layout& now = layout(size.x);
    double y = 0;
    const auto draw_line = [&](double height, const auto& cell) {
        double x = EDGE;
        for (std::size_t i = 0; i < columns_.size(); ++i) {
            draw_cell(item, columns_[i], cell(i), Rect::sized(x, y, now.columns[i], height));
            x += now.columns[i] + GAP;
        }
        y += height;
    };
    if (has_headings_) {
        draw_line(UI::font_body.line_height(text_size_) + ABOVE_AND_BELOW, [this](std::size_t i) {
            return Cell{columns_[i].heading, UI::DIM};
        });
        item.draw_rect(Rect::sized(0, y - 1, size.x, 1), RULE);
    }
    for (std::size_t n = 0; n < lines_.size(); ++n) {
        // The stripe goes behind every second line, so it has to be painted before the cells.
        if (n % 2 == 1) item.draw_rect(Rect::sized(0, y, size.x, now.heights[n]), STRIPE);
        draw_line(now.heights[n], [&](std::size_t i) -> const Cell& { return lines_[n][i]; });
    }
}

void TextTable::draw_cell(Item& item, const Column& column, const Cell& cell, const Rect& area) const {
    if (cell.drawing) return cell.drawing(item, area);
    const auto align = column.align == Align::CENTER ? Item::Align::CENTER
                       : column.align == Align::END  ? Item::Align::RIGHT
                                                     : Item::Align::LEFT;
    const double letters = UI::font_body.line_height(text_size_);
    const std::vector<std::string> rows =
        column.wraps ? text_layout::wrap(UI::font_body, cell.text, text_size_, area.width())
                     : std::vector<std::string>{cell.text};
    // `y` is a baseline: the block of rows is centred in the cell, and the ascent leads from its
    // top to the first baseline.
    double y =
        area.center().y - letters * static_cast<double>(rows.size()) / 2 + UI::font_body.ascent(text_size_);
    for (const std::string& row : rows) {
        item.draw_string(UI::font_body, {area.left, y}, row, align, area.width() + 1, text_size_,
                         cell.colour);
        y += letters;
    }
}

std::unique_ptr<Control> UI::facts(const Facts& facts) {
    auto table = std::make_unique<Grid>(2, Vec2{30, 9});
    for (const auto& [caption, value] : facts) {
        table->add(label(caption, 25, DIM));
        table->add(expand(label(value, 25, CREAM, true)));
    }
    auto inner = std::make_unique<Margins>(Sides(10, 8));
    inner->add(std::move(table));
    return card(std::move(inner));
}
