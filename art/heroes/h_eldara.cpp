// make: size=512x512
// Eldara of the Vine: roots whisper to her. What they say about you, she keeps to herself.
#include "portrait/portrait.h"

void sit(Figure& eldara) {
    eldara.back = backdrop(People::ELVES);
    Face& face = eldara.face;
    face = {.skin = 0xb07850,
            .blush = 0x9c4434,
            .ruddy = 0.6F,
            .age = 0,
            .width = 0.96F,
            .jaw = 0.86F,
            .chin = 0.86F,
            .fullness = 2,
            .brow = 0.2F,
            .neck = 0.78F};
    face.nose = {.length = 0.90F, .width = 0.88F, .upturned = 0.2F};
    face.mouth = {.width = 0.92F, .lips = 1.3F, .smile = 0.35F, .colour = 0x98443c};
    face.eyes = {.size = 1.15F, .open = 0.9F, .slant = 0.4F, .iris = 0x9a8a2c};
    face.ears = {.size = 1.1F, .point = 0.85F};
    eldara.body = {.broad = 0.80F, .bulk = 0.80F, .bust = 0.6F};
    eldara.turn_head(15, 3, 7);

    Style curls = [](const Figure& who) {
        Growth made = flowing(2.5F)(who);
        made.wave = 0.075F;
        made.waves = 3.5F;
        return made;
    };
    grow(eldara, curls, {0x24120c, 0x7c4426});
    grow(eldara, brows(0.7F), EARTH);
    garland(eldara, 0x5c9a3a, 0xf0b8d0);
    shirt(eldara, silk(0x5a6e2e), wood(0x7a5232), 0.5F);
    leaf_plates(eldara, silk(0x5c9a3a), silk(0x93a63c));
}
