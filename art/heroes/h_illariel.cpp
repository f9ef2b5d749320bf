// make: size=512x512
// Illariel the Starry: she has counted the stars, and your arrows. Young for three hundred years.
#include "portrait/portrait.h"

void sit(Figure& illariel) {
    illariel.back = backdrop(People::ELVES);
    Face& face = illariel.face;
    face = {.skin = 0xeec0a4,
            .ruddy = 0.45F,
            .age = 0,
            .width = 0.98F,
            .jaw = 0.86F,
            .chin = 0.76F,
            .cheekbones = 1.25F,
            .fullness = 1.9F,
            .brow = 0.2F,
            .neck = 0.78F,
            .forehead = 0.3F};
    face.nose = {.length = 0.70F, .width = 0.52F, .upturned = 0.6F};
    face.mouth = {.width = 1.2F, .lips = 1.15F, .smile = 0.7F, .colour = 0xc4565a};
    face.eyes = {.size = 1.55F, .open = 1.05F, .slant = 0.5F, .lashes = 0.9F, .iris = 0x2f9468};
    face.ears = {.size = 1.15F, .point = 0.9F};
    illariel.body = {.broad = 0.80F, .bulk = 0.80F, .bust = 0.7F};
    illariel.turn_head(-16, 2, -5);
    const auto free_hand = illariel.body.grip(-1, Pose({-1.30F, -5.2F, 0.95F}, 0, 0, -35));
    const auto bow_hand = illariel.body.grip(1, Pose({1.75F, -3.6F, 0.9F}, 4, 0, 6));

    grow(illariel, flowing(), {0x090d1e, 0x30406c});
    stars(illariel, 26);
    grow(illariel, loose_locks(1.9F), {0x090d1e, 0x30406c});
    grow(illariel, brows(0.6F), RAVEN);
    circlet(illariel, polished(SILVER), glow(0xbfeeff, 1.6F));
    shirt(illariel, silk(0xe4dcc4), polished(GOLD), 0.30F);
    collar(illariel, silk(0x225f3c), polished(GOLD));
    breastplate(illariel, scales(0x2c7c56, 0x103826, 0.24F), polished(GOLD));
    cloak(illariel, silk(0x173f5c), polished(GOLD));
    leaf_plates(illariel, silk(0x1f7048), polished(GOLD));
    belt(illariel, leather(0x7a5530), polished(GOLD));
    fist(illariel, bow_hand, leather(0x7a5530), leather(0x7a5530));
    fist(illariel, free_hand, illariel.skin(), leather(0x7a5530));
    bow(illariel, bow_hand.shaft, wood(0xa9824e), polished(GOLD));
    quiver(illariel, -1, leather(0x7a5530), {0x3f8f6a, 0xf4f4ea});
}
