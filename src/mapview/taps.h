#pragma once

#include "mapview/picks.h"

class MapView;

/// What a tap on the map leads to: an army is selected, the city opens, or what stands there; and an empty
/// cell offers what can be done with it.
class MapTaps {
  public:
    MapTaps(MapView& map, GameState& game, MapHost& host) : map_(map), game_(game), host_(host) {}
    void tap(Vec2 on_canvas);

  private:
    void tap_army(Id march);
    void tap_aim(const MapAim& aim, Vec2 on_canvas);
    void ask_about_army(const MapAim& aim, Vec2 on_canvas);
    void ask_about_cell(Vec2 cell, Vec2 on_canvas);

    MapView& map_;
    GameState& game_;
    MapHost& host_;
    Id last_army_;
    double last_at_ = -1;
};
