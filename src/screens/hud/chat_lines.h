#pragma once

#include <array>
#include <span>
#include <string>

#include "engine/colour.h"
#include "net/chat.h"

/// What the chat bar shows, the newest line last.
struct ChatLine {
    std::string text;
    Colour colour;
};
std::array<ChatLine, 3> chat_lines(std::span<const ChatMessage> world, std::span<const ChatMessage> alliance);

/// How many messages are unread, for a badge: "" for none.
std::string unread_text(int count);
