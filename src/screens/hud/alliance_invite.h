#pragma once

#include <optional>
#include <span>

#include "base/task.h"
#include "protocol/alliance.h"
#include "screens/shell/shell.h"

/// The alliance with the most members among those with room for one more; null when all are full.
const AllianceRow* best_alliance(std::span<const AllianceRow> all);

/// Whoever plays in a kingdom for some minutes without an alliance is invited into one, once.
class AllianceInvite {
  public:
    explicit AllianceInvite(Shell& shell) : shell_(shell) {}

    /// Some times a minute.
    void update();

  private:
    Task<> invite();
    Task<> join(Id alliance);

    Shell& shell_;
    std::optional<double> since_;  ///< when he was first seen without one
    bool is_done_ = false;
    Tasks tasks_;
};
