#pragma once

#include <functional>
#include <optional>

#include "engine/containers.h"
#include "engine/scroll_area.h"
#include "kit/frame.h"

/// A card over the map: nothing around it is dimmed, and it has no title. It stands where `place` says.
struct CardLook {
    double least_width = 0;
    std::function<Vec2(Vec2 card, Vec2 screen)> place;
};

/// What all windows look like: a title, a button that closes them, content that scrolls, and a footer that
/// doesn't. The screen around them is dimmed.
class WindowFrame : public Control {
  public:
    WindowFrame();

    void set_title(const std::string& title);
    void set_compact(std::optional<Vec2> size);
    void set_card(std::optional<CardLook> look);
    bool is_card() const { return card_.has_value(); }
    /// Nothing takes the footer away.
    void set_footer(std::unique_ptr<Control> footer);

    ScrollArea& scroll() { return *scrolled_; }
    /// Holds what is scrolled.
    Control& content() { return *held_; }
    Control& panel() { return *frame_; }

    /// Grows out of the screen.
    void pop_in();
    /// A finger that was just about to tap something else means nothing in a window that has come in between.
    void wait_for_fingers();
    bool takes_fingers() const;

    Callback<void()> on_close;
    /// A tap on the dimmed screen.
    Callback<void(Vec2)> on_beside;

  protected:
    void arrange(Vec2 size) override;
    bool covers(Vec2, Vec2) const override { return !takes_fingers(); }

  private:
    double opened_at_ = -1;  ///< in seconds of `frames::now`
    Control* dim_;
    Control* frame_;
    Control* card_back_;
    Control* closing_;
    Margins* inner_;
    ScrollArea* scrolled_;
    Margins* held_;
    Control* pinned_;
    UI::Ribbon* ribbon_;
    std::optional<Vec2> compact_;
    std::optional<CardLook> card_;
};

namespace window_layout {

/// The height of what is seen at once in a full window without a footer.
double room(Vec2 screen);

/// How wide a window is on a screen, and where it stands with content of that height.
double width(Vec2 screen, const std::optional<Vec2>& compact);
Rect place(Vec2 screen, double content, bool footer, const std::optional<Vec2>& compact);

}  // namespace window_layout
