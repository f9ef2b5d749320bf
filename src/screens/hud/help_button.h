#pragma once

#include "kit/menu_button.h"
#include "screens/shell/shell.h"

/// Shows while allies wait for help with their buildings, and helps all of them at once.
class HelpButton {
  public:
    HelpButton(Control& layer, Shell& shell);

    /// `corner`: where its lower right corner stands, on the canvas.
    void refresh(Vec2 corner);

  private:
    Task<> help();

    Shell& shell_;
    UI::MenuButton& button_;
};
