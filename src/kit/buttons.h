#pragma once

#include <memory>
#include <string>

#include "engine/button.h"

namespace UI {

/// `cb` runs each time it was pressed. It gives way a little under the finger.
std::unique_ptr<Button> button(std::string text, Callback<void()> cb, double size = 24, double min_w = 0);
/// What the window is for. It is green; the golden one is `yellow_button`.
std::unique_ptr<Button> gold_button(std::string text, Callback<void()> cb, double size = 26,
                                    double min_w = 0);
std::unique_ptr<Button> red_button(std::string text, Callback<void()> cb, double size = 24, double min_w = 0);
std::unique_ptr<Button> yellow_button(std::string text, Callback<void()> cb, double size = 24,
                                      double min_w = 0);

/// Another skin: "blue", "green", "red", "gold" (the chosen one of several tabs) or "grey".
void style_button(Button& b, const std::string& kind = "blue");

/// Disables a button and keeps the reason, which the player gets when he taps it all the same; without a
/// reason the button is enabled.
void why(Button& b, std::string text);

/// The control shrinks for a moment, as under a finger.
void press_pulse(Control& c);

}  // namespace UI

/// A picture that is pressed only inside the circle that fits into its rectangle.
class RoundButton : public ImageButton {
  public:
    using ImageButton::ImageButton;

  protected:
    bool hit(Vec2 point, Vec2 size) const override;
};
