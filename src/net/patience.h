#pragma once

#include "kingdom/kingdom.h"
#include "protocol/messages.h"

/// For how long a line may stay silent after a ping. On a slow one a large world takes its time, and so does
/// whatever else waits behind it.
class Patience {
  public:
    Patience(double least, double bytes_per_second) : least_(least), bytes_per_second_(bytes_per_second) {}

    /// A new connection, on which the kingdom knows whether the client has the forest already.
    void begin(bool has_forest) { lacks_forest_ = !has_forest; }

    void take(const WorldMessage& world, std::size_t bytes) {
        bytes_ = bytes;
        if (world.map == MapName::home) {
            home_has_forest_ = world.size > 0 && world.size != Kingdom::SIZE;
            if (!world.forest_data) return;
            lacks_forest_ = false;
            home_bytes_ = bytes;
        } else if (lacks_forest_ && home_has_forest_) {
            bytes_ = std::max(bytes, home_bytes_);  // the way home will bring the forest
        }
    }

    double seconds() const { return std::max(least_, static_cast<double>(bytes_) / bytes_per_second_); }

  private:
    const double least_, bytes_per_second_;
    std::size_t bytes_ = 0;
    std::size_t home_bytes_ = 1 << 20;  ///< of a home map with its forest; a guess until one has come
    bool lacks_forest_ = false;
    bool home_has_forest_ = true;
};
