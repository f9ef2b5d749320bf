#pragma once

#include <vector>

#include "game/state.h"

/// What a building has to tell the player, wherever and however that is shown.
struct BuildingNews {
    enum class Work : std::uint8_t { none, build, train, research, heal };
    enum class Bubble : std::uint8_t { none, collect, wounded };
    enum class Arrow : std::uint8_t { none, build, upgrade };

    BuildingId key;
    int level = 0;
    Work work = Work::none;
    QueueEntry time;                          ///< of the work
    TroopType trained = TroopType::infantry;  ///< while it trains
    Bubble bubble = Bubble::none;
    double fill = 0;  ///< how urgent the bubble is: the share of the storage, or endless
    Arrow arrow = Arrow::none;

    bool busy() const { return work != Work::none; }
    /// Keeps its level, and tells nothing else.
    void fall_silent() {
        work = Work::none;
        bubble = Bubble::none;
        arrow = Arrow::none;
    }
};

namespace city {

BuildingNews news_of(const GameState& game, BuildingId key);

/// Leaves the three most urgent bubbles and one arrow: that of the building to which the player is guided,
/// else the town hall's, else that of the lowest building.
void keep_most_urgent(std::vector<BuildingNews>& news, BuildingId guided);

/// For how many seconds the city still burns after a fight at its wall.
double fire_left(const GameState& game);

}  // namespace city
