#pragma once

#include <cstdint>
#include <string>

#include "base/id.h"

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
};
