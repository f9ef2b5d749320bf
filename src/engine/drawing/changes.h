#pragma once

#include <cstdint>

/// Counts what changes on the canvas, which draws only when something did.
struct Changes {
    std::uint64_t all = 0;
    std::uint64_t unseen = 0;  ///< those that a frame's corners don't show: pixels, parameters of materials

    void item() { ++all; }
    void pixels() { ++all, ++unseen; }
};

inline Changes changes;
