// make: size=512x512
// Aldren the Bright: speaks so softly that armies fall silent to hear him.
#include "portrait/portrait.h"

void sit(Figure& aldren) {
    aldren.back = backdrop(People::HUMANS);
    Face& face = aldren.face;
    face = {.skin = 0xe0aa8c, .age = 1.2F, .width = 0.97F, .jaw = 0.92F, .fullness = 0.7F, .brow = 1.1F};
    face.nose = {.length = 1.08F, .hump = 0.6F};
    face.mouth.smile = 0.7F;
    face.eyes = {.size = 1.2F, .open = 0.85F, .slant = -0.25F, .iris = 0x7aa4c8};
    aldren.turn_head(-14, 5, 6);

    grow(aldren, falling(0.75F, 0, false), WHITE_HAIR);
    grow(aldren, beard(1.7F, 1.0F), WHITE_HAIR);
    grow(aldren, moustache(0.62F), WHITE_HAIR);
    grow(aldren, brows(1.6F, -0.5F), WHITE_HAIR);
    hood(aldren, wool(0x3d5c9c), polished(GOLD));
    shirt(aldren, wool(0x3d5c9c), polished(GOLD));
    staff(aldren, Pose({1.55F, -1.6F, 0.7F}, 0, 0, 4), wood(0x8a6238), 2.6F, 4);
}
