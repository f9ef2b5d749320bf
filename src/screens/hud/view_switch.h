#pragma once

#include "kit/menu_button.h"
#include "screens/shell/shell.h"

/// The large button at the lower left that leads from the city to the map and back, and above it the buttons
/// that bring the map nearer.
class ViewSwitch {
  public:
    ViewSwitch(Control& root, Shell& shell);

    /// Dressed for the view that is shown now.
    void refresh();

    UI::MenuButton& button() { return *turn_; }
    Control& zoom_box() { return *zoom_; }

  private:
    void add_disc();
    void add_zoom(Control& root);
    void press();

    Shell& shell_;
    UI::MenuButton* turn_;
    Control *disc_, *zoom_;
    Label* zoom_label_;
    Connection zoomed_;
};
