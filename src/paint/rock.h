#pragma once

#include "paint/tile.h"

namespace paint {

/// Ridges and crags: a field of heights, broken into flat faces and seen from the front.
class Rock {
  public:
    explicit Rock(Tile& tile);

    /// How high it stands at a point, in cells; 0 where there is none.
    float height_at(float x, float y) const;

    /// Works out what is seen of it; its shadows go to the tile at once.
    void raise();
    void lay();  ///< over what lies on the ground

  private:
    static constexpr int TIMES = 2;         ///< it is carved so much larger
    static constexpr int BELOW = 5;         ///< cells below the tile that reach into it
    static constexpr int EDGE = 3, UP = 2;  ///< cells around it whose shadow may fall in

    struct Summit {
        float x, y, height, radius;
        int seed;
    };
    void find_summits(const WaterLine& ridge, const Rect& area);
    void sort_summits();
    float ridge_height(float x, float y, float wall) const;
    float outcrop(float x, float y) const;
    bool can_rise(int x, int y) const;
    void chisel(Grid<float>& high) const;
    float cells(int fine_pixels) const { return static_cast<float>(fine_pixels) / static_cast<float>(fine_); }
    Paint colour(const Grid<float>& high, int i, int j, float h, float dark) const;

    Tile& tile_;
    const int fine_;  ///< pixels to a cell while it is carved
    std::vector<Bridge> passes_;
    std::vector<Summit> summits_;
    Grid<std::vector<std::uint16_t>> near_;  ///< those that reach into each square of 2 cells
    Canvas seen_;
};

}  // namespace paint
