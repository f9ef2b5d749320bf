#pragma once

#include "base/simulation.h"

/// The device's clocks stand still while it lives, and move when a test says so.
class OwnTime {
  public:
    explicit OwnTime(double begin) { simulation::time = begin; }
    OwnTime(const OwnTime&) = delete;
    OwnTime& operator=(const OwnTime&) = delete;
    ~OwnTime() { simulation::time.reset(); }

    void pass(double seconds) const { *simulation::time += seconds; }
};
