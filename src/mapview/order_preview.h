#pragma once

#include <optional>
#include <unordered_map>

#include "mapview/armies.h"
#include "mapview/drag_order.h"
#include "mapview/painter.h"

/// What an order will come to, under the finger that draws it: the ways, how long they take, and a warning
/// when the enemy is stronger.
class MapOrderPreview : public MapPainter {
  public:
    MapOrderPreview(const MapStage& stage, GameState& game, const MapArmies& armies, const DragOrder& drawn);
    void update(const MapFrame& frame) override;

  private:
    struct Way {
        double seconds = 0, cells = 0;
        double own_cells = 0;  ///< of those, on the player's land
        std::vector<Vec2> path;
    };
    /// Of one march, or of the city.
    struct Ways {
        std::unordered_map<std::uint64_t, Way> known;  ///< by goal
        std::uint64_t last = 0;
    };

    const Way& way_of(Id march, const DragOrder::Goal& goal);
    Way find_way(Id march, const DragOrder::Goal& goal);
    bool is_stronger(const DragOrder::Goal& goal);
    void draw_plate(Vec2 at, const std::string& text, bool warns, const MapFrame& frame);

    const MapStage stage_;
    GameState& game_;
    const MapArmies& armies_;
    const DragOrder& drawn_;
    Item ways_, plate_;
    std::unordered_map<Id, Ways> all_;                   ///< of this drag; the city has the empty id
    double found_at_ = 0;                                ///< when the last new way was
    std::optional<std::pair<MarchTarget, bool>> enemy_;  ///< whether that one is stronger
};

/// "Атаковать → Стоянка гоблинов, ур. 1 · 1:24 · 14 кл. · враг сильнее!"
struct OrderCaption {
    bool is_new = false;  ///< a new army leaves the city
    double seconds = 0, cells = 0, own_cells = 0;
    bool warns = false;
};
std::string order_caption(const DragOrder::Goal& goal, const OrderCaption& about);
