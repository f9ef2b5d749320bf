#pragma once

#include <string>
#include <vector>

#include "engine/containers.h"
#include "engine/controls.h"
#include "game/toast.h"
#include "screens/shell/shell.h"

/// Short messages that fade by themselves. Two are seen at most.
class Toasts {
  public:
    Toasts(Controls& controls, Shell& shell);
    ~Toasts() { layer_.remove(); }

    void show(const Toast& toast);

    /// For some seconds nothing is said about these things: a window says it better. The newest wish counts.
    void hush(std::vector<Toast::About> things, double seconds);
    /// Leaves out what answers true, because the screen tells it in another way.
    void leave_out(Callback<bool(const Toast&)> told) { told_elsewhere_.push_back(std::move(told)); }
    /// While it answers true, growing heroes have to wait: they would give away how a fight ends.
    Callback<bool()> fight_is_open;

    /// Toasts stand below such a banner while it is seen.
    void keep_below(Control& banner) { banners_.emplace_back(banner); }

    void set_visible(bool visible) { layer_.set_visible(visible); }
    /// Where they are read on the canvas; empty when nothing is said.
    Rect seen() const { return shown_.empty() || !box_.shown() ? Rect{} : box_.on_canvas(); }

  private:
    struct Said {
        std::string text;
        double at;
    };
    struct Shown {
        Handle<Control> panel;
        Toast::About about;
    };

    bool hushed(Toast::About about) const;
    void place();

    Shell& shell_;
    Control& layer_;
    Control& box_;
    std::vector<Shown> shown_;
    std::vector<Said> said_;  ///< the same is not repeated at once
    std::vector<Toast> held_;
    std::vector<Toast::About> hushed_things_;
    double hushed_until_ = 0;
    std::vector<Callback<bool(const Toast&)>> told_elsewhere_;
    std::vector<Handle<Control>> banners_;
};

/// How such a message looks.
std::unique_ptr<Panel> toast_panel(const std::string& text);

namespace toast_layout {

/// Where toasts of that width begin. Wider ones begin there, too, as long as they fit.
double left(double screen, double width);
/// How far from the top of the screen toasts of that height stand: below all banners,
double below(const std::vector<Rect>& banners, Vec2 screen, double height);
/// or at the foot of a window, above its buttons there. Where those leave no room, as few of them as possible
/// are covered, and then as little of the texts as possible.
double at_window(const Rect& window, const std::vector<Rect>& buttons, const std::vector<Rect>& texts,
                 Vec2 screen, Vec2 size);

}  // namespace toast_layout
