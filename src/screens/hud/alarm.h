#pragma once

#include <set>
#include <string>

#include "engine/image.h"
#include "game/march/others.h"
#include "game/state.h"
#include "kit/menu_button.h"
#include "screens/shell/shell.h"

/// Which attacks the player has been told of.
class AttackWatch {
  public:
    struct News {
        bool any = false;     ///< somebody is on his way
        bool near = false;    ///< and is there in some seconds
        bool is_new = false;  ///< nobody has told of him yet
    };
    News look(const GameState& game, std::span<const OtherMarch* const> hostile);

  private:
    std::set<std::string> told_;
};

/// Red edges and a horn when the city is in danger, and swords on the button that leads to the map.
class Alarm {
  public:
    /// The edges lie on `layer`, below everything else.
    Alarm(Control& layer, UI::MenuButton& map_button, Shell& shell);

    void update(std::span<const OtherMarch* const> hostile, bool at_wall);
    /// Not again within half a minute.
    void horn();

  private:
    Shell& shell_;
    Control &edges_, &swords_;
    AttackWatch watch_;
    double last_horn_ = -100;
};
