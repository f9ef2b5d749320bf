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
    void count_beds() { next_count_ = 0; }

    /// The middle of a building's bubble on the canvas, while there is one.
    std::optional<Vec2> bubble_point(BuildingId key) const;
    /// The plaque with its name, while there is one.
    std::optional<Rect> name_place(BuildingId key) const;

    void set_visible(bool visible) { root_.set_visible(visible); }

  private:
    void tap_bubble(BuildingId key);
    const BuildingMarks* marks_of(BuildingId key) const;

    const Canvas& canvas_;
    GameState& game_;
    CityHost& host_;

    Control& root_;
    BuildingMarks::Layers layers_;
    std::vector<BuildingMarks> marks_;
    std::vector<BuildingNews> news_;
    bool beds_full_ = false;
    double next_count_ = 0;
};
