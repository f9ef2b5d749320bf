#pragma once

#include <optional>

#include "engine/containers.h"
#include "engine/scroll_area.h"
#include "kit/frame.h"

/// What all windows look like: a title, a button that closes them, content that scrolls, and a footer that
/// doesn't. The screen around them is dimmed.
class WindowFrame : public Control {
  public:
    WindowFrame();

    void set_title(const std::string& title);
    void set_compact(std::optional<Vec2> size);
    /// Nothing takes the footer away.
    void set_footer(std::unique_ptr<Control> footer);

    ScrollArea& scroll() { return *scrolled; }
    /// Holds what is scrolled.
    Control& content() { return *held; }
    Control& panel() { return *frame; }

    /// Grows out of the screen.
    void pop_in();

    Callback<void()> on_close;
    /// A tap on the dimmed screen.
    Callback<void(Vec2)> on_beside;

  protected:
    void arrange(Vec2 size) override;

  private:
    Control* dim;
    Control* frame;
    Margins* inner;
    ScrollArea* scrolled;
    Margins* held;
    Control* pinned;
    UI::Ribbon* ribbon;
    std::optional<Vec2> compact;
};

namespace window_layout {

/// How wide a window is on a screen, and where it stands with content of that height.
double width(Vec2 screen, const std::optional<Vec2>& compact);
Rect place(Vec2 screen, double content, bool footer, const std::optional<Vec2>& compact);

}  // namespace window_layout
