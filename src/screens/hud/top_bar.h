#pragma once

#include "engine/button.h"
#include "engine/label.h"
#include "game/defence/wall_fight.h"
#include "screens/shell/shell.h"

/// What the player owns, along the upper edge: gems, bag and resources, and the buttons for sound and
/// settings.
class TopBar {
  public:
    TopBar(Control& root, Shell& shell);

    void refresh(const HudView& shown);

    /// Where the amount of a resource stands on the canvas.
    Rect place_of(Resource resource) const { return amounts_[resource]->on_canvas(); }

  private:
    Button& add_button(Control& root, std::string name, Vec2 at, double width, Callback<void()> action);
    void add_resources(Control& root);
    void switch_sound();

    Shell& shell_;
    Button *sound_, *gems_, *bag_;
    ByKind<Resource, Label*> amounts_;
};
