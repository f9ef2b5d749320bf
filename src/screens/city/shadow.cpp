/*
 * Draws a sprite's picture again in black at 0.4 opacity, anchored at the same foot, with its
 * height stretched by the length and sheared by the slant.
 */
#include "screens/city/shadow.h"

Item city::cast_shadow(const CitySprite& sprite, Item& layer, double length, double slant) {
    const CitySprite::Look& look = sprite.look();
    Item shadow(&layer);
    Rect rect = sprite.frame();
    if (look.mirrored) std::swap(rect.left, rect.right);
    shadow.draw_texture_rect(look.texture, rect, false, {0, 0, 0, 0.4F});
    shadow.set_position(look.anchor);
    shadow.set_scale({look.scale, look.scale * length});
    shadow.set_shear(slant);
    return shadow;
}
