#pragma once

#include <string_view>
#include <vector>

#include "base/clock.h"
#include "base/id.h"

/// Counts how often players do what must not be done all the time.
class RateLimit {
  public:
    /// Why the player may not do this now; nothing when he may, and it then counts.
    const char* refusal(Id uid, std::string_view what, double now = clocks::steady());

    static constexpr const char* TOO_OFTEN = "Слишком часто — подождите немного";

  private:
    struct Rule;
    struct Deed {
        Id uid;
        const Rule* rule;
        double at;
    };
    std::vector<Deed> deeds_;  ///< those that still count
};
