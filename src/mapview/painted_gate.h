#pragma once

#include <memory>

#include "kingdom/gate_views.h"
#include "mapview/gate_passage.h"
#include "mapview/gates.h"

/// A gate on painted ground. Armies pass between its walls, and its doors open before them.
class PaintedGate {
  public:
    /// Null when there is no picture of a gate that stands so.
    static std::unique_ptr<PaintedGate> of(const MapStage& stage, const GateViews& views,
                                           const Bridge& bridge);

    void draw(const GateLook& look);
    /// Doors move; they stay open as long as somebody is near.
    void pass(double seconds);
    void set_visible(bool visible) { item.set_visible(visible); }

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

  private:
    PaintedGate(const MapStage& stage, GateViews::Placed view, const Bridge& bridge);
    void draw_door(const Frame& frame);

    const MapLand& land;
    const GateViews::Placed view;
    const GatePassage passage;
    const bool is_throne;
    const Rect area;  ///< in map pixels
    Item item;        ///< at its door
    Item behind{&item}, ground{&item}, door{&item}, within{&item}, front{&item}, before{&item};
    std::optional<Frame> shown;
    double open = 0;
    bool is_near = false;
};
