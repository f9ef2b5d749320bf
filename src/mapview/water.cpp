#include "mapview/water.h"

#include "kingdom/kingdom.h"
#include "kit/gfx.h"
#include "mapview/river_mouth.h"
#include "mapview/trials.h"

namespace {

constexpr double RIVER_WIDTH = 2.5;  // cells

}  // namespace

MapWater::MapWater(const MapStage& stage)
    : land_(stage.land),
      rivers_(&stage.layers.water),
      sea_(&stage.layers.water),
      mouths_(&stage.layers.water) {
    constexpr std::size_t SIDES_OF_SEA = 4;
    std::size_t& pieces = stage.trials.water_pieces = SIDES_OF_SEA;
    for (const WaterLine& river : land_.kingdom.terrain().rivers())
        if (river.points.size() >= 2) add_river(river), pieces += river.points.size() - 1;
    add_sea();
    const Rect cells{0, 0, 1.0 * land_.kingdom.size(), 1.0 * land_.kingdom.size()};
    for (const WaterLine& river : land_.kingdom.terrain().rivers())
        for (const RiverMouth& mouth : river_mouths(river, cells)) {
            Item& item = strips_.emplace_back(&mouths_);
            mouth.draw(item, cells, land_.tile);
            item.set_material(river_look());
        }
}

/// The whole kingdom has rivers of its own, for those who look at it from afar.
void MapWater::update(const MapFrame& frame) {
    rivers_.set_visible(!frame.paint && !(land_.is_big && frame.is_far()));
    mouths_.set_visible(!frame.is_far());
}

void MapWater::add_river(const WaterLine& river) {
    std::vector<Vec2> points;
    for (const Vec2 p : river.points) points.push_back(p * land_.tile);
    // So that the pattern of a ring's rapids closes.
    const double length = geometry::length(points), period = Gfx::WATER_AL_PERIOD;
    const double along = river.closed ? std::max(1.0, math::round(length / period)) * period / length : 1;
    Item& strip =
        strips_.emplace_back(Gfx::water_strip(points, RIVER_WIDTH * land_.tile, river.closed, 0, along));
    strip.set_parent(&rivers_);
    strip.set_material(river_look());
}

Material MapWater::river_look() const {
    Material look = Gfx::mat("water").copy();
    look.set("scale", 0.008);
    look.set("wild", 1);
    if (land_.is_ring) {
        look.set("deep", {0.08F, 0.36F, 0.5F, 1});
        look.set("shallow", {0.36F, 0.72F, 0.74F, 1});
        look.set("bank", {0.42F, 0.36F, 0.26F, 1});
        look.set("rapids", 1);
        look.set("flow", 0.55);
    }
    return look;
}

/// It lies over the rivers' ends.
void MapWater::add_sea() {
    const double width = land_.sea_width();
    const Rect middle = land_.area().grown((0.55 + width / 2) * land_.tile);
    const Vec2 line[] = {{middle.left, middle.top},
                         {middle.right, middle.top},
                         {middle.right, middle.bottom},
                         {middle.left, middle.bottom},
                         {middle.left, middle.top}};
    Item& strip = strips_.emplace_back(Gfx::water_strip(line, width * land_.tile, true));
    strip.set_parent(&sea_);
    Material look = Gfx::mat("water").copy();
    look.set("scale", 0.006);
    look.set("wild", 1);
    look.set("coast", true);
    look.set("coast_w", 3.5 / width);
    look.set("bank", Colour::hex("d8c08a"));
    look.set("flow", 0.2);
    strip.set_material(look);
}
