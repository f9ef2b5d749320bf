// make: size=512x512
// Bargun Stone-Breaker: a mountain does not hurry. He breaks things well and mends them even better.
#include "portrait/portrait.h"

void sit(Figure& bargun) {
    bargun.back = backdrop(People::ORCS);
    Face& face = bargun.face;
    face = {.skin = 0x6f9490,
            .blush = 0x8a6a5c,
            .age = 0.9F,
            .width = 1.16F,
            .jaw = 1.2F,
            .chin = 1.4F,
            .cheekbones = 1.3F,
            .fullness = 0.55F,
            .brow = 2.4F,
            .neck = 1.15F};
    face.nose = {.length = 0.85F, .width = 1.6F, .flat = 1};
    face.mouth = {.width = 1.3F, .lips = 0.85F, .smile = 0.5F, .colour = 0x6e625a};
    face.eyes = {.size = 0.82F, .open = 0.75F, .iris = 0x4cb0a0};
    face.ears = {.size = 0.85F, .point = 0.3F, .droop = 1};
    face.marks = {hide(0x5c6058, 4), stripes(0xe8e0d0)};
    bargun.body = {.broad = 1.25F, .bulk = 1.5F};
    bargun.turn_head(10, 4, 3);

    grow(bargun, brows(1.4F, 0.2F), IRON_GREY);
    hang(bargun, braid({{0, -1.12F, 0.84F}, {0, -1.6F, 1.1F}, {0.05F, -2.2F, 0.9F}}, 0.22F, 0.14F, 2.5F),
         IRON_GREY);
    bead(bargun, polished(BRONZE), {0, -1.35F, 0.97F}, 0.23F);
    bull_horns(bargun, bone(0xd8c8a0));
    tusks(bargun, 1.3F);
    vest(bargun, wool(0x34505a), leather(0x8a3428));
    pauldrons(bargun, stone(0x8c8880), metal(IRON), 1, 1.45F);
}
