#pragma once

#include "mapview/painter.h"

/// How strongly the player's own city burns, from 0 to 1.
double home_fire(const GameState& game, const MapFrame& frame);

/// What happens to cities: shields over them, damaged walls, fire, and armies of allies within. The player's
/// own city and all others look alike in this. Flags and forts of alliances are damaged, too.
class MapCityStates : public MapPainter {
  public:
    explicit MapCityStates(const MapStage& stage);
    void update(const MapFrame& frame) override;

  private:
    struct Burning {
        Vec2 middle;
        double size = 0, strength = 0;
        Texture picture;
    };
    void show_home(const MapFrame& frame);
    void show_city(const MapObject& city, const MapFrame& frame);
    void show_damage(const MapObject& object, const MapFrame& frame);
    void draw_dome(Item& item, Vec2 middle, double radius);
    struct Bar {
        double width = 0, share = 0;
        Colour colour;
    };
    /// Stands on a place. Answers where its upper edge is.
    double draw_bar(Item& item, Vec2 place, const Bar& bar, double zoom);
    double draw_wall(Vec2 middle, double size, double zoom, double share);
    void draw_fire(const Burning& city, const MapFrame& frame);

    const MapStage stage_;
    Item domes_, signs_, fire_;
    Item far_domes_, far_signs_;  ///< of what everybody knows of in the fog
    std::vector<Burning> burning_;
};
