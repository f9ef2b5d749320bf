#pragma once

#include <array>
#include <vector>

#include "kit/menu_button.h"
#include "screens/shell/shell.h"

/// The row of buttons at the lower right that lead to the game's sections, with what waits in each. A section
/// without a window, or without a kingdom to be in, has no button.
class Sections {
  public:
    Sections(Control& root, Shell& shell);

    void refresh();

    Control& row() { return *buttons_; }
    /// How far it reaches from the right edge.
    double from_right() const;

  private:
    UI::MenuButton& add(const char* name, const char* icon, const char* caption, Callback<void()> open);
    void show_streak();

    Shell& shell_;
    Row* buttons_;
    UI::MenuButton *army_, *heroes_, *research_, *quests_, *reports_, *daily_, *events_, *alliance_;
    Panel* streak_;
};
