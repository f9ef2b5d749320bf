#pragma once

#include <array>
#include <deque>
#include <optional>
#include <span>
#include <vector>

#include "net/chat.h"

/// What of the chat is the player's own: how much he hasn't read, and which of his lines are still on their
/// way. A line has arrived once it comes back.
class ChatNotes {
  public:
    struct Sent {
        int number = 0;  ///< tells two of the same text apart
        ChatRoom room = ChatRoom::world;
        std::string text;
        std::int64_t first = 0,
                     last = 0;  ///< when it was said, by the kingdom's clock; `last` is the last try
        bool failed = false;
    };

    int unread(ChatRoom room) const { return unread_[static_cast<std::size_t>(room)]; }
    int unread() const { return unread(ChatRoom::world) + unread(ChatRoom::alliance); }
    /// From now on the player reads along there, or nowhere.
    void read_along(std::optional<ChatRoom> room);

    /// In the order in which they were said.
    const std::vector<Sent>& sent() const { return sent_; }
    /// Whatever has waited too long has failed.
    void pass(std::int64_t now);

    // For whoever brings the lines.

    /// One that had failed is the same one, tried again.
    void said(ChatRoom room, const std::string& text, std::int64_t now);
    void heard(ChatRoom room, const ChatMessage& line);
    /// All that was said there lately, after some of it may have been missed.
    void loaded(ChatRoom room, std::span<const ChatMessage> lines);
    /// The player has left that room for good.
    void forget(ChatRoom room);
    void clear();

  private:
    bool is_known(const ChatMessage& line) const;
    void know(const ChatMessage& line);

    std::array<int, 2> unread_{};
    std::optional<ChatRoom> reads_;
    std::vector<Sent> sent_;
    int last_number_ = 0;
    std::deque<std::string> known_;  ///< ids of own lines that have arrived, and stand for nothing else
};
