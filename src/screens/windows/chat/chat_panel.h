#pragma once

#include <map>

#include "engine/controls.h"
#include "engine/text_field.h"
#include "screens/windows/chat/feed.h"
#include "screens/windows/chat/rooms.h"

/// The chat slides in from the left, over whatever is there. Typing needs the whole width: then the keyboard
/// has the lower part of the screen.
class ChatPanel {
  public:
    ChatPanel(Controls& controls, Shell& shell);
    ~ChatPanel() { layer_.remove(); }

    /// On the room that was shown last.
    void open() { open(room_); }
    void open(std::optional<ChatRoom> room);
    void close();
    bool is_open() const { return layer_.visible(); }

    /// Nobody sees the world behind this.
    Callback<void(Control&)> on_cover;

  private:
    void show_room(std::optional<ChatRoom> chosen);
    void slide_in();
    void arrange();
    void pass();
    void follow_keyboard();
    void cover_all(bool covers);

    bool can_send() const;
    void typed();
    void send();
    void fit_field();

    Shell& shell_;
    Control& layer_;
    Control& cover_;  ///< seen while the panel has the whole width
    Panel& panel_;
    Margins& inside_;
    Row& halves_;
    ChatRoomList rooms_;
    Column& talk_;
    ChatFeed feed_;
    Row& input_;
    TextField& field_;
    Label& counter_;
    Button& send_button_;
    Button& close_button_;

    std::optional<ChatRoom> room_ = ChatRoom::world;
    std::map<std::optional<ChatRoom>, std::string> drafts_;  ///< a line that is begun stays with its room
    Id reader_;                                              ///< whose lines those are
    double keyboard_ = 0;                                    ///< its height, in units
    double slid_ = 0;                                        ///< how far it still stands aside while it comes
    double sent_at_ = -100;
    bool changed_ = false;
    std::vector<Connection> connections_;
};
