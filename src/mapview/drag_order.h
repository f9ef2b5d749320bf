#pragma once

#include "mapview/kingdom_map.h"
#include "mapview/picks.h"

class MapView;

/// An order that the player's finger draws from his armies, or from his city, to where they shall go.
class DragOrder {
  public:
    DragOrder(MapView& map, GameState& game, MapHost& host) : map_(map), game_(game), host_(host) {}

    /// A finger has come down on the map. False when nothing there takes orders.
    bool begin(Vec2 on_canvas);
    /// The same on a march's portrait in the HUD.
    bool begin_outside(Id march, Vec2 on_canvas);
    void move(Vec2 on_canvas);
    /// Gives the order, if the finger has come far enough for one.
    void finish();
    void cancel() { held_.reset(); }

    bool is_held() const { return held_.has_value(); }
    /// The finger has left the place where it came down: its order is seen.
    bool is_live() const { return held_ && held_->live; }
    /// A finger that goes up there has only touched what lies beneath it.
    bool is_tap(Vec2 on_canvas) const;
    bool is_outside() const { return held_ && held_->order.from_column; }
    const KingdomMap::Order& order() const { return held_->order; }

    /// Where it leads now, in cells, and what lies there.
    struct Goal {
        Vec2 at;
        bool is_home = false;
        std::optional<MapAim> aim;
        MapOrder order;
    };
    Goal goal() const;

  private:
    struct Held {
        KingdomMap::Order order;
        Vec2 from, at;  ///< on the canvas
        bool live = false;
    };
    std::vector<Id> with_selection(Id march) const;
    void send_new(const Goal& goal);
    void send(const std::vector<Id>& marches, const Goal& goal);

    MapView& map_;
    GameState& game_;
    MapHost& host_;
    std::optional<Held> held_;
};
