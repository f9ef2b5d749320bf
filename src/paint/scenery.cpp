#include "paint/scenery.h"

#include "paint/growth.h"
#include "paint/lying.h"
#include "paint/stone_bridge.h"

namespace paint {

void paint_scenery(Tile& tile, const Sprites& sprites, float tree_size) {
    paint_lying(tile);
    Rock rock(tile);
    rock.raise();
    Growth growth(tile, rock, sprites, tree_size);
    for (std::size_t n = 0; n < tile.canvas.cells.size(); ++n)
        tile.canvas.cells[n].lay(rgb(14, 26, 40), 0.50f * std::min(1.f, tile.shade.cells[n]));
    rock.lay();
    if (tile.world.has_bridges)
        for (const WaterLine& river : tile.world.kingdom.terrain().rivers())
            for (const Bridge& bridge : river.bridges)
                if (!bridge.kind && tile.area().grown(4).contains(bridge.p)) build_bridge(tile, bridge);
    growth.set_down();
}

}  // namespace paint
