#pragma once

#include <cstdint>
#include <vector>

#include "game/march/fight.h"
#include "game/state.h"

/// How many soldiers are left in armies that fight just now. Only playing a fight tells that: this does so a
/// second at a time, for whoever watches the numbers fall.
class FightCounts {
  public:
    /// Those of an army now, whatever it does.
    double soldiers(const GameState& state, const March& march);

  private:
    struct Watched {
        Id host;
        std::size_t joined;
        Fight fight;
        std::int64_t asked = 0;  ///< second in which somebody last wanted to know
    };
    const Fight& played(const GameState& state, Id host, const Fight& stored);

    std::vector<Watched> fights_;
};
