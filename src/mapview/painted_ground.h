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

    const MapLand& land_;
    const LandPaint& paint_;
    const GroundLook& look_;
    TreeCover& trees_;  ///< they look like the tiles to which they belong
    Item item_;
    Item far_view_{&item_}, ground_{&item_}, scenery_{&item_}, border_{&item_};
    const PaintedLand* set_ = nullptr;
    int version_ = 0;  ///< of the paint for which it was begun
    Material material_;
    Material close_look_;  ///< of the tiles, from near
    std::map<std::pair<int, int>, Tile> tiles_;
    double zoom_ = 0;
};
