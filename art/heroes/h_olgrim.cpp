// make: size=512x512
// Olgrim the Runed: remembers his oath word for word, and his enemies by name.
#include "portrait/portrait.h"

void sit(Figure& olgrim) {
    olgrim.back = backdrop(People::DWARVES);
    Face& face = olgrim.face;
    face = {.skin = 0xc08a72,
            .age = 1.3F,
            .width = 1.12F,
            .jaw = 0.98F,
            .chin = 0.8F,
            .fullness = 1.0F,
            .brow = 2.0F,
            .neck = 1.2F};
    face.nose = {.length = 1.05F, .width = 1.45F, .hump = 0.9F};
    face.eyes = {.open = 0.75F, .iris = 0x50d0f0};
    face.marks = {runes(0x40c8f8)};
    olgrim.body = {.broad = 1.08F, .bulk = 1.15F};
    olgrim.turn_head(13, 8, 0);

    const Tint white{0x707a8a, 0xe4ecf4};
    grow(olgrim, beard(1.7F, 1.2F), white);
    grow(olgrim, moustache(0.9F), white);
    grow(olgrim, brows(2.2F, 1.0F), white);
    for (const float side : {-1.F, 1.F}) {
        hang(olgrim,
             braid({{side * 0.45F, -0.95F, 0.80F}, {side * 0.55F, -1.5F, 1.0F}, {side * 0.50F, -2.4F, 0.8F}},
                   0.17F, 0.10F, 3),
             white);
        bead(olgrim, polished(SILVER), {side * 0.52F, -1.55F, 0.92F}, 0.17F);
    }
    shirt(olgrim, wool(0x2c3a5c), polished(SILVER));
    folded_hood(olgrim, wool(0x24304c));
    pauldrons(olgrim, stone(0x70747e), polished(SILVER), 1, 1.2F);
}
