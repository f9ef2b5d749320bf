// make: size=512x512
// Orfiel the Radiant: it is light around him even at night, which makes ambushes difficult.
#include "portrait/portrait.h"

void sit(Figure& orfiel) {
    orfiel.back = backdrop(People::ELVES);
    Face& face = orfiel.face;
    face = {.skin = 0xeaba94,
            .ruddy = 0.5F,
            .age = 0.15F,
            .width = 0.97F,
            .jaw = 1.02F,
            .chin = 1.04F,
            .brow = 1.0F};
    face.nose = {.width = 0.86F, .hump = 0.35F};
    face.mouth = {.lips = 0.95F, .smile = 0.15F, .colour = 0xb87058};
    face.eyes = {.open = 0.85F, .slant = 0.3F, .iris = 0xd8a030};
    face.ears = {.size = 1.15F, .point = 0.95F};
    orfiel.body = {.broad = 1.0F};
    orfiel.turn_head(12, -2, 0);

    grow(orfiel, flowing(2.3F), BLOND);
    grow(orfiel, brows(0.9F, 0.3F), WHEAT);
    sun_crown(orfiel, polished(GOLD));
    breastplate(orfiel, polished(GOLD), polished(SILVER));
    pauldrons(orfiel, polished(GOLD), polished(SILVER), 3, 1.1F);
    gorget(orfiel, polished(GOLD), polished(SILVER));
    cloak(orfiel, silk(0xf0ece0), polished(GOLD));
}
