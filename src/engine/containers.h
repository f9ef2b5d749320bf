#pragma once

#include <optional>

#include "engine/control.h"

// Controls that place their children. A child gets what it needs, and more when it expands; `set_align` says
// what it does with room beyond that.

class Container : public Control {
  protected:
    Vec2 content_shares() const override;
};

/// What rows and columns share: their children stand in one line.
class RowOrColumn : public Container {
  public:
    void set_gap(double gap);
    /// Where the children stand when none of them expands.
    void set_content_align(Align align);

  protected:
    RowOrColumn(double Theme::*themed_gap, std::optional<double> gap)
        : themed_gap_(themed_gap), own_gap_(gap) {}

    double gap() const { return own_gap_ ? *own_gap_ : theme().*themed_gap_; }

    Align content_align = Align::BEGIN;

  private:
    double Theme::*themed_gap_;
    std::optional<double> own_gap_;
};

/// Side by side, from the left.
class Row : public RowOrColumn {
  public:
    explicit Row(std::optional<double> gap = {}) : RowOrColumn(&Theme::row_gap, gap) {}

  protected:
    double content_width() const override;
    double content_height(double width) const override;
    void arrange(Vec2 size) override;
};

/// One below the other, from the top.
class Column : public RowOrColumn {
  public:
    explicit Column(std::optional<double> gap = {}) : RowOrColumn(&Theme::column_gap, gap) {}

  protected:
    double content_width() const override;
    double content_height(double width) const override;
    void arrange(Vec2 size) override;
};

/// Rows and columns that line up, filled row by row.
class Grid : public Container {
  public:
    explicit Grid(std::size_t columns, Vec2 gaps = {10, 8}) : columns_(columns), gaps_(gaps) {}

  protected:
    double content_width() const override;
    double content_height(double width) const override;
    void arrange(Vec2 size) override;

  private:
    std::size_t columns_;
    Vec2 gaps_;
};

/// Rows that fill up one after the other, as words do in a text. It takes the width that others leave.
class Flow : public Control {
  public:
    explicit Flow(Vec2 gaps = {10, 8}) : gaps_(gaps) {}
    /// Where a row stands that is not full.
    void set_content_align(Align align);

  protected:
    double content_width() const override;
    double content_height(double width) const override;
    Vec2 content_shares() const override { return {1, 0}; }
    void arrange(Vec2 size) override;

  private:
    Vec2 gaps_;
    Align content_align_ = Align::BEGIN;
};

/// Gives each child its whole area less the margins.
class Margins : public Container {
  public:
    explicit Margins(const Sides& margins = {}) : own_margins_(margins) {}
    void set_margins(const Sides& margins);

  protected:
    virtual const Sides& margins() const { return own_margins_; }
    double content_width() const override;
    double content_height(double width) const override;
    void arrange(Vec2 size) override;

  private:
    Sides own_margins_;
};

/// A background around its children, which stand inside its padding. It takes the input that meets it.
class Panel : public Margins {
  public:
    Panel() { set_input(Input::TAKE); }
    explicit Panel(Style style) : Panel() { set_style(std::move(style)); }
    /// Instead of the theme's.
    void set_style(Style style);

  protected:
    const Sides& margins() const override { return style().padding; }
    void draw(Item& item, Vec2 size) override;

  private:
    const Style& style() const { return own_style_ ? *own_style_ : theme().panel; }

    std::optional<Style> own_style_;
};
