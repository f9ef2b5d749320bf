// make: size=512x512
// Rowena the Falcon: rides ahead of everybody, and her falcon ahead of her. Sharp eyes, no patience.
#include "portrait/portrait.h"

void sit(Figure& rowena) {
    rowena.back = backdrop(People::HUMANS);
    Face& face = rowena.face;
    face = {.skin = 0xe2a684,
            .ruddy = 0.7F,
            .age = 0.1F,
            .width = 0.95F,
            .jaw = 0.88F,
            .chin = 0.88F,
            .fullness = 1.6F,
            .brow = 0.3F,
            .neck = 0.8F};
    face.nose = {.length = 0.95F, .width = 0.78F, .hump = 0.5F};
    face.mouth = {.width = 0.92F, .smile = 0.5F, .colour = 0xb85a50};
    face.eyes = {.size = 1.08F, .open = 0.88F, .slant = 0.25F, .iris = 0xa8742c};
    face.marks = {freckles()};
    rowena.body = {.broad = 0.84F, .bulk = 0.84F, .bust = 0.6F};
    rowena.turn_head(-24, 0, 5);

    const Vec nape{0.30F, 0.10F, -0.95F};
    grow(rowena, tied(nape), AUBURN);
    hang(rowena, braid({nape, {0.95F, -0.5F, -0.55F}, {0.80F, -2.2F, 0.62F}}, 0.20F, 0.12F, 4), AUBURN);
    grow(rowena, brows(0.7F, 0.35F, 0.5F), AUBURN);
    shirt(rowena, leather(0x7a4c2c), leather(0x4a2c1a));
    folded_hood(rowena, wool(0x4a6a4c));
    falcon(rowena, 1);
}
