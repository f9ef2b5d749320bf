#pragma once

#include <string>
#include <unordered_map>

#include "base/clock.h"

/// Counts what somebody tries, so that nobody guesses for long. A try counts from its beginning: many at once
/// don't help.
class Tries {
  public:
    /// Allows `limit` tries within some seconds; who has used them up waits as long.
    Tries(int limit, double seconds) : limit_(limit), seconds_(seconds) {}

    /// False when there were too many.
    bool begin(const std::string& who) {
        const double now = clocks::steady();
        const auto over = [&](const Count& count) { return now - count.since > seconds_; };
        if (counts_.size() >= CROWD)
            std::erase_if(counts_, [&](const auto& each) { return over(each.second); });
        Count& count = counts_[who];
        if (over(count)) count = {0, now};
        if (count.tries >= limit_) return false;
        if (++count.tries == limit_) count.since = now;
        return true;
    }

    /// This try was a good one.
    void take_back(const std::string& who) {
        const auto found = counts_.find(who);
        if (found != counts_.end() && found->second.tries > 0) --found->second.tries;
    }

    void forget(const std::string& who) { counts_.erase(who); }

  private:
    struct Count {
        int tries = 0;
        double since = 0;
    };
    static constexpr std::size_t CROWD = 10'000;

    int limit_;
    double seconds_;
    std::unordered_map<std::string, Count> counts_;
};
