#pragma once

#include <unordered_map>
#include <vector>

#include "base/clock.h"
#include "base/id.h"

/// Counts how often players do what must not be done all the time.
class RateLimit {
  public:
    /// Whether the player may do this now; it then counts.
    bool allows(Id uid, std::string_view what) {
        for (const Rule& rule : RULES) {
            if (rule.what != what) continue;
            const double now = clocks::steady();
            std::vector<double>& times = times_[uid][rule.what];
            std::erase_if(times, [&](double time) { return now - time >= rule.seconds; });
            if (times.size() >= rule.most) return false;
            times.push_back(now);
        }
        return true;
    }

  private:
    struct Rule {
        std::string_view what;
        std::size_t most;
        double seconds;
    };
    static constexpr Rule RULES[] = {
        {"set_avatar", 1, 2}, {"profile", 2, 1}, {"rename", 1, 10}, {"extinguish", 1, 2}};

    std::unordered_map<Id, std::unordered_map<std::string_view, std::vector<double>>> times_;
};
