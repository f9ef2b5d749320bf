#pragma once

#include "screens/dev/stage.h"

// The map as pictures and tests begin with it.

namespace dev {

/// The player looks out of his city, and all pictures of the map have been read.
MapView& look_out(Player& player);
/// The same for somebody who plays alone, always in the same land.
MapView& at_home(Stage& stage, Race race, bool is_explored);

/// What has come into sight is there after some frames.
void wait_for_land(Stage& stage);
void zoom_to(Stage& stage, MapView& map, double zoom);

/// Moments on the map side by side. They are shown when it goes.
class Film {
  public:
    Film(Stage& stage, int columns, int rows)
        : Film(stage, columns, rows, stage.player().screen.map_view()) {}
    Film(Stage& stage, int columns, int rows, const MapView& map)
        : stage_(stage), columns_(columns), rows_(rows), map_(map) {}
    Film(const Film&) = delete;
    Film& operator=(const Film&) = delete;
    ~Film();

    /// The map around a cell, as it looks now.
    void take(Vec2 cell);
    /// The same after some more seconds each time.
    void take(std::initializer_list<double> pauses, Vec2 cell);

  private:
    Stage& stage_;
    const int columns_, rows_;
    const MapView& map_;
    std::vector<std::pair<Texture, Rect>> pictures_;
};

}  // namespace dev
