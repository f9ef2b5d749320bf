#pragma once

#include <string>
#include <unordered_map>

#include "backend/refusal.h"
#include "base/clock.h"

/// Counts what somebody tries, so that nobody goes on for long.
class Tries {
  public:
    /// Allows `limit` tries within some seconds; who has used them up waits as long, and is told `refusal`.
    Tries(int limit, double seconds, std::string refusal)
        : limit_(limit), seconds_(seconds), refusal_(std::move(refusal)) {}

    void check(const std::string& who) const {
        if (is_locked(who)) throw Refusal(429, refusal_);
    }
    bool is_locked(const std::string& who) const { return of(who) >= limit_; }
    int of(const std::string& who) const {
        const auto count = counts_.find(who);
        return count == counts_.end() || is_over(count->second) ? 0 : count->second.tries;
    }

    void count(const std::string& who) {
        if (counts_.size() >= CROWD)
            std::erase_if(counts_, [&](const auto& each) { return is_over(each.second); });
        Count& count = counts_[who];
        if (count.tries == 0 || is_over(count)) count = {0, clocks::steady()};
        if (++count.tries == limit_) count.since = clocks::steady();
    }
    void forget(const std::string& who) { counts_.erase(who); }

  private:
    struct Count {
        int tries = 0;
        double since = 0;
    };
    static constexpr std::size_t CROWD = 10'000;

    bool is_over(const Count& count) const { return clocks::steady() - count.since > seconds_; }

    int limit_;
    double seconds_;
    std::string refusal_;
    std::unordered_map<std::string, Count> counts_;
};
