#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/controls.h"
#include "screens/shell/shell.h"

/// A small panel of choices beside a point. There is one at most.
///
///     shell.popup.show({.at = point, .head = "Улучшить?", .choices = {{"Улучшить", [=] { start(); },
///     "green"}}});
class Popup {
  public:
    struct Choice {
        std::string text;
        Callback<void()> run;
        std::string style = "blue";  ///< or "green", or "gold"
    };
    struct Question {
        Vec2 at;  ///< on the screen
        std::string head;
        std::vector<Choice> choices;
        bool left = false;  ///< of the point, not right of it
        std::unique_ptr<Control> extra;
        std::string dismiss;  ///< what a toast says when a tap beside it closes it
    };

    Popup(Controls& controls, Shell& shell);
    ~Popup() { layer_.remove(); }

    void show(Question question);
    void hide();
    /// A tap beside it has closed it.
    Callback<void(Vec2)> on_beside;
    bool shown() const { return layer_.visible(); }
    Control& screen() { return layer_; }

  private:
    Shell& shell_;
    Control& layer_;
};

namespace popup_layout {

/// Where its upper left corner stands for a point of the screen.
Vec2 place(Vec2 at, Vec2 panel, Vec2 screen, bool left);

}  // namespace popup_layout
