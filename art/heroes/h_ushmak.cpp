// make: size=512x512
// Ushmak Root-Wise: after his brew nothing is frightening any more.
#include "portrait/portrait.h"

void sit(Figure& ushmak) {
    ushmak.back = backdrop(People::ORCS);
    Face& face = ushmak.face;
    face = {.skin = 0x6e8a6a,
            .blush = 0x6a6a44,
            .age = 1.5F,
            .width = 1.02F,
            .jaw = 0.95F,
            .cheekbones = 1.3F,
            .fullness = 0.2F,
            .brow = 1.8F,
            .neck = 0.9F};
    face.nose = {.length = 1.15F, .width = 1.4F, .hump = 1.0F};
    face.mouth = {.width = 1.15F, .lips = 0.7F, .smile = 0.6F, .colour = 0x5c5c44};
    face.eyes = {.size = 0.95F, .open = 0.7F, .slant = -0.2F, .iris = 0xb8e060};
    face.ears = {.size = 1.15F, .point = 0.6F, .droop = 1};
    face.marks = {hide(0x44603c, 5), band(0xe0d8c0, 0.28F, 0.36F)};
    ushmak.body = {.broad = 0.95F, .bulk = 0.85F};
    ushmak.turn_head(-16, 7, 8);

    const Tint moss{0x272c1c, 0x84885c};
    grow(ushmak, flowing(1.9F), moss);
    grow(ushmak, beard(0.95F, 0.2F), moss);
    grow(ushmak, brows(1.7F, -0.4F), moss);
    tusks(ushmak, 0.9F, 0xc8b888);
    antlers(ushmak, wood(0x7a5c3c));
    shirt(ushmak, wool(0x4c4030), leather(0x6e5030));
    necklace(ushmak, bone(), 11, 0.09F, 0.5F, 1.5F);
    staff(ushmak, Pose({1.62F, -1.8F, 0.8F}, 0, 0, -5), wood(0x5c4830), 2.8F, 4);
}
