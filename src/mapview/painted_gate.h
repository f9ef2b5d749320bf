#pragma once

#include <memory>

#include "kingdom/gate_views.h"
#include "mapview/gate_passage.h"
#include "mapview/gates.h"

/// A gate on painted ground. Armies pass between its walls, and its doors open before them.
class PaintedGate {
  public:
    /// Null when there is no picture of a gate that stands so. `is_in_ground`: the ground shows it already,
    /// and it only has to cover who is behind it.
    static std::unique_ptr<PaintedGate> of(const MapStage& stage, const GateViews& views,
                                           const Bridge& bridge, bool is_in_ground);

    void draw(const GateLook& look);
    /// Doors move; they stay open as long as somebody is near.
    void pass(double seconds);
    void set_visible(bool visible) { item_.set_visible(visible); }

    /// Where an army belongs that stands there, in map pixels: it is drawn in this item, which lies in them,
    /// too. Null when the gate is far.
    Item* room(Vec2 at);

    /// Which picture shows a door that is open by `share`, and how clearly: a single one fades away.
    struct Frame {
        std::size_t number = 0;
        double alpha = 1;
        bool operator==(const Frame&) const = default;
    };
    static Frame door_frame(std::size_t count, double share);

    /// An area but for a doorway in it, as polygons. What is cut at the door's middle has no holes.
    static std::vector<std::vector<Vec2>> around_door(const Rect& area, const GatePassage& passage);

  private:
    /// In cells.
    struct Pictures {
        enum class Form : std::uint8_t { layers, single, in_ground } form = Form::layers;
        std::vector<GateViews::Picture> back;  ///< they cover who is beyond the gate;
        GateViews::Picture front;              ///< and this one who stands in it
        std::vector<std::string> doors;
        std::optional<GateViews::Picture> before;
        std::optional<Vec2> wall_top;
    };
    static std::optional<Pictures> pictures_of(const GateViews& views, const Bridge& bridge,
                                               bool is_in_ground);
    PaintedGate(const MapStage& stage, Pictures pictures, const Bridge& bridge);
    void draw_front();
    void draw_door(const Frame& frame);
    void show_covers(bool for_who_is_beyond, bool for_who_is_within);

    const MapLand& land_;
    const Pictures pictures_;
    const GatePassage passage_;
    const bool is_throne_;
    const Rect area_;  ///< in map pixels
    Item item_;        ///< at its door
    Item beyond_{&item_}, back_{&item_}, door_{&item_}, within_{&item_}, front_{&item_}, top_{&item_},
        before_{&item_};
    std::optional<Frame> shown_;
    double open_ = 0;
    bool is_near_ = false, is_passed_ = false, is_entered_ = false;  ///< by somebody, since the last frame
};
