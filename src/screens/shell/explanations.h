#pragma once

#include "engine/button.h"
#include "engine/controls.h"
#include "screens/shell/shell.h"

/// A tap on a disabled button tells why it is disabled. That goes for the HUD, for windows and for popups.
class Explanations {
  public:
    Explanations(Controls& controls, Shell& shell) : controls_(controls), shell_(shell) {}

    /// Buttons below this are explained.
    void cover(Control& area) { areas_.emplace_back(area); }

    /// Sees all input before anybody else, and leaves it to them.
    void take(const InputEvent& event);

  private:
    Button* find(Vec2 point) const;

    Controls& controls_;
    Shell& shell_;
    std::vector<Handle<Control>> areas_;
    Handle<Button> pressed_;
    Vec2 from_;
};

/// The reason that it was given, its tooltip, or what stands beside it in red.
std::string why_text(Button& button);
