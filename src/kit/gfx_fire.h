#pragma once

#include <limits>
#include <span>
#include <vector>

#include "engine/item.h"

/// What burns. It is drawn anew in each frame, for a time `t` in seconds and with a strength `k` from 0 to 1.
namespace Gfx {

struct FireSpot {
    Vec2 base;  ///< where the flame stands
    double width = 0;
    double max_height = std::numeric_limits<double>::infinity();
};

/// With `low` it is a simpler fire for weak devices.
void fire(Item& ci, std::span<const FireSpot> spots, double k, double t, bool low = false);

/// `n` puffs over a roof, for a building of the size `hs`. They rise `height` and are blown aside by `drift`
/// times that size. Columns with different seeds don't puff in step.
void smoke_column(Item& ci, Vec2 roof, double hs, double k, double t, int n, double height = 1.6,
                  double seed = 0, double drift = 0.3);

/// A place on a picture that may burn, and how wide: in shares of the picture's size.
struct SpotCandidate {
    Vec2 at;
    double width = 0;
};

/// Those that lie on solid parts of the picture, which is drawn mirrored with `flip`.
std::vector<SpotCandidate> opaque_spots(const Texture& tex, std::span<const SpotCandidate> cands,
                                        bool flip = false);

}  // namespace Gfx
