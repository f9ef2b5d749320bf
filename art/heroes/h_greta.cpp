// make: size=512x512
// Greta the Sure-Eyed: misses only out of politeness.
#include "portrait/portrait.h"

void sit(Figure& greta) {
    greta.back = backdrop(People::DWARVES);
    Face& face = greta.face;
    face = {.skin = 0xe6a888,
            .age = 0.15F,
            .width = 1.10F,
            .jaw = 0.95F,
            .chin = 0.78F,
            .cheekbones = 1.15F,
            .fullness = 2,
            .brow = 0.5F,
            .neck = 1.0F};
    face.nose = {.length = 0.84F, .width = 1.02F, .upturned = 0.5F};
    face.mouth = {.width = 1.08F, .lips = 1.25F, .smile = 1, .open = 0.4F, .colour = 0xb85c4c};
    face.eyes = {.size = 1.38F, .open = 0.92F, .lashes = 0.7F, .iris = 0x4c8ab0};
    face.marks = {freckles(1.2F)};
    greta.body = {.broad = 0.98F, .bulk = 1.0F, .bust = 0.7F};
    greta.turn_head(-15, 2, 6);

    grow(greta, falling(0.5F, 0), AUBURN);
    for (const float side : {-1.F, 1.F}) {
        hang(
            greta,
            braid({{side * 0.86F, -0.15F, 0.02F}, {side * 1.16F, -0.9F, 0.25F}, {side * 0.86F, -2.1F, 0.75F}},
                  0.23F, 0.15F, 4),
            AUBURN);
        bead(greta, polished(BRONZE), {side * 0.98F, -1.45F, 0.48F}, 0.20F);
    }
    grow(greta, brows(0.85F, 0.1F, 0.9F), AUBURN);
    goggles(greta, polished(BRONZE), silk(0x8ac0b0), 0.62F);
    shirt(greta, wool(0x8a4a34), leather(0x4a2c1a));
    breastplate(greta, leather(0x6e4526), polished(BRONZE));
    crossbow(greta, Pose({1.45F, -1.2F, -1.0F}, 0, 0, 24));
}
