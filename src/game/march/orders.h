#pragma once

#include "game/state.h"

/// A point of the map in an order, or none where the order names a target. Clients send `{"v2": [x, y]}`, and
/// (-1, -1) for none.
struct OrderPoint {
    std::optional<Vec2> at;

    OrderPoint() = default;
    OrderPoint(Vec2 point) : at(point) {}

    void write_json(json::Writer& out) const;
    bool read_json(json::Reader& in);
};

namespace rules {

/// Gives a march another target, or a point to go to.
ActionResult redirect(GameState& state, Id march, MarchTarget target, MarchKind kind, OrderPoint to);

}  // namespace rules
