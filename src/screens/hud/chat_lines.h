#pragma once

#include <array>
#include <vector>

#include "engine/colour.h"
#include "net/chat.h"

/// What the chat bar shows, the newest line last.
struct ChatLine {
    std::string text;
    Colour colour;
};
std::array<ChatLine, 3> chat_lines(const std::vector<ChatMessage>& world,
                                   const std::vector<ChatMessage>& alliance);

/// How many messages are unread, for a badge: "" for none.
std::string unread_text(int count);
