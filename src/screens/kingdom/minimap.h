#pragma once

#include "engine/control.h"
#include "mapview/map_view.h"

/// A big kingdom on a small square, with the player's allies, his home and what he sees now. Touching it
/// leads there.
class Minimap : public Control {
  public:
    /// `on_map`: whether the player looks at the map.
    Minimap(MapView& map, Callback<bool()> on_map);

    static constexpr double SIDE = 240, PAD = 6;

  protected:
    bool handle(const InputEvent& event) override;
    bool keeps_drags() const override { return true; }

  private:
    struct Ally {
        Vec2 at;
        double radius = 0;
        bool operator==(const Ally&) const = default;
    };

    void update();
    void find_allies();
    void draw_land(Item& item) const;
    void draw_view(Item& item) const;
    Vec2 to_mini(Vec2 cell) const;

    MapView& map_;
    Callback<bool()> on_map_;
    Control &land_, &view_;
    std::vector<Ally> allies_;
    const Kingdom* kingdom_ = nullptr;  ///< whose lines are drawn
    bool has_tints_ = false;
    Vec2 home_;
    double next_look_ = 0;  ///< at the allies
};
