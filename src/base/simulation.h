#pragma once

#include <cstdint>
#include <optional>

// For a program that plays a kingdom and its clients in one process, at a time of its own.

namespace simulation {

/// What both clocks of the device show, until it is moved on. Nothing: the time itself.
inline std::optional<double> time;

/// Who has met an id. Each side finds only those that it has met itself, and those that were there before the
/// two parted.
enum class Side : std::uint8_t { kingdom = 1, clients = 2, both = 3 };
/// The one that is at work.
inline Side side = Side::both;

/// Lets a side work while it lives.
class Turn {
  public:
    explicit Turn(Side whose) : before_(side) { side = whose; }
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;
    ~Turn() { side = before_; }

  private:
    const Side before_;
};

}  // namespace simulation
