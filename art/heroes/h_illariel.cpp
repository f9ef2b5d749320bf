// make: size=512x512
// Illariel the Starry: she has counted the stars, and your arrows. Young for three hundred years.
#include "portrait/portrait.h"

void sit(Figure& illariel) {
    illariel.back = backdrop(People::ELVES);
    Face& face = illariel.face;
    face = {.skin = 0xeec0a4,
            .ruddy = 0.5F,
            .age = 0,
            .width = 0.94F,
            .jaw = 0.86F,
            .chin = 0.88F,
            .fullness = 1.9F,
            .brow = 0.2F,
            .neck = 0.76F};
    face.nose = {.length = 0.90F, .width = 0.72F, .upturned = 0.3F};
    face.mouth = {.width = 0.88F, .lips = 1.1F, .smile = 0.3F, .colour = 0xc4605e};
    face.eyes = {.size = 1.15F, .slant = 0.35F, .iris = 0x3f9a6a};
    face.ears = {.size = 1.15F, .point = 0.9F};
    illariel.body = {.broad = 0.80F, .bulk = 0.80F, .bust = 0.7F};
    illariel.turn_head(-16, 2, -5);
    const auto free_hand = illariel.body.grip(-1, Pose({-1.30F, -5.2F, 0.95F}, 0, 0, -35));
    const auto bow_hand = illariel.body.grip(1, Pose({1.75F, -3.6F, 0.9F}, 4, 0, 6));

    grow(illariel, flowing(), {0x090d1e, 0x30406c});
    stars(illariel, 26);
    grow(illariel, brows(0.6F), RAVEN);
    circlet(illariel, polished(SILVER), glow(0xbfeeff, 1.6F));
    shirt(illariel, silk(0x2e7d4f), polished(GOLD), 0.30F);
    collar(illariel, silk(0x225f3c), polished(GOLD));
    breastplate(illariel, scales(0x3a8a58, 0x1c4a30, 0.24F), polished(GOLD));
    cloak(illariel, silk(0x1f5a44), polished(GOLD));
    leaf_plates(illariel, silk(0x3f9a5e), polished(GOLD));
    belt(illariel, leather(0x7a5530), polished(GOLD));
    fist(illariel, bow_hand, leather(0x7a5530), leather(0x7a5530));
    fist(illariel, free_hand, illariel.skin(), leather(0x7a5530));
    bow(illariel, bow_hand.shaft, wood(0xa9824e), polished(GOLD));
    quiver(illariel, -1, leather(0x7a5530), {0x3f8f6a, 0xf4f4ea});
}
