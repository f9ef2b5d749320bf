#pragma once

#include "engine/label.h"
#include "game/defence/wall_fight.h"
#include "screens/shell/shell.h"

/// The player's ruler in the upper left corner, with his power and the shield over his city.
class RulerPanel {
  public:
    RulerPanel(Control& root, Shell& shell);

    void refresh(const HudView& shown);

  private:
    void show_face();

    Shell& shell;
    Control& portrait;
    Label* power;
    Control* shield;
    Label* shield_left;
    std::string face;  ///< what the portrait shows
};
