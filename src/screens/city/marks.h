#pragma once

#include "engine/button.h"
#include "engine/canvas.h"
#include "engine/label.h"
#include "engine/slider.h"
#include "screens/city/host.h"
#include "screens/city/news.h"

/// What floats over the buildings: names and levels, countdowns, bubbles to collect, an arrow to the next
/// upgrade.
class CityMarks {
  public:
    CityMarks(Control& layer, const Canvas& canvas, GameState& game, CityHost& host);
    ~CityMarks();

    /// Marks for these buildings, in place of all former ones.
    void set_buildings(std::span<const city::Standing> buildings);
    /// Where all marks stand and what they say now; `t` is the city's own clock. A building that celebrates
    /// asks for nothing meanwhile.
    void update(double t, BuildingId celebrating);
    /// Something has changed: the hospital's beds are counted again at once.
    void count_beds() { next_count = 0; }

    void set_visible(bool visible) { root.set_visible(visible); }

  private:
    struct Mark;

    Mark make(const city::Standing& standing);
    void place(Mark& mark, const BuildingNews& news, double t, bool celebrates);
    void make_room();

    const Canvas& canvas;
    GameState& game;
    CityHost& host;
    Control& root;
    Control &signs, &timers, &warnings;  ///< from the lowest up
    std::vector<Mark> marks;
    std::vector<BuildingNews> news;
    bool beds_full = false;
    double next_count = 0;
};
