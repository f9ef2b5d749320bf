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

    Control& box() { return *bar_; }

  private:
    Shell& shell_;
    Panel* bar_;
    std::array<Label*, 3> lines_{};
    Panel* badge_;
    Label* count_;
    Connection changed_;
};
