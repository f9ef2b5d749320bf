#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "base/signal.h"
#include "engine/control.h"

/// Shows a part of its content, which is as wide as the area and as high as it needs to be. It follows the
/// finger, the wheel and its bar, and glides on after a swipe. It asks for no size of its own, and takes what
/// others leave.
///
/// One that scrolls sideways is as high as its content, and leaves the wheel to others.
class ScrollArea : public Control {
  public:
    enum class Way : std::uint8_t { DOWN, SIDEWAYS };
    explicit ScrollArea(Way way = Way::DOWN);

    /// How far the content has moved up, or to the left, in whole units between 0 and `max_offset`.
    double offset() const;
    void set_offset(double offset);
    double max_offset() const;
    /// Scrolls no further than needed to show a control of its content.
    void reveal(const Control& control);

    void stop_gliding() { gliding_.reset(); }
    bool glides() const { return gliding_.has_value(); }

    /// Its content has moved.
    Signal<> scrolled;
    /// The finger that rested or moved on it has left.
    Signal<> let_go;

  protected:
    double content_height(double width) const override;
    Vec2 content_shares() const override { return {1, is_sideways() ? 0.0 : 1.0}; }
    void arrange(Vec2 size) override;
    bool covers(Vec2 point, Vec2 size) const override;
    bool handle(const InputEvent& event) override;
    bool watch(const InputEvent& event) override;
    bool keeps_drags() const override { return grip_.has_value(); }
    void mouse_over(std::optional<Vec2> point) override;

  private:
    struct Sample {
        double time, place;
    };
    struct Finger {
        double from = 0;         ///< where it holds the content
        double offset_from = 0;  ///< and how far that had moved then
        bool drags = false;
        std::vector<Sample> trail;  ///< the last moments of its way
    };

    bool is_sideways() const { return along_ == &Vec2::x; }
    void follow(double place);
    static void leave_out_far(const Control& parent, const Rect& seen);
    void glide(double seconds);
    Rect track(Vec2 size) const;
    std::pair<double, double> thumb_ends(Vec2 size) const;
    Rect thumb(Vec2 size) const;

    double Vec2::*const along_;  ///< the coordinate that scrolling changes
    Item bar_;
    double moved_ = 0, content_length_ = 0;
    std::optional<Finger> finger_;
    std::optional<double> grip_;  ///< where on the thumb the mouse holds it
    bool thumb_hovered_ = false;
    double speed_ = 0, glided_ = 0;
    std::optional<Connection> gliding_;
};
