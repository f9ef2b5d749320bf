#pragma once

#include <array>

#include "engine/containers.h"
#include "engine/label.h"
#include "screens/shell/shell.h"

/// The last lines of the kingdom's chat, at the lower edge.
class ChatBar {
  public:
    ChatBar(Control& root, Shell& shell);

    void refresh();
    /// It ends where the sections begin.
    void keep_left_of(double edge);

    Control& box() { return *bar; }

  private:
    Shell& shell;
    Panel* bar;
    std::array<Label*, 3> lines{};
    Panel* badge;
    Label* count;
    Connection changed;
};
