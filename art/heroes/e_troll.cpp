// make: size=512x512
// A troll: slept a hundred years under the bridge, and woke up hungry.
#include "portrait/portrait.h"

void sit(Figure& troll) {
    troll.back = wilds(0xb8cca8, 0x4c6a6c, 0x121e26);
    Face& face = troll.face;
    face = {.skin = 0x7c98a0,
            .blush = 0x9c7080,
            .age = 1.3F,
            .width = 1.22F,
            .jaw = 1.32F,
            .chin = 0.9F,
            .fullness = 1.8F,
            .brow = 3.2F,
            .neck = 1.7F};
    face.nose = {.length = 1.30F, .width = 2.5F, .hump = 1.2F};
    face.mouth = {.width = 1.6F, .lips = 1.2F, .smile = -0.5F, .open = 0.5F, .colour = 0x5c6468};
    face.eyes = {.size = 0.72F, .open = 0.9F, .iris = 0xe8b020, .white = 0xd8c890};
    face.ears = {.size = 1.3F, .point = 0.4F, .droop = 1};
    face.marks = {hide(0x4c6458, 4)};
    troll.body = {.broad = 1.3F, .bulk = 1.6F};
    troll.turn_head(14, 8, 7);

    grow(troll, ruffled(0.75F), {0x26301a, 0x7c8c4c});
    grow(troll, brows(2.2F, 0.8F), {0x26301a, 0x7c8c4c});
    tusks(troll, 1.7F, 0xd0c090);
    earring(troll, bone(), -1);
    vest(troll, leather(0x4c3c2c), bone());
    fur_collar(troll, {0x2e2a20, 0x7c7450}, 1.2F);
}
