#pragma once

#include <string>
#include <unordered_map>

#include "backend/refusal.h"
#include "base/clock.h"

/// Counts what somebody tries, so that nobody guesses for long.
class Tries {
  public:
    /// Allows `limit` tries within some seconds; who has used them up waits as long, and is told `refusal`.
    Tries(int limit, double seconds, std::string refusal)
        : limit_(limit), seconds_(seconds), refusal_(std::move(refusal)) {}

    /// A try under way. It counts from its beginning, since many at once must not help, but in the end only
    /// when it is told so. Refused when there were too many.
    class Try {
      public:
        Try(Tries& tries, std::string who) : tries_(tries), who_(std::move(who)) { tries.begin(who_); }
        ~Try() { --tries_.counts_[who_].under_way; }
        Try(const Try&) = delete;
        Try& operator=(const Try&) = delete;

        void count() { tries_.count(who_); }

      private:
        Tries& tries_;
        std::string who_;
    };

    bool is_locked(const std::string& who) {
        Count& count = counts_[who];
        if (is_over(count)) count.tries = 0;
        return count.tries >= limit_;
    }
    void forget(const std::string& who) { counts_[who].tries = 0; }

  private:
    struct Count {
        int tries = 0, under_way = 0;
        double since = 0;
    };
    static constexpr std::size_t CROWD = 10'000;

    bool is_over(const Count& count) const { return clocks::steady() - count.since > seconds_; }

    void begin(const std::string& who) {
        if (counts_.size() >= CROWD)
            std::erase_if(counts_, [&](const auto& each) {
                return each.second.under_way == 0 && (each.second.tries == 0 || is_over(each.second));
            });
        if (is_locked(who)) throw Refusal(429, refusal_);
        Count& count = counts_[who];
        if (count.tries + count.under_way >= limit_) throw Refusal::busy();
        ++count.under_way;
    }

    void count(const std::string& who) {
        Count& count = counts_[who];
        if (count.tries == 0 || is_over(count)) count.tries = 0, count.since = clocks::steady();
        if (++count.tries == limit_) count.since = clocks::steady();
    }

    int limit_;
    double seconds_;
    std::string refusal_;
    std::unordered_map<std::string, Count> counts_;
};
