#pragma once

#include <optional>

#include "engine/control.h"

/// Shows how far something has come.
class ProgressBar : public Control {
  public:
    void set_range(double from, double to);
    void set_value(double value);
    double value() const { return now_; }
    double max_value() const { return to_; }

    /// Instead of the theme's.
    void set_styles(Style track, Style fill);

  protected:
    void draw(Item& item, Vec2 size) override;

  private:
    double from_ = 0, to_ = 100, now_ = 0;
    std::optional<Style> track_, fill_;
};

/// A knob on a track, for choosing a number.
class Slider : public Control {
  public:
    Slider() { set_input(Input::TAKE); }

    /// A step of 0 allows every number between.
    void set_range(double from, double to, double step = 1);
    /// Brought to the nearest step within the range. `on_change` hears only what the player does.
    void set_value(double value);
    double value() const { return now_; }
    double max_value() const { return to_; }
    Callback<void(double)> on_change;

    void set_enabled(bool enabled);
    bool enabled() const { return is_enabled_; }

    /// How far from the left the middle of the knob stands for a value.
    double place_of(double value) const;

  protected:
    double content_width() const override;
    double content_height(double width) const override;
    void draw(Item& item, Vec2 size) override;
    bool handle(const InputEvent& event) override;
    bool keeps_drags() const override { return is_enabled_; }
    void mouse_over(std::optional<Vec2> point) override;

  private:
    void choose(double x);

    double from_ = 0, to_ = 100, step_ = 1, now_ = 0;
    bool is_enabled_ = true, is_held_ = false, is_hovered_ = false;
};
