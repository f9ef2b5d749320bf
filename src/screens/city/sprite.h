#pragma once

#include "engine/item.h"
#include "screens/city/grid.h"

/// A picture that stands on the city's ground, among all others in the order of their feet.
class CitySprite {
  public:
    struct Look {
        Texture texture;
        Vec2 anchor;       ///< where it stands, in the world
        double scale = 1;
        double foot = 6;   ///< how far the picture reaches below its anchor, in its own pixels
        bool mirrored = false;
    };

    /// Stands nowhere.
    CitySprite() = default;
    CitySprite(Item& layer, Look look);

    explicit operator bool() const { return static_cast<bool>(own_look.texture); }
    const Look& look() const { return own_look; }
    Vec2 anchor() const { return own_look.anchor; }
    /// What the picture covers, in its own pixels around the anchor, and in the world.
    Rect frame() const;
    Rect picture() const;
    /// A point above the anchor, by a share of the picture's height.
    Vec2 above(double share) const { return anchor() - Vec2{0, share * picture().height()}; }

    /// Whether the picture is solid at a point of the world. What cannot be read counts as solid.
    bool opaque(Vec2 w) const;

    void set_visible(bool visible) { item.set_visible(visible); }
    bool visible() const { return *this && item.visible(); }

    Item item;

  private:
    Look own_look;
};
