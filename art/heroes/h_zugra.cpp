// make: size=512x512
// Zugra Full-Sack: laughs first, takes everything second.
#include "portrait/portrait.h"

void sit(Figure& zugra) {
    zugra.back = backdrop(People::ORCS);
    Face& face = zugra.face;
    face = {.skin = 0x8aa055,
            .blush = 0xa86a3c,
            .age = 0.15F,
            .width = 1.08F,
            .jaw = 1.15F,
            .fullness = 1.2F,
            .brow = 1.2F,
            .neck = 1.15F};
    face.nose = {.length = 0.86F, .width = 1.35F, .upturned = 0.5F, .flat = 0.8F};
    face.mouth = {.width = 1.25F, .smile = 1, .open = 0.9F, .colour = 0x77683c};
    face.eyes = {.slant = 0.3F, .iris = 0xd08a1c};
    face.ears = {.size = 1.1F, .point = 0.5F, .droop = 0.9F};
    zugra.turn_head(-18, 2, -7);
    const auto sack_hand = zugra.body.grip(1, Pose({1.35F, -2.2F, 1.0F}, 20, 0, -30));

    const Vec knot{0, 1.12F, -0.42F};
    put_on_head(zugra, tied(zugra, knot), RAVEN);
    put_on_head(zugra, tail({knot, {0.1F, 2.0F, -0.5F}, {0.9F, 1.5F, -0.9F}}, 0.14F, 0.20F, 900), RAVEN);
    put_on_head(zugra, brows(zugra, 1.2F, 0.3F, 0.8F), SOOT);
    tusks(zugra);
    earring(zugra, polished(GOLD), 1);
    vest(zugra, leather(0x6b4428), leather(0xa03428));
    fur_collar(zugra, 0x3a2a20, 0xa08060);
    belt(zugra, leather(0x8a3428), bone());
    fist(zugra, sack_hand, zugra.skin(), leather(0x5c3a22));
    sack(zugra, 1, wool(0xa88a5c), polished(GOLD));
}
