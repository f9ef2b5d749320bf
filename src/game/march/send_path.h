#pragma once

#include "game/state.h"
#include "nav/router.h"

/// The way that an army would take from the city, for a window that asks in every frame: it is looked for
/// again only once a second, or when something has changed.
class SendPath {
  public:
    const Route& path(GameState& state, const Army& army, const MarchTarget& target, Vec2 to);

  private:
    /// All that the answer depends on within one second.
    using Question = std::tuple<std::int64_t, std::uint64_t, std::size_t, bool, MarchTarget, Vec2>;
    Question asked_;
    Route found_;
};
