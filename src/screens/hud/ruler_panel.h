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

    Shell& shell_;
    Control& portrait_;
    Label* power_;
    Control* shield_;
    Label* shield_left_;
    std::string face_;  ///< what the portrait shows
};
