#pragma once

#include <vector>

#include "game/march/others.h"
#include "game/state.h"

/// Where armies are seen on the map. Places are in cells.
class MapArmies {
  public:
    explicit MapArmies(const GameState& game) : game(game) {}

    /// The player sees others' armies where they were then, so that news of them come in time.
    static constexpr double OTHERS_LAG = 2;

    Vec2 place(const March& march) const;
    Vec2 place(const OtherMarch& march) const;

    /// From where it is to where it goes; nothing while it stands.
    std::vector<Vec2> way_left(const March& march) const;
    std::vector<Vec2> way_left(const OtherMarch& march) const;

  private:
    const GameState& game;
};
