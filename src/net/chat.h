#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/id.h"
#include "wire/channel_message.h"

enum class ChatRoom : std::uint8_t { world, alliance };

/// One line of the chat.
struct ChatMessage {
    std::string text;
    std::string name;   ///< of the sender's account
    std::string ruler;  ///< the sender's name in the kingdom, or empty
    std::string time;   ///< as the backend writes it: a later one compares greater
    bool mine = false;
    bool system = false;  ///< news of the alliance, which nobody has written
    std::string id;       ///< empty for news of the alliance
    std::string uid;      ///< of the sender
    std::string tag;      ///< of his alliance, or empty

    /// The time in seconds since 1970; 0 when nobody can read it.
    std::int64_t sent_at() const;
};

/// What is sent of a typed text: one line, without the blanks around it, and no longer than allowed.
std::string chat_line(std::string_view typed);
