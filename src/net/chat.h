#pragma once

#include <cstdint>
#include <string>

enum class ChatRoom : std::uint8_t { world, alliance };

/// One line of the chat.
struct ChatMessage {
    std::string text;
    std::string name;   ///< of the sender's account
    std::string ruler;  ///< the name that he had as a ruler when he wrote it, or empty
    std::string time;   ///< as the backend writes it: a later one compares greater
    bool mine = false;
    bool system = false;  ///< news of the alliance, which nobody has written
};
