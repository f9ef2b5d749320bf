#pragma once

#include "content/game.h"
#include "game/state.h"
#include "kingdom/kingdom.h"

/// The land that the map shows, until the player enters another one.
struct MapLand {
    explicit MapLand(const GameState& game)
        : game(game),
          kingdom(*game.kingdom),
          tile(data().game.tile_px),
          size(Vec2{tile, tile} * kingdom.size()),
          is_war(game.map_id == MapName::war),
          is_ring(!is_war && kingdom.terrain().is_ring()),
          is_big(!is_war && kingdom.size() > 300) {}

    const GameState& game;
    const Kingdom& kingdom;
    const double tile;  ///< map pixels that make a cell
    const Vec2 size;    ///< of the kingdom, in map pixels
    const bool is_war, is_ring;
    const bool is_big;  ///< too large to be drawn in detail as a whole

    /// The small map on which one plays alone.
    bool is_offline_land() const { return game.is_offline() && kingdom.size() == Kingdom::BASE; }
    Rect area() const { return {0, 0, size.x, size.y}; }
    /// So many cells of the sea can be seen: a wide screen may have the coast in its middle.
    double sea_width() const {
        constexpr double WIDEST_SCREEN = 2.5;  // times its height, which can show the whole land
        return WIDEST_SCREEN / 2 * kingdom.size();
    }
    Rect area_with_sea() const { return area().grown(sea_width() * tile); }
    /// Who else has it stand anywhere but in this land is mistaken.
    bool holds(Vec2 cell) const {
        constexpr double BEYOND = 50;
        return Rect{0, 0, 1.0 * kingdom.size(), 1.0 * kingdom.size()}.grown(BEYOND).contains(cell);
    }
};
