#pragma once

#include <memory>
#include <string>

#include "engine/button.h"
#include "engine/containers.h"
#include "engine/label.h"

namespace UI {

/// A picture with its name below, and a red dot that counts what waits behind it.
class MenuButton : public Column {
  public:
    MenuButton(const std::string& icon, std::string caption, Callback<void()> cb, double size);

    ImageButton& button() { return *picture_; }
    Label& caption() { return *name_below_; }
    Control& dot() { return *counter_; }
    Label& dot_label() { return *count_; }

  private:
    ImageButton* picture_;
    Control* counter_;
    Label *count_, *name_below_;
};
std::unique_ptr<MenuButton> menu_button(const std::string& icon, std::string caption, Callback<void()> cb,
                                        double size = 96);

/// Shows how much waits; the dot hides at 0.
void set_badge(MenuButton& menu_btn, int n);

}  // namespace UI
