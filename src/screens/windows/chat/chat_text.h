#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "net/chat.h"

/// What the chat says of its lines, and how it follows them.
namespace chat_text {

std::string sender(const ChatMessage& line);
/// In a list of rooms: "Мира: Спасибо!"
std::string summary(const ChatMessage& line);

/// Hour and minute, with the day before them when it isn't today; empty when the time isn't known. The clock
/// that shows it is so many seconds ahead of Greenwich.
std::string time(std::int64_t sent_at, std::int64_t now, int utc_offset);

/// On the button that leads to the newest lines.
std::string below(int lines);

/// How wide a bubble may get on a screen that wide, of which so much is lost at the left.
double widest_bubble(double screen, double inset);

/// What tells a line from all others in its room.
std::string key(const ChatMessage& line);
/// How many lines have come after the shown ones, the first of which may have gone meanwhile. Nothing when
/// the history doesn't continue them.
std::optional<std::size_t> added(std::span<const std::string> shown, std::span<const ChatMessage> history);

}  // namespace chat_text
