#pragma once

#include <optional>

#include "engine/button.h"
#include "engine/containers.h"
#include "engine/label.h"
#include "engine/scroll_area.h"
#include "net/chat_notes.h"
#include "screens/shell/shell.h"

/// What was said in a room of the chat, the newest at the bottom. It stays there as long as the reader does.
class ChatFeed {
  public:
    ChatFeed(Column& place, Shell& shell);

    /// Without a room it tells of the letters to come.
    void show(std::optional<ChatRoom> room, double widest_bubble);
    /// Something was said, perhaps.
    void refresh();
    /// Once a frame, while somebody sees it.
    void pass();

    bool at_bottom() const;
    void to_bottom();

  private:
    std::span<const ChatMessage> history() const;
    std::string note() const;
    void begin_anew();
    void add_new(std::size_t count);
    void add_older();
    void drop_oldest(std::size_t count);
    void show_sent();
    template <class Change>
    void hold_place(const Change& change);

    Shell& shell_;
    ScrollArea& area_;
    Column& lines_;
    Column& sent_;
    Label& remark_;
    Button& jump_;
    std::optional<ChatRoom> room_;
    double widest_ = 0;
    std::vector<std::string> keys_;            ///< of the lines that stand there: the last of the history
    std::vector<ChatNotes::Sent> shown_sent_;  ///< below them
    int below_ = 0;                            ///< lines that came while the reader was further up
};
