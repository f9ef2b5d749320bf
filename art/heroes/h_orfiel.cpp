// make: size=512x512
// Orfiel the Radiant: it is light around him even at night, which makes ambushes difficult.
#include "portrait/portrait.h"

void sit(Figure& orfiel) {
    orfiel.back = backdrop(People::ELVES);
    Face& face = orfiel.face;
    face = {.skin = 0xeaba94,
            .ruddy = 0.5F,
            .age = 0.15F,
            .width = 0.94F,
            .jaw = 0.98F,
            .cheekbones = 1.35F,
            .fullness = 0.7F,
            .brow = 0.9F};
    face.nose = {.width = 0.86F, .hump = 0.35F};
    face.mouth = {.smile = 0.25F, .colour = 0xb87058};
    face.eyes = {.size = 1.26F, .open = 0.92F, .slant = 0.4F, .iris = 0xb88428};
    face.ears = {.size = 1.15F, .point = 0.95F};
    orfiel.body = {.broad = 1.0F};
    orfiel.turn_head(12, -1, 4);

    grow(orfiel, flowing(2.3F), BLOND);
    grow(orfiel, loose_locks(1.6F), BLOND);
    grow(orfiel, brows(0.9F, 0.3F), {0x4e3418, 0x9a7238});
    sun_crown(orfiel, polished(GOLD));
    breastplate(orfiel, polished(GOLD), polished(SILVER));
    pauldrons(orfiel, polished(GOLD), polished(SILVER), 3, 1.1F);
    gorget(orfiel, polished(GOLD), polished(SILVER));
    cloak(orfiel, silk(0xf0ece0), polished(GOLD));
}
