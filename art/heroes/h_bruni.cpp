// make: size=512x512
// Bruni of the Granite: the gate is shut because he stands in it.
#include "portrait/portrait.h"

void sit(Figure& bruni) {
    bruni.back = backdrop(People::DWARVES);
    Face& face = bruni.face;
    face = {.skin = 0xd08c6c,
            .age = 0.8F,
            .width = 1.14F,
            .jaw = 1.05F,
            .chin = 0.8F,
            .fullness = 1.6F,
            .brow = 1.9F,
            .neck = 1.3F};
    face.nose = {.length = 0.98F, .width = 1.6F, .hump = 0.4F};
    face.eyes = {.size = 0.92F, .open = 0.8F, .iris = 0x6c7a86};
    bruni.body = {.broad = 1.12F, .bulk = 1.25F};
    bruni.turn_head(-14, 4, 0);
    const auto free_hand = bruni.body.grip(1, Pose({1.25F, -5.3F, 1.15F}, 0, 0, 40));
    const auto hammer_hand = bruni.body.grip(-1, Pose({-1.9F, -3.6F, 1.0F}, 6, 0, 0));

    grow(bruni, beard(1.5F, 1.1F), EARTH, 0.5F);
    grow(bruni, moustache(0.8F), EARTH, 0.5F);
    grow(bruni, brows(1.9F, 0.8F), EARTH);
    helmet(bruni, metal(IRON), polished(BRONZE));
    shirt(bruni, mail(STEEL), leather(0x6b4428));
    breastplate(bruni, metal(IRON), polished(BRONZE));
    cloak(bruni, wool(0xa85a24), polished(BRONZE));
    pauldrons(bruni, metal(IRON), polished(BRONZE), 2, 1.15F);
    belt(bruni, leather(0x5c3a22), polished(BRONZE));
    fist(bruni, hammer_hand, leather(0x6b4428), metal(IRON));
    fist(bruni, free_hand, leather(0x6b4428), metal(IRON));
    hammer(bruni, hammer_hand.shaft, stone(0x8c8f98), polished(BRONZE));
}
