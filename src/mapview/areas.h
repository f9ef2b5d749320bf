#pragma once

#include <map>
#include <string>

#include "mapview/painter.h"

/// The land of alliances: around their flags, and in the whole kingdom as coloured areas with a crest.
class MapAreas : public MapPainter {
  public:
    explicit MapAreas(const MapStage& stage)
        : stage_(stage), near_(&stage.layers.marks), far_(&stage.layers.kingdom) {
        far_.set_order(1);  // above the land
    }
    void update(const MapFrame& frame) override;

  private:
    struct Spot {
        Vec2 at;
        double radius = 0;
    };
    struct Alliance {
        Id id;
        std::string tag;
        std::vector<Spot> spots;
        Vec2 cities;  ///< the sum of their places
        int city_count = 0;
    };

    void draw_flags(Item& item, double now);
    void find_alliances();
    void add(Id id, const std::string& tag, const Spot& spot, bool is_city);
    void draw_alliances(const MapFrame& frame);
    void draw_crest(Vec2 at, const Colour& colour, bool is_own, double pixel);
    void add_tags(const MapFrame& frame);
    Vec2 crest_at(const Alliance& alliance, double zoom) const;

    const MapStage stage_;
    Item near_, far_;
    std::vector<Alliance> alliances_;               ///< in the order in which they were met
    std::uint64_t near_world_ = 0, far_world_ = 0;  ///< when they were drawn
    double drawn_zoom_ = 0;
};
