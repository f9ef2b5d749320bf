// make: size=512x512
// Varka Grey-Pack: her wolves fetch supper themselves. You may be it.
#include "portrait/portrait.h"

void sit(Figure& varka) {
    varka.back = backdrop(People::ORCS);
    Face& face = varka.face;
    face = {.skin = 0x7c9060,
            .blush = 0x8a5a3c,
            .age = 0.1F,
            .width = 1.02F,
            .jaw = 0.98F,
            .cheekbones = 1.3F,
            .brow = 0.9F,
            .neck = 1.0F};
    face.nose = {.length = 0.86F, .width = 1.02F, .flat = 0.5F};
    face.mouth = {.width = 1.05F, .lips = 1.25F, .smile = 0.5F, .colour = 0x84503f};
    face.eyes = {.size = 1.34F, .open = 0.86F, .slant = 0.6F, .lashes = 0.8F, .iris = 0xe8c020};
    face.ears = {.point = 0.5F, .droop = 0.8F};
    face.marks = {band(0x1e1a20, -0.10F, 0.10F)};
    varka.body = {.broad = 0.95F, .bust = 0.5F};
    varka.turn_head(18, 9, -5);

    grow(varka, brows(1.0F, 0.9F), SOOT);
    tusks(varka, 0.75F);
    for (const float side : {-1.F, 1.F})
        hang(varka,
             braid({{side * 0.62F, 0.05F, 0.62F}, {side * 0.85F, -0.8F, 0.75F}, {side * 0.66F, -1.9F, 0.85F}},
                   0.13F, 0.08F, 5),
             SOOT);
    shirt(varka, leather(0x54382a), leather(0x8a3428));
    wolf_pelt(varka, {0x4a4a52, 0xc4c4c8});
    necklace(varka, bone(), 9, 0.075F, 0.45F, 2.2F);
}
