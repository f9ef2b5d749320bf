#pragma once

#include "mapview/picks.h"

class MapView;

/// What a tap on the map leads to: an army is selected, the city opens, or what stands there; and an empty
/// cell offers what can be done with it.
class MapTaps {
  public:
    MapTaps(MapView& map, GameState& game, MapHost& host) : map(map), game(game), host(host) {}
    void tap(Vec2 on_canvas);

  private:
    void tap_army(Id march);
    void tap_aim(const MapAim& aim, Vec2 on_canvas);
    void ask_about_army(const MapAim& aim, Vec2 on_canvas);
    void ask_about_cell(Vec2 cell, Vec2 on_canvas);

    MapView& map;
    GameState& game;
    MapHost& host;
    Id last_army;
    double last_at = -1;
};
