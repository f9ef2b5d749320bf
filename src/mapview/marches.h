#pragma once

#include <unordered_map>

#include "mapview/armies.h"
#include "mapview/army_look.h"
#include "mapview/fights.h"
#include "mapview/gates.h"
#include "mapview/near_city.h"
#include "mapview/painter.h"
#include "mapview/tree_cover.h"

/// The armies on the map: the player's own with all of their way, and what he sees of others'. They stand
/// among the objects, behind some and before others.
class MapMarches : public MapPainter {
  public:
    /// The armies that the player has chosen are golden.
    MapMarches(const MapStage& stage, MapArmies& armies, const MapFights& fights,
               const std::vector<Id>& chosen, MapGates& gates);
    void update(const MapFrame& frame) override;

  private:
    /// An army in this frame. Places are in map pixels.
    struct Seen {
        std::uint64_t key = 0;
        Vec2 at;
        std::vector<Vec2> way;  ///< what is left of it
        NearCity near;
        MarchPhase phase{};
        MarchKind kind{};
        bool is_own = false, is_selected = false;
        std::vector<Vec2> squads;  ///< where others stand, seen from the first one
        Colour tint = WHITE;
        double size = 0;
        FieldSoldiers* soldiers = nullptr;  ///< in place of the common picture
        double n = 0;                       ///< how many soldiers are left
        Vec2 walks_over;                    ///< see `MapArmies`
    };
    struct Shown {
        Item item, ring, body, banner;
        TreesBefore trees;
        Item* stands_on = nullptr;  ///< the layer
        ArmyLook look;
        bool is_recorded = false;
        std::int64_t shape = -1;  ///< of the banner,
        double scale = 0;         ///< its size,
        bool is_hidden = false;   ///< and whether a city is too near for one
        std::uint64_t world = 0;  ///< of the frame in which its look was asked for
        Vec2 told_at;
        std::uint64_t frame = 0;
    };

    void show_own(const March& march, const MapFrame& frame);
    void show_other(const OtherMarch& march, const MapFrame& frame);
    void draw_own_way(const March& march, const Seen& army, const MapFrame& frame);
    void draw_aim(const March& march, const Seen& army, const Colour& colour, const MapFrame& frame);
    void draw_dot(const Seen& army, const Colour& colour, double radius, const MapFrame& frame);
    template <class LookAt>
    void show(const Seen& army, const MapFrame& frame, LookAt look);
    void record(Shown& shown, const Seen& army);
    void place(Shown& shown, const Seen& army, const MapFrame& frame);
    Item& ground_under(const Seen& army);
    void draw_trees(Shown& shown, const Seen& army, const MapFrame& frame);
    std::vector<Vec2> squads_around(const March& march) const;

    const MapStage stage_;
    MapArmies& armies_;
    const MapFights& fights_;
    const std::vector<Id>& chosen_;
    MapGates& gates_;
    Item ways_, crowd_, dots_;
    std::unordered_map<std::uint64_t, Shown> all_;
    std::uint64_t frame_number_ = 0;
    const PaintedLand* ground_ = nullptr;  ///< for which they were drawn
};
