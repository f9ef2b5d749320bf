#pragma once

#include <map>
#include <optional>
#include <span>
#include <vector>

#include "engine/canvas.h"
#include "engine/containers.h"

namespace safe_area {

/// The resources at the top right, which want more room than some screens have.
struct Row {
    double from = 0;   ///< where they may begin, from the left edge of the HUD
    double width = 0;  ///< with gaps of `WIDE_GAP`
    int gaps = 0;
};
inline constexpr double WIDE_GAP = 6, NARROW_GAP = 2, ROW_BESIDE = 20;

struct Fit {
    Sides margins;  ///< of the HUD, from the edges of the screen
    double row_gap = WIDE_GAP;
    double row_out = 0;  ///< how far the row reaches to the right into the margin
};
/// All in units of the canvas. `insets` is what the device asks for, `pad` what the player does.
Fit fit(Vec2 screen, Sides insets, std::span<const Rect> holes, double pad, const std::optional<Row>& row);

/// How far each item moves aside for the holes, and for its neighbours where there is room. `width` is that
/// of the HUD; wide items never move.
std::vector<double> shifts(const std::vector<Rect>& items, std::span<const Rect> holes, double width);

}  // namespace safe_area

/// Holds the HUD clear of rounded corners and of holes in the screen. Its children stand where their `place`
/// says; small ones move aside for a hole, and push their neighbours on.
///
/// The row of resources has the name "res_row" and stands at the right, the button left of it "items_btn".
class HudRoot : public Control {
  public:
    explicit HudRoot(const Canvas& canvas);

    /// The player's choice, in dp: how far the HUD stays from the edges of the screen.
    static double edge_pad();
    void set_edge_pad(double dp);
    /// The same until the program ends.
    void try_edge_pad(double dp);

    void fit();

    double pad() const { return pad_dp_; }
    /// By how much a child makes room for a hole.
    double moved_aside(const Control& child) const {
        const auto found = aside_.find(&child);
        return found == aside_.end() ? 0 : found->second;
    }

    /// What stands on it now, without what lies over all of it.
    std::vector<Control*> parts() const;

  protected:
    void arrange(Vec2 size) override;

  private:
    std::vector<Rect> holes() const;

    const Canvas& canvas_;
    double pad_dp_ = edge_pad();
    double row_gap_ = safe_area::WIDE_GAP;
    double row_out_ = 0;  ///< how far the row of resources stands outside, to the right
    std::map<const Control*, double> aside_;
    std::vector<Rect> arranged_around_;  ///< holes, which change when the phone is turned round
};
