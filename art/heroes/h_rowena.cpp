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
            .cheekbones = 1.2F,
            .fullness = 1.4F,
            .brow = 0.3F,
            .neck = 0.80F,
            .forehead = 0.4F};
    face.nose = {.length = 0.80F, .width = 0.68F, .hump = 0.4F};
    face.mouth = {.width = 0.98F, .lips = 1.4F, .smile = 0.6F, .crooked = 2.4F, .colour = 0xb85248};
    face.eyes = {.size = 1.38F, .open = 0.95F, .slant = 0.35F, .lashes = 0.8F, .iris = 0x9a6a28};
    face.marks = {freckles()};
    rowena.body = {.broad = 0.84F, .bulk = 0.84F, .bust = 0.6F};
    rowena.turn_head(-24, 0, 5);

    const Vec nape{0.30F, 0.10F, -0.95F};
    grow(rowena, tied(nape), AUBURN);
    hang(rowena, braid({nape, {0.95F, -0.5F, -0.55F}, {0.80F, -2.2F, 0.62F}}, 0.20F, 0.12F, 4), AUBURN);
    grow(rowena, loose_locks(1.2F, 1), AUBURN);
    grow(rowena, brows(0.7F, 0.35F, 0.5F), AUBURN);
    shirt(rowena, leather(0x7a4c2c), leather(0x4a2c1a));
    folded_hood(rowena, wool(0x4a6a4c));
    falcon(rowena, 1);
}
