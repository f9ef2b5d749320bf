#pragma once

#include <functional>

#include "net/account.h"
#include "net/chat_notes.h"
#include "net/waiting_words.h"
#include "wire/channel_message.h"
#include "wire/web_socket.h"

/// The chat of the world and that of the player's alliance. It comes back by itself when its line is lost.
class ChatRooms {
  public:
    /// How the kingdom calls a player, or whoever bears a name; empty when it knows no such city.
    struct Ruler {
        std::string name, tag;
    };
    struct Directory {
        std::function<std::optional<Ruler>(const std::string& uid)> ruler;
        std::function<bool(const std::string& name)> is_taken;
    };

    ChatRooms(Wire& wire, KingdomHost host, Account& account, Directory directory, ChatNotes& notes)
        : wire_(wire),
          host_(std::move(host)),
          account_(account),
          directory_(std::move(directory)),
          notes_(notes) {}

    void open();
    void close();
    /// Forgets what was said, too.
    void clear();

    /// The room of that alliance, or of none.
    void enter_alliance(const std::string& group);

    std::span<const ChatMessage> history(ChatRoom room) const { return room_of(room).lines; }
    /// Whether a line would be heard.
    bool is_joined(ChatRoom room) const;
    /// `now` is the kingdom's time.
    bool say(ChatRoom room, const std::string& text, const Ruler& as, std::int64_t now);
    /// News of the alliance, which the kingdom tells.
    void tell(const std::string& text, std::string time);

    Signal<ChatRoom> changed;
    Signal<const std::vector<WaitingWords::Word>&> noticed;  ///< for the player, who may have been away
    Signal<> opened;

  private:
    struct Room {
        std::string target;   ///< what is joined: a room's name, or a group's id
        std::string channel;  ///< empty until it is
        std::vector<ChatMessage> lines;
    };
    Room& room_of(ChatRoom room) { return rooms_[static_cast<std::size_t>(room)]; }
    const Room& room_of(ChatRoom room) const { return rooms_[static_cast<std::size_t>(room)]; }

    Task<> stay_open();
    Task<> listen();
    void join(ChatRoom room);
    void take(const std::string& text);
    Task<> load_history(ChatRoom room);
    void add(ChatRoom room, ChatMessage line);
    ChatMessage line_of(const ChannelMessage& line) const;

    Wire& wire_;
    KingdomHost host_;
    Account& account_;
    Directory directory_;
    ChatNotes& notes_;
    std::array<Room, 2> rooms_{Room{"world", {}, {}}, Room{}};
    std::optional<WebSocket> socket_;
    int envelopes_ = 1;
    std::vector<std::pair<std::string, ChatRoom>> joining_;  ///< by the number of the envelope
    Tasks loading_;
    Task<> open_;
};
