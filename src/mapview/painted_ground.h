#pragma once

#include <map>

#include "mapview/land_paint.h"
#include "mapview/painter.h"
#include "mapview/tree_cover.h"

/// The painted ground: from near its grain under tiles with woods, rocks and water, from afar one picture.
class MapPaintedGround : public MapPainter {
  public:
    MapPaintedGround(const MapStage& stage, const LandPaint& paint);
    void update(const MapFrame& frame) override;

  private:
    struct Tile {
        Item item;
        bool is_whole = false;  ///< until then a part of the far view stands in for it
    };
    void begin();
    void show_tiles();
    void draw(Tile& tile, int x, int y);
    void draw_border();

    const MapLand& land;
    const LandPaint& paint;
    const GroundLook& look;
    TreeCover& trees;  ///< they look like the tiles to which they belong
    Item item;
    Item far_view{&item}, ground{&item}, scenery{&item}, border{&item};
    const PaintedLand* set = nullptr;
    int version = 0;  ///< of the paint for which it was begun
    Material material;
    Material close_look;  ///< of the tiles, from near
    std::map<std::pair<int, int>, Tile> tiles;
    double zoom = 0;
};
