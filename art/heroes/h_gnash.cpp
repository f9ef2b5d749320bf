// make: size=512x512
// Gnash Torn-Horn: angry since this morning. Every morning.
#include "portrait/portrait.h"

void sit(Figure& gnash) {
    gnash.back = backdrop(People::ORCS);
    Face& face = gnash.face;
    face = {.skin = 0x95873c,
            .blush = 0x9c4a2c,
            .age = 0.5F,
            .width = 1.04F,
            .jaw = 1.22F,
            .brow = 2.2F,
            .neck = 1.3F};
    face.nose = {.length = 0.86F, .width = 1.5F, .broken = 1.6F, .flat = 0.8F};
    face.mouth = {.width = 1.2F, .smile = -0.9F, .open = 0.7F, .colour = 0x6c5434};
    face.eyes = {.open = 0.85F, .slant = 0.5F, .iris = 0xe04818};
    face.ears = {.point = 0.5F, .droop = 0.6F};
    face.marks = {scar({0.16F, 0.40F}, {0.46F, -0.42F}), stripes(0x8c2018)};
    gnash.turn_head(20, 4, 4);

    grow(gnash, crest(0.75F), {0x5a1408, 0xe04a1c});
    grow(gnash, brows(1.6F, 1.6F), SOOT);
    tusks(gnash, 1.25F);
    earring(gnash, metal(IRON), -1);
    vest(gnash, leather(0x54382a), leather(0x2e2018));
    blowing_horn(gnash,
                 {{-0.55F, -2.35F, 1.25F},
                  {-0.1F, -2.2F, 1.4F},
                  {0.45F, -1.95F, 1.4F},
                  {0.95F, -1.6F, 1.3F},
                  {1.30F, -1.1F, 1.15F}},
                 bone(0xc8a878), metal(IRON));
}
