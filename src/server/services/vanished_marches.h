#pragma once

#include <vector>

#include "game/march/march.h"
#include "game/world.h"

/// Remembers for a while which marches have come home, for those who were after them.
class VanishedMarches {
  public:
    void add(const MarchTarget& march, std::int64_t now);
    bool has(const MarchTarget& march, std::int64_t now) const;

  private:
    struct Gone {
        MarchTarget march;
        std::int64_t at = 0;
    };
    std::vector<Gone> gone_;  ///< the oldest first
};
