#pragma once

#include <algorithm>
#include <string_view>
#include <unordered_map>

#include "base/id.h"

/// What each player's deeds have cost the others, who are told of them. It is forgotten with time: nobody who
/// plays ever gets near the most that there may be, and whoever does has to wait with his orders.
class Purse {
  public:
    /// So many others have been told of one deed.
    void pay(Id uid, int others, std::int64_t now) {
        double& paid_at = paid_at_[uid];
        paid_at = std::max(paid_at, static_cast<double>(now)) + (DEED + std::min(others, CROWD)) / PER_SECOND;
    }
    bool refuses(Id uid, std::string_view order, std::int64_t now) const;

  private:
    static constexpr double DEED = 20;  ///< counts like so many more who are told of it
    static constexpr int CROWD = 100;   ///< two alliances: a whole camp can hear of a holy place
    static constexpr double PER_SECOND = 10, MOST = 2500;

    std::unordered_map<Id, double> paid_at_;  ///< when all is forgotten
};
