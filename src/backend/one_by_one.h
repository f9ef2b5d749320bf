#pragma once

#include <deque>
#include <memory>
#include <string>
#include <unordered_map>

#include "wire/wire.h"

/// Lets each one's pieces of work go on one after the other, and those of different ones side by side.
class OneByOne {
  public:
    explicit OneByOne(Wire& wire) : wire_(wire) {}

    /// Waits until this one's work before has ended.
    Task<> begin(std::string who) {
        const auto [line, is_first] = lines_.try_emplace(who);
        if (is_first) co_return;
        const auto next = std::make_shared<Moment>();
        line->second.push_back(next);
        co_await next->next();
    }

    void end(const std::string& who) {
        const auto line = lines_.find(who);
        if (line->second.empty()) {
            lines_.erase(line);
            return;
        }
        wire_.post([next = std::move(line->second.front())] { next->come(); });
        line->second.pop_front();
    }

    /// Ends the work of one when it goes, also by an exception.
    struct Turn {
        OneByOne& line;
        std::string who;
        ~Turn() { line.end(who); }
    };

  private:
    Wire& wire_;
    std::unordered_map<std::string, std::deque<std::shared_ptr<Moment>>> lines_;
};
