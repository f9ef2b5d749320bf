// make: size=512x512
// Talen Quiet-Leaf: starts healing before the fight does. Nobody has ever heard him arrive.
#include "portrait/portrait.h"

void sit(Figure& talen) {
    talen.back = backdrop(People::ELVES);
    Face& face = talen.face;
    face = {.skin = 0x8a5a3c,
            .blush = 0x7c3c2c,
            .ruddy = 0.5F,
            .age = 0.25F,
            .jaw = 0.98F,
            .cheekbones = 1.3F,
            .fullness = 0.6F,
            .brow = 0.9F};
    face.nose = {.width = 0.98F};
    face.mouth = {.lips = 1.2F, .smile = 0.25F, .colour = 0x7c4436};
    face.eyes = {.size = 1.30F, .open = 0.88F, .slant = 0.35F, .iris = 0x6c9a4c};
    face.ears = {.size = 1.05F, .point = 0.8F};
    talen.turn_head(-12, 6, 3);

    grow(talen, cropped(0.14F), RAVEN);
    grow(talen, stubble(), RAVEN);
    grow(talen, brows(1.0F, -0.3F), RAVEN);
    hood(talen, wool(0x47603a), wood(0x8a6a44));
    leaf_plates(talen, wood(0x6e8a3e), wood(0x8a6a44));
}
