/*
 * Paints the map's fog alone and measures how it fades from the land to the sea. A line of single
 * pixels is read across each of the four shores, at both ends and in between, and neighbouring
 * values may differ only a little, since a jump would be seen as an edge.
 */
#include "mapview/fog.h"

#include <gtest/gtest.h>

#include "game/city/sight.h"
#include "mapview/badges.h"
#include "mapview/beach.h"
#include "mapview/host.h"
#include "mapview/labels.h"
#include "mapview/tree_cover.h"
#include "mapview/trials.h"
#include "tests/engine/stage.h"
#include "tests/game/meadow.h"

namespace {

/// How dense the fog alone is seen, from 0 to 255, in steps of a quarter of a cell from the land out to sea.
std::vector<int> towards_the_sea(const MapLand& land, Item& fog, int side, double along) {
    constexpr double INSIDE = 6, OUTSIDE = 8, STEP = 0.25;  // cells
    std::vector<int> seen;
    for (double inside = INSIDE; inside > -OUTSIDE; inside -= STEP) {
        const Vec2 at = beach::place(land, side, along, inside) * land.tile;
        // Moves the wished point to the origin and paints a single pixel there. Places are counted
        // in cells, so they are multiplied by the tile size first.
        seen.push_back(stage().paint_picture(fog, 1, 1, Matrix::placed(-at)).at(0, 0).a);
    }
    return seen;
}

// No straight line may cut the beach.
TEST(MapFog, thins_out_over_the_sea) {
    Meadow meadow;
    rules::fog_fit(meadow.state);
    const MapLand land(meadow.state);
    const ShownObjects objects(land.kingdom.objects);
    MapTrials trials;
    const LandPaint paint(land, nullptr, trials);
    TreeCover trees(land, paint, trials);
    Item root;
    MapLayers layers(root);
    FramePlaces places;
    MapBadges badges(layers.badges, places);
    MapLabels labels(layers, places, land);
    MapHost host;
    // The parts it is given are locals declared before it, so they outlive the fog.
    const MapFog fog({land, objects, layers, places, badges, labels, trees, host, trials});
    for (int side = 0; side < 4; ++side)
        for (const double along : {0.5, 30.0, land.kingdom.size() - 0.5}) {
            // This gives 56 values, from 6 cells inland to 7.75 out at sea. With steps below 50,
            // the way from over 240 down to 0 takes at least five of them, or 1.25 cells.
            const std::vector<int> seen = towards_the_sea(land, layers.fog, side, along);
            EXPECT_GT(seen.front(), 240);
            EXPECT_EQ(seen.back(), 0);
            for (std::size_t i = 1; i < seen.size(); ++i)
                EXPECT_LT(std::abs(seen[i] - seen[i - 1]), 50) << "side " << side << ", step " << i;
        }
}

}  // namespace
