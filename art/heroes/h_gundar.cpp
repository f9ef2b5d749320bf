// make: size=512x512
// Gundar Iron-Rain: tightens every bolt himself. The beard was longer before the last test.
#include "portrait/portrait.h"

void sit(Figure& gundar) {
    gundar.back = backdrop(People::DWARVES);
    Face& face = gundar.face;
    face = {.skin = 0xc47c5c,
            .age = 0.6F,
            .width = 1.18F,
            .jaw = 1.12F,
            .chin = 0.82F,
            .fullness = 2.0F,
            .brow = 1.6F,
            .neck = 1.35F};
    face.nose = {.length = 0.95F, .width = 1.75F};
    face.mouth = {.width = 1.15F, .smile = 0.9F, .open = 0.8F};
    face.eyes = {.open = 0.9F, .iris = 0x8a5a2c};
    face.marks = {soot({0.45F, -0.20F, 0.62F}, 0.30F), soot({-0.30F, 0.60F, 0.72F}, 0.34F),
                  scar({-0.18F, 0.62F}, {-0.42F, 0.18F})};
    gundar.body = {.broad = 1.15F, .bulk = 1.3F};
    gundar.turn_head(-18, -2, -4);

    grow(gundar, beard(0.60F, 1.2F), SOOT);
    grow(gundar, moustache(0.55F, 0.7F), SOOT);
    grow(gundar, brows(1.6F, -0.2F, 0.7F), SOOT);
    // The tips of the beard still smoulder.
    Dice dice(3);
    for (int i = 0; i < 9; ++i) {
        const Vec at{dice.roll(-0.40F, 0.40F), dice.roll(-1.50F, -1.25F), dice.roll(0.88F, 1.0F)};
        gundar.put_on_head(glow(0xff7a20, 3), Space::around(at, {0.05F, 0.05F, 0.05F}), 0.010F,
                           [at](Vec p) { return ball(p, at, 0.030F); });
    }
    monocle(gundar, polished(GOLD), 1);
    shirt(gundar, wool(0x6a3a2a), leather(0x4a2c1a));
    vest(gundar, leather(0x4c3020), polished(BRONZE));
    pauldrons(gundar, polished(BRONZE), metal(IRON), 3, 1.2F);
}
