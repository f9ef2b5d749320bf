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
    ~ChatPanel() { layer.remove(); }

    /// On the room that was shown last.
    void open() { open(room); }
    void open(std::optional<ChatRoom> room);
    void close();
    bool is_open() const { return layer.visible(); }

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

    Shell& shell;
    Control& layer;
    Control& cover;  ///< seen while the panel has the whole width
    Panel& panel;
    Margins& inside;
    Row& halves;
    ChatRoomList rooms;
    Column& talk;
    ChatFeed feed;
    Row& input;
    TextField& field;
    Label& counter;
    Button& send_button;
    Button& close_button;

    std::optional<ChatRoom> room = ChatRoom::world;
    std::map<std::optional<ChatRoom>, std::string> drafts;  ///< a line that is begun stays with its room
    Id reader;                                              ///< whose lines those are
    double keyboard = 0;                                    ///< its height, in units
    double slid = 0;                                        ///< how far it still stands aside while it comes
    double sent_at = -100;
    bool changed = false;
    std::vector<Connection> connections;
};
