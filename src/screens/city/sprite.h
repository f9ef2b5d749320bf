#pragma once

#include "kit/gfx_shapes.h"
#include "screens/city/grid.h"

namespace city {

// Lines of the grid on which things stand: with their front corner, and along a wall.
inline constexpr double RISE = TH / TW;
inline constexpr Gfx::StandingLine ON_CORNER{RISE, RISE}, ALONG_X{RISE, -RISE}, ALONG_Y{-RISE, RISE};

}  // namespace city

/// A picture that stands on the city's ground with its shadow, among all others in the order of their feet.
class CitySprite {
  public:
    /// Stands nowhere.
    CitySprite() = default;
    CitySprite(Item& layer, Gfx::Sprite look);

    /// What a picture covers around its foot, which stands in the middle and `foot` pixels above its lower
    /// edge.
    static Rect frame_of(const Texture& texture, double foot = 6, bool mirrored = false);

    explicit operator bool() const { return static_cast<bool>(look_.texture); }
    const Texture& texture() const { return look_.texture; }
    bool mirrored() const { return look_.frame.right < look_.frame.left; }
    Vec2 anchor() const { return look_.position; }
    /// What it covers in the world.
    Rect picture() const;
    /// A point above the anchor, by a share of the picture's height.
    Vec2 above(double share) const { return anchor() - Vec2{0, share * picture().height()}; }

    /// Whether the picture is solid at a point of the world.
    bool opaque(Vec2 w) const;

    void cast_shadow(Item& layer, double length, double slant, const Gfx::StandingLine& line = {}) {
        shadow_ = Gfx::cast_shadow(look_, layer, length, slant, line);
    }

    void set_visible(bool visible);
    bool visible() const { return *this && item.visible(); }

    Item item;

  private:
    Gfx::Sprite look_;
    Item shadow_;
};
