#pragma once

#include "screens/city/building_marks.h"
#include "screens/city/host.h"

/// The marks over all buildings: what each has to say, as far as there is room for it.
class CityMarks {
  public:
    CityMarks(Control& layer, const Canvas& canvas, GameState& game, CityHost& host);

    /// Marks for these buildings, in place of all former ones.
    void set_buildings(std::span<const city::Standing> buildings);
    /// `t` is the city's own clock. A building that celebrates asks for nothing meanwhile.
    void update(double t, BuildingId celebrating);
    /// Something has changed: the hospital's beds are counted again at once.
    void count_beds() { next_count = 0; }

    /// The middle of a building's bubble on the canvas, while there is one.
    std::optional<Vec2> bubble_point(BuildingId key) const;
    /// The plaque with its name, while there is one.
    std::optional<Rect> name_place(BuildingId key) const;

    void set_visible(bool visible) { root.set_visible(visible); }

  private:
    void tap_bubble(BuildingId key);
    const BuildingMarks* marks_of(BuildingId key) const;

    const Canvas& canvas;
    GameState& game;
    CityHost& host;

    Control& root;
    BuildingMarks::Layers layers;
    std::vector<BuildingMarks> marks;
    std::vector<BuildingNews> news;
    bool beds_full = false;
    double next_count = 0;
};
