#pragma once

#include <functional>
#include <map>

#include "base/log.h"
#include "protocol/messages.h"

/// Reads what the kingdom says, and hands each message to whoever takes its kind:
///
///     reader.on<PongMessage>([&](const PongMessage& pong) { … });
class MessageReader {
  public:
    template <class Message, class Take>
    void on(Take take) {
        kinds_[Message::KIND] = [take](const std::string& text) {
            Message message;
            if (const auto fault = json::parse(text, message, {.form = Form::wire}))
                logs::warning("NET {}: {}", Message::KIND, fault->text());
            else
                take(std::move(message));
        };
    }

    /// A kind that nobody takes is from a newer kingdom.
    void read(const std::string& text) const {
        const auto kind = kinds_.find(message_kind(text));
        if (kind != kinds_.end()) kind->second(text);
    }

  private:
    std::map<std::string_view, std::function<void(const std::string&)>> kinds_;
};
