#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>

/// The kingdom's time on a device. It arrives in whole seconds, some of them late: the one that was under way
/// for the shortest time tells best, and the steady clock does the rest.
class KingdomTime {
  public:
    void hear(std::int64_t now, double steady) {
        const double ahead = static_cast<double>(now) - steady;
        ahead_ = std::max(ahead_.value_or(ahead), ahead);
    }
    /// Another connection may lead to another clock.
    void forget() { ahead_.reset(); }

    bool is_known() const { return ahead_.has_value(); }
    double at(double steady) const { return steady + ahead_.value_or(0); }

  private:
    std::optional<double> ahead_;  ///< of the steady clock
};
