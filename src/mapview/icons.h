#pragma once

#include "mapview/painter.h"

/// In the whole kingdom every object is a sign of the same size at every zoom. A big one shows only what
/// matters: cities, behemoths, holy sites and what alliances hold.
class MapIcons : public MapPainter {
  public:
    explicit MapIcons(const MapStage& stage) : stage_(stage), item_(&stage.layers.icons) {}
    void update(const MapFrame& frame) override;

    /// How many pixels of the screen an object's sign is wide; 0 for none.
    static double width(const MapLand& land, const MapObject& object, double zoom);
    /// What can have one, from the least important kind to the most important one.
    static std::span<const ObjectKind> kinds(const MapLand& land);

  private:
    /// Names of cities without an alliance, behemoths and the like.
    struct Name {
        std::uint64_t key;
        Vec2 at;
        std::string text;
        Colour colour;
        int priority;
        double below;        ///< the object, in pixels of the screen
        double icon_radius;  ///< the same; 0: it cannot stand beside
    };

    void draw(const MapFrame& frame);
    void draw_icon(const MapObject& object, Vec2 at, double pixel, double zoom, double now);
    void find_names();
    void add_names(const MapFrame& frame);
    void take_places(const MapFrame& frame);

    const MapStage stage_;
    Item item_;
    std::uint64_t world_ = 0;
    double drawn_zoom_ = 0;
    std::vector<Name> names_;
};
