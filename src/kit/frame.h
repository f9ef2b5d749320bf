#pragma once

#include <memory>
#include <string>

#include "engine/label.h"

namespace UI {

/// The decorated frame of a window, without content. Touches end in it.
std::unique_ptr<Control> frame_panel();

/// The blue of the windows, for what lies behind no frame.
void draw_window_ground(Item& item, const Rect& area);

/// The title above a window.
class Ribbon : public Control {
  public:
    Ribbon(std::string text, double w, double size);
    Label& label() { return *caption_; }

  private:
    Label* caption_;
};
std::unique_ptr<Ribbon> ribbon(std::string text, double w = 520, double size = 34);

/// How a fight has ended: large, over a soft light, between two short rules.
std::unique_ptr<Control> headline(const std::string& text, const Colour& colour);

/// Light that adds to what lies behind it.
std::unique_ptr<Control> glow(Vec2 size, const Colour& col = {0.5F, 0.75F, 1, 0.6F});

}  // namespace UI
