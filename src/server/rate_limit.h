#pragma once

#include <unordered_map>
#include <vector>

#include "base/clock.h"
#include "base/id.h"

/// Counts how often players do what must not be done all the time.
class RateLimit {
  public:
    /// Why the player may not do this now; nothing when he may, and it then counts.
    const char* refusal(Id uid, std::string_view what) {
        for (const Rule& rule : RULES) {
            if (rule.what != what) continue;
            const double now = clocks::steady();
            std::vector<double>& times = times_[uid][rule.what];
            std::erase_if(times, [&](double time) { return now - time >= rule.seconds; });
            if (times.size() >= rule.most) return rule.refusal;
            times.push_back(now);
        }
        return nullptr;
    }

  private:
    struct Rule {
        std::string_view what;
        std::size_t most;
        double seconds;
        const char* refusal;
    };
    static constexpr const char* TOO_OFTEN = "Слишком часто — подождите немного";
    static constexpr Rule RULES[] = {{"set_avatar", 1, 2, TOO_OFTEN},
                                     {"profile", 2, 1, TOO_OFTEN},
                                     {"rename", 1, 10, TOO_OFTEN},
                                     {"extinguish", 1, 2, "нельзя"}};

    std::unordered_map<Id, std::unordered_map<std::string_view, std::vector<double>>> times_;
};
