// make: size=512x512
// Konrad the Thunderous: one hears him before one sees his griffins.
#include "portrait/portrait.h"

void sit(Figure& konrad) {
    konrad.back = backdrop(People::HUMANS);
    Face& face = konrad.face;
    face = {.skin = 0xcf9070,
            .age = 0.55F,
            .width = 1.06F,
            .jaw = 1.14F,
            .chin = 1.1F,
            .fullness = 1.2F,
            .brow = 1.7F,
            .neck = 1.3F};
    face.nose = {.width = 1.2F, .hump = 0.8F};
    face.mouth = {.width = 1.1F, .smile = 0.35F, .open = 1.1F};
    face.eyes = {.size = 1.18F, .open = 0.95F, .iris = 0x5cb4e8};
    konrad.body = {.broad = 1.1F, .bulk = 1.15F};
    konrad.turn_head(16, -3, 0);

    grow(konrad, under_hat(falling(1.7F, 0, false), 0.3F), RAVEN);
    grow(konrad, beard(0.62F), RAVEN, 0.25F);
    grow(konrad, moustache(0.55F, 0.9F), RAVEN);
    grow(konrad, brows(1.7F, 0.9F), RAVEN);
    skullcap(konrad, polished(SILVER), polished(GOLD));
    wings(konrad, {0x9aa4b8, 0xffffff});
    breastplate(konrad, metal(STEEL), polished(GOLD));
    pauldrons(konrad, polished(SILVER), polished(GOLD), 2, 1.1F);
    cloak(konrad, cloth(0x2b3f8c), polished(GOLD));
}
