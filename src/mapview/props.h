#pragma once

#include "kingdom/decor.h"
#include "kingdom/point_grid.h"
#include "mapview/land.h"
#include "mapview/standing.h"

std::vector<Decor> scenery_of(const MapLand& land);

/// Everything that stands on the land but for the great ridges: woods and mountains, shrubs and rocks on dry
/// ground, reeds and boulders along the rivers. The same land always looks the same, but for the room that
/// objects take.
class MapProps {
  public:
    explicit MapProps(const MapLand& land);

    /// What stands within an area, which is given in cells.
    void add(const Rect& area, std::vector<Standing>& to) const;
    /// Changes with everything near that area that takes room.
    std::uint64_t room_in(const Rect& area) const;

  private:
    void find_reaches();
    void find_ridges();
    void add_decor(const Rect& area, std::vector<Standing>& to) const;
    void add_ridges(const Rect& area, std::vector<Standing>& to) const;
    void add_dry(const Rect& area, std::vector<Standing>& to) const;
    void add_banks(const Rect& area, std::vector<Standing>& to) const;
    void add_bank(Vec2 bank, Vec2 along, Vec2 out, std::uint32_t chance, std::vector<Standing>& to) const;

    bool is_taken(Vec2 cell) const;
    bool is_rough(Vec2 cell) const;

    /// A straight piece of a river.
    struct Reach {
        Vec2 a, b;
        double start;  ///< how far it lies from the river's beginning
        const WaterLine* river;
        int number;  ///< of the river
    };

    const MapLand& land_;
    std::vector<Decor> decor_;
    PointGrid<const Decor*> places_;
    PointGrid<Reach> reaches_;  ///< by their middles
    double longest_ = 0;        ///< of them
    /// A mountain of an old map's ridge.
    struct Mountain {
        Vec2 at;
        double side;
    };
    PointGrid<Mountain> mountains_;
};
