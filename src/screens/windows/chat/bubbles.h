#pragma once

#include <memory>

#include "net/chat_notes.h"
#include "screens/shell/shell.h"

class Control;

/// The lines of the chat as they stand in its feed. No bubble is wider than `widest`.
namespace bubbles {

std::unique_ptr<Control> line(const ChatMessage& line, double widest, std::int64_t now);

/// One that hasn't come back yet. Once it has failed, a tap sends it again.
std::unique_ptr<Control> sent(const ChatNotes::Sent& line, double widest, Shell& shell);

}  // namespace bubbles
