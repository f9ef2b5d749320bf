// make: size=512x512
// Bruni of the Granite: the gate is shut because he stands in it.
#include "portrait/portrait.h"

void sit(Figure& bruni) {
    bruni.back = backdrop(People::DWARVES);
    Face& face = bruni.face;
    face = {.skin = 0xd89674,
            .age = 0.5F,
            .width = 1.14F,
            .jaw = 1.05F,
            .chin = 0.8F,
            .fullness = 1.6F,
            .brow = 1.5F,
            .neck = 1.3F};
    face.nose = {.length = 0.98F, .width = 1.45F, .hump = 0.2F};
    face.eyes = {.size = 1.30F, .open = 0.95F, .iris = 0x4a90c0};
    bruni.body = {.broad = 1.12F, .bulk = 1.25F};
    bruni.turn_head(-14, 4, 0);
    const auto free_hand = bruni.body.grip(1, Pose({1.25F, -5.3F, 1.15F}, 0, 0, 40));
    const auto hammer_hand = bruni.body.grip(-1, Pose({-1.9F, -3.6F, 1.0F}, 6, 0, 0));

    grow(bruni, beard(1.5F, 0.9F), AUBURN);
    grow(bruni, moustache(0.8F, 0.3F), AUBURN);
    grow(bruni, brows(1.7F, 0.3F, 0.5F), AUBURN);
    for (const float side : {-1.F, 1.F}) {
        hang(bruni,
             braid({{side * 0.52F, -0.85F, 0.66F}, {side * 0.66F, -1.5F, 0.95F}, {side * 0.52F, -2.5F, 0.8F}},
                   0.19F, 0.12F, 3.5F),
             AUBURN);
        bead(bruni, polished(GOLD), {side * 0.60F, -1.55F, 0.86F}, 0.18F);
    }
    helmet(bruni, metal(IRON), polished(BRONZE));
    shirt(bruni, mail(STEEL), leather(0x6b4428));
    const auto mountains = [](Vec p) {
        const float x = std::abs(p.x), high = std::max(0.55F - 1.3F * x, 0.32F - 1.3F * std::abs(x - 0.42F)),
                    y = p.y + 3.95F;
        return p.z > 0 ? std::min({high - y, y + 0.22F,
                                   0.07F - std::min(std::abs(high - 0.06F - y), std::abs(y + 0.15F))})
                       : -1;
    };
    breastplate(bruni, parted(polished(BRONZE), metal(IRON), mountains), polished(BRONZE));
    cloak(bruni, wool(0xa85a24), polished(BRONZE));
    pauldrons(bruni, metal(IRON), polished(BRONZE), 2, 1.15F);
    belt(bruni, leather(0x5c3a22), polished(BRONZE));
    fist(bruni, hammer_hand, leather(0x6b4428), metal(IRON));
    fist(bruni, free_hand, leather(0x6b4428), metal(IRON));
    hammer(bruni, hammer_hand.shaft, stone(0x8c8f98), polished(BRONZE));
}
