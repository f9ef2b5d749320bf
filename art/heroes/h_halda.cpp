// make: size=512x512
// Halda Steep-Horn: only she is more stubborn than her ram.
#include "portrait/portrait.h"

void sit(Figure& halda) {
    halda.back = backdrop(People::DWARVES);
    Face& face = halda.face;
    face = {.skin = 0xdf9c7c,
            .ruddy = 0.8F,
            .age = 0.1F,
            .width = 1.07F,
            .jaw = 0.95F,
            .chin = 0.80F,
            .cheekbones = 1.2F,
            .fullness = 1.9F,
            .brow = 0.4F,
            .neck = 1.05F};
    face.nose = {.length = 0.86F, .width = 1.02F, .upturned = 0.3F};
    face.mouth = {.width = 1.05F, .lips = 1.3F, .smile = 0.9F, .open = 0.35F, .colour = 0xa8544a};
    face.eyes = {.size = 1.40F, .open = 0.92F, .slant = 0.25F, .lashes = 0.7F, .iris = 0x6a8a4c};
    halda.body = {.broad = 1.05F, .bulk = 1.1F, .bust = 0.7F};
    halda.turn_head(-8, 6, -3);

    grow(halda, under_hat(falling(0.6F, 0, false), 0.3F), BLOND);
    for (const float side : {-1.F, 1.F})
        hang(halda,
             braid({{side * 0.72F, -0.45F, 0.30F}, {side * 1.0F, -1.2F, 0.65F}, {side * 0.62F, -2.3F, 0.95F}},
                   0.20F, 0.13F, 4),
             BLOND);
    grow(halda, brows(0.9F, 0.8F, 0.3F), WHEAT);
    skullcap(halda, metal(IRON), polished(BRONZE));
    ram_horns(halda, bone(0xa88a64));
    shirt(halda, mail(STEEL), leather(0x6b4428));
    fur_collar(halda, {0x7a7268, 0xf0e8da}, 1.1F);
}
