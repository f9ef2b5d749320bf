#pragma once

#include <cstdint>
#include <deque>
#include <limits>
#include <memory>
#include <set>
#include <string>
#include <tuple>
#include <unordered_map>
#include <utility>

#include "base/clock.h"
#include "wire/wire.h"

/// Lets each one's pieces of work go on one after the other, and those of different ones side by side. Where
/// not all have room at once, the next is who has had no turn for the longest time: those who always want one
/// more wait for each other, and whoever comes now and then waits for none of them.
class OneByOne {
  public:
    explicit OneByOne(Wire& wire, std::size_t at_once = std::numeric_limits<std::size_t>::max())
        : wire_(wire), room_(at_once) {}

    /// A piece of work under way. When it goes, also by an exception, others can begin.
    class Turn {
      public:
        Turn(OneByOne& line, std::string who) : line_(&line), who_(std::move(who)) {}
        Turn(Turn&& other) noexcept
            : line_(std::exchange(other.line_, nullptr)), who_(std::move(other.who_)) {}
        Turn& operator=(Turn&&) = delete;
        ~Turn() {
            if (line_) line_->end(who_);
        }

      private:
        OneByOne* line_;
        std::string who_;
    };

    Task<Turn> begin(std::string who) {
        Line& line = line_of(who);
        if (line.works || room_ == 0) {
            if (!line.works && line.waiting.empty()) ready_.emplace(line.last, ++arrivals_, who);
            const auto mine = std::make_shared<Moment>();
            line.waiting.push_back(mine);
            co_await mine->next();
        } else {
            line.works = true;
            --room_;
        }
        co_return Turn(*this, std::move(who));
    }

    /// How many pieces of this one's work wait.
    std::size_t waiting(const std::string& who) const {
        const auto line = lines_.find(who);
        return line == lines_.end() ? 0 : line->second.waiting.size();
    }

  private:
    struct Line {
        std::deque<std::shared_ptr<Moment>> waiting;
        bool works = false;
        double last = 0;  ///< when its last piece of work ended
    };

    Line& line_of(const std::string& who) {
        constexpr std::size_t CROWD = 10'000;
        constexpr double LONG_AGO = 60;  ///< seconds
        if (lines_.size() >= CROWD)
            std::erase_if(lines_, [now = clocks::steady()](const auto& each) {
                const Line& line = each.second;
                return !line.works && line.waiting.empty() && line.last < now - LONG_AGO;
            });
        return lines_[who];
    }

    void end(const std::string& who) {
        Line& line = lines_.at(who);
        line.works = false;
        line.last = clocks::steady();
        ++room_;
        if (!line.waiting.empty()) ready_.emplace(line.last, ++arrivals_, who);
        if (ready_.empty()) return;

        Line& next = lines_.at(std::get<std::string>(*ready_.begin()));
        ready_.erase(ready_.begin());
        next.works = true;
        --room_;
        wire_.post([begins = std::move(next.waiting.front())] { begins->come(); });
        next.waiting.pop_front();
    }

    Wire& wire_;
    std::size_t room_;  ///< for so many more at once
    std::unordered_map<std::string, Line> lines_;
    /// Who could begin if there were room: by his last turn, and as they came.
    std::set<std::tuple<double, std::uint64_t, std::string>> ready_;
    std::uint64_t arrivals_ = 0;
};
