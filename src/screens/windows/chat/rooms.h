#pragma once

#include <array>
#include <optional>

#include "engine/button.h"
#include "engine/containers.h"
#include "engine/label.h"
#include "net/chat.h"
#include "screens/shell/shell.h"

/// The rooms of the chat: what was said last in each, and how much of it is unread.
class ChatRoomList {
  public:
    ChatRoomList(Control& place, Shell& shell);

    /// The player has chosen one; none means the letters.
    Callback<void(std::optional<ChatRoom>)> on_choose;

    void refresh(std::optional<ChatRoom> chosen);
    Control& box() { return column_; }

  private:
    struct Tile {
        std::optional<ChatRoom> room;
        Button* button = nullptr;
        Label *caption = nullptr, *time = nullptr, *last = nullptr, *count = nullptr;
        Panel* badge = nullptr;
        Control* beside_badge = nullptr;  ///< keeps the time away from it
        bool chosen = false;
    };
    Tile make(std::optional<ChatRoom> room, const char* name, const char* caption);
    void refresh(Tile& tile);

    Shell& shell_;
    Column& column_;
    std::array<Tile, 3> tiles_;
};
