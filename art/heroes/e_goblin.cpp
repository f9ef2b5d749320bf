// make: size=512x512
// A goblin: has seen your purse, and is already thinking about what to buy.
#include "portrait/portrait.h"

void sit(Figure& goblin) {
    goblin.back = wilds(0xd8c060, 0x5c6a34, 0x16201a);
    Face& face = goblin.face;
    face = {.skin = 0xa8b848,
            .blush = 0xc87840,
            .age = 0.7F,
            .width = 0.96F,
            .jaw = 0.80F,
            .chin = 1.15F,
            .cheekbones = 1.3F,
            .fullness = 0.6F,
            .brow = 1.4F,
            .neck = 0.62F};
    face.nose = {.length = 1.25F, .width = 1.5F, .hump = 3, .reach = 0.34F};
    face.mouth = {.width = 1.35F, .lips = 0.6F, .smile = 1.2F, .open = 0.8F, .colour = 0x6e5c30};
    face.eyes = {.size = 1.32F, .open = 0.95F, .slant = 0.5F, .iris = 0xd88018, .white = 0xf0e4a8};
    face.ears = {.size = 1.55F, .point = 0.9F, .droop = 0.85F};
    face.marks = {hide(0x7c8c34, 6)};
    goblin.body = {.broad = 0.72F, .bulk = 0.62F};
    goblin.turn_head(-34, 4, -9);

    grow(goblin, brows(0.8F, 0.9F, 0.9F), SOOT);
    earring(goblin, polished(GOLD), 1);
    skullcap(goblin, leather(0x6e4a2c), leather(0x3e2818));
    vest(goblin, leather(0x5c4426), leather(0x2e2018));
    folded_hood(goblin, wool(0x8c4030));
}
