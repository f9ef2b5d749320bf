// make: size=512x512
// A raider: nobody knows his face, and everybody remembers his eyes.
#include "portrait/portrait.h"

void sit(Figure& raider) {
    raider.back = wilds(0xd89a5c, 0x6a4a44, 0x1c1620);
    Face& face = raider.face;
    face = {.skin = 0xb87c58, .age = 0.5F, .jaw = 1.05F, .brow = 1.8F};
    face.eyes = {.open = 0.75F, .slant = 0.2F, .iris = 0x8a9c8c};
    face.marks = {scar({0.22F, 0.44F}, {0.42F, -0.22F}), band(0x241c1c, -0.08F, 0.09F)};
    raider.turn_head(-15, 8, 3);

    grow(raider, swept_back(0.4F), SOOT);
    grow(raider, brows(1.4F, 1.3F), SOOT);
    mask(raider, wool(0x8c2c24));
    hood(raider, leather(0x3c3230), leather(0x6a4a34));
    pauldrons(raider, metal(IRON), metal(0x7a4a30), 2);
}
