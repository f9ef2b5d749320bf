// make: size=512x512
// Eldara of the Vine: roots whisper to her. What they say about you, she keeps to herself.
#include "portrait/portrait.h"

void sit(Figure& eldara) {
    eldara.back = backdrop(People::ELVES);
    Face& face = eldara.face;
    face = {.skin = 0xb07850,
            .blush = 0x9c4434,
            .ruddy = 0.8F,
            .age = 0,
            .width = 0.96F,
            .jaw = 0.92F,
            .chin = 0.86F,
            .cheekbones = 1.2F,
            .fullness = 1.6F,
            .brow = 0.2F,
            .neck = 0.84F};
    face.nose = {.length = 0.78F, .width = 0.76F, .upturned = 0.2F};
    face.mouth = {.width = 1.06F, .lips = 1.4F, .smile = 0.6F, .colour = 0x98443c};
    face.eyes = {.size = 1.42F, .open = 0.98F, .slant = 0.5F, .lashes = 0.9F, .iris = 0x9a8a2c};
    face.ears = {.size = 1.2F, .point = 0.85F};
    eldara.body = {.broad = 0.80F, .bulk = 0.80F, .bust = 0.6F};
    eldara.turn_head(10, 3, 7);

    Style curls = [](const Figure& who) {
        Growth made = flowing(2.5F)(who);
        made.wave = 0.075F;
        made.waves = 3.5F;
        return made;
    };
    grow(eldara, curls, {0x24120c, 0x7c4426});
    Style strays = [](const Figure& who) {
        Growth made = loose_locks(1.4F)(who);
        made.wave = 0.06F;
        made.waves = 2.5F;
        return made;
    };
    grow(eldara, strays, {0x24120c, 0x7c4426});
    grow(eldara, brows(0.7F), EARTH);
    garland(eldara, 0x5c9a3a, 0xf0b8d0);
    shirt(eldara, silk(0x5a6e2e), wood(0x7a5232), 0.5F);
    leaf_plates(eldara, silk(0x5c9a3a), silk(0x93a63c));
}
