#pragma once

#include "paint/rock.h"
#include "paint/sprites.h"

namespace paint {

/// All that grows on a tile, and single stones. Woods are masses that stand where the forest has them, with
/// bushes at their edges and glades within.
class Growth {
  public:
    /// Its shadows go to the tile at once. From far there are fewer and larger trees: `size` times.
    Growth(Tile& tile, const Rock& rock, const Sprites& sprites, float size);

    void set_down();

  private:
    struct Plant {
        float x, y, lift;  ///< `lift`: how high the ground is on which it stands
        const Sprite* sprite;
        float light;
        bool is_tree;
    };
    struct Place {
        int i, j;  ///< its number, for what is left to chance
        float x, y, lift, light;
        const Spot& s;
    };
    void consider(int i, int j, const Rock& rock);
    void grow(const Place& at, bool is_wooded, float luck);
    void add_tree(const Place& at);
    void add(Sprites::Kind kind, int seed, const Place& at, float light, float canopy = 0);
    std::pair<int, int> corner_of(const Plant& plant) const;
    void cast_shadow(const Plant& plant, float strong);
    float sunlight(float x, float y, const Spot& s) const;
    void set_down(const Plant& plant);

    Tile& tile_;
    const Sprites& sprites_;
    const float size_, step_;  ///< cells between two places where something may grow
    std::vector<Vec2> bridges_;
    std::vector<Plant> plants_;
};

}  // namespace paint
