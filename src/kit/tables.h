#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/control.h"
#include "kit/palette.h"

/// Lines of cells under headings. It draws them all by itself, so it can have hundreds of them.
///
///     auto losses = std::make_unique<TextTable>(std::vector<TextTable::Column>{{"Род войск"}, {"Было"}});
///     losses->add_line({{"Латники"}, {"300", UI::GOLD}});
class TextTable : public Control {
  public:
    struct Column {
        std::string heading;
        double width = 0;  ///< the least
        Align align = Align::BEGIN;
        bool wraps = false;  ///< takes the width that the others leave, and breaks its lines
    };
    struct Cell {
        std::string text;
        Colour colour = UI::CREAM;
        Callback<void(Item&, const Rect&)> drawing = {};  ///< instead of a text: a picture, a bar
    };

    explicit TextTable(std::vector<Column> columns, double text_size = 18, double line_height = 0);
    void add_line(std::vector<Cell> cells);

  protected:
    double content_width() const override;
    double content_height(double width) const override;
    Vec2 content_shares() const override { return {1, 0}; }
    void draw(Item& item, Vec2 size) override;

  private:
    struct Layout {
        double width = -1;
        std::vector<double> columns, heights;
    };
    const std::vector<double>& needed() const;
    const Layout& layout(double width) const;
    void draw_cell(Item& item, const Column& column, const Cell& cell, const Rect& area) const;

    std::vector<Column> columns_;
    std::vector<std::vector<Cell>> lines_;
    double text_size_, least_height_;
    bool has_headings_;
    mutable std::vector<double> widest_;  ///< of each column; empty until it is known
    mutable Layout known_;
};

namespace UI {

/// What there is to know of something, each with its caption.
using Facts = std::vector<std::pair<std::string, std::string>>;
std::unique_ptr<Control> facts(const Facts& facts);

}  // namespace UI
