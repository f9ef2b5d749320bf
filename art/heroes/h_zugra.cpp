// make: size=512x512
// Zugra Full-Sack: laughs first, takes everything second.
#include "portrait/portrait.h"

void sit(Figure& zugra) {
    zugra.back = backdrop(People::ORCS);
    Face& face = zugra.face;
    face = {.skin = 0x8aa055,
            .blush = 0xa86a3c,
            .age = 0,
            .width = 1.04F,
            .jaw = 1.02F,
            .cheekbones = 1.3F,
            .fullness = 1.5F,
            .brow = 0.5F};
    face.nose = {.length = 0.82F, .width = 1.02F, .upturned = 0.6F, .flat = 0.5F};
    face.mouth = {.width = 1.2F, .lips = 1.25F, .smile = 1, .open = 0.9F, .colour = 0x9a4a3c};
    face.eyes = {.size = 1.42F, .open = 0.98F, .slant = 0.5F, .lashes = 0.9F, .iris = 0xd08a1c};
    face.ears = {.size = 1.1F, .point = 0.5F, .droop = 0.9F};
    zugra.body = {.broad = 0.98F, .bust = 0.8F};
    zugra.turn_head(-18, 2, -7);
    const auto free_hand = zugra.body.grip(-1, Pose({-1.45F, -5.3F, 0.95F}, 0, 0, -40));
    const auto sack_hand = zugra.body.grip(1, Pose({1.35F, -2.2F, 1.0F}, 20, 0, -30));

    const Vec knot{0, 1.12F, -0.42F};
    grow(zugra, tied(knot), RAVEN);
    grow(zugra, loose_locks(0.7F, 1), SOOT);
    hang(zugra, tail({knot, {0.1F, 2.0F, -0.5F}, {0.9F, 1.5F, -0.9F}}, 0.14F, 0.20F, 900), RAVEN);
    grow(zugra, brows(0.8F, 0.1F, 0.9F), SOOT);
    tusks(zugra, 0.8F);
    earring(zugra, polished(GOLD), 1);
    vest(zugra, leather(0x6b4428), leather(0xa03428));
    fur_collar(zugra, {0x3a2a20, 0xa08060});
    strap(zugra, leather(0x3c2618), -1);
    necklace(zugra, polished(GOLD), 9, 0.12F, 0.75F);
    belt(zugra, leather(0x8a3428), bone());
    fist(zugra, sack_hand, zugra.skin(), leather(0x5c3a22));
    fist(zugra, free_hand, zugra.skin(), leather(0x5c3a22));
    sack(zugra, 1, wool(0xa88a5c), polished(GOLD));
}
