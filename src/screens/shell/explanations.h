#pragma once

#include "engine/button.h"
#include "engine/controls.h"
#include "screens/shell/shell.h"

/// A tap on a disabled button tells why it is disabled. That goes for the HUD, for windows and for popups.
class Explanations {
  public:
    Explanations(Controls& controls, Shell& shell) : controls(controls), shell(shell) {}

    /// Buttons below this are explained.
    void cover(Control& area) { areas.emplace_back(area); }

    /// Sees all input before anybody else, and leaves it to them.
    void take(const InputEvent& event);

  private:
    Button* find(Vec2 point) const;

    Controls& controls;
    Shell& shell;
    std::vector<Handle<Control>> areas;
    Handle<Button> pressed;
    Vec2 from;
};

/// The reason that it was given, its tooltip, or what stands beside it in red.
std::string why_text(Button& button);
