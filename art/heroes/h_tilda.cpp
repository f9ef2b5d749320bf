// make: size=512x512
// Tilda the Spark: her tinder is dry even in a downpour, and her eyebrows will grow back.
#include "portrait/portrait.h"

void sit(Figure& tilda) {
    tilda.back = backdrop(People::HUMANS);
    Face& face = tilda.face;
    face = {.skin = 0xeab294,
            .age = 0,
            .width = 0.98F,
            .jaw = 0.88F,
            .chin = 0.82F,
            .fullness = 1.9F,
            .brow = 0.1F,
            .neck = 0.76F};
    face.nose = {.length = 0.84F, .width = 0.82F, .upturned = 0.8F};
    face.mouth = {.width = 1.05F, .lips = 1.1F, .smile = 1, .open = 0.65F, .colour = 0xc06054};
    face.eyes = {.size = 1.42F, .lashes = 0.7F, .iris = 0x4c8a3c};
    face.marks = {freckles(1.4F), soot({0.42F, -0.30F, 0.66F}, 0.16F), soot({-0.2F, 0.5F, 0.8F}, 0.13F)};
    tilda.body = {.broad = 0.80F, .bulk = 0.80F, .bust = 0.5F};
    tilda.turn_head(14, -2, -9);

    grow(tilda, ruffled(0.52F), FLAME);
    grow(tilda, brows(0.7F, -0.3F, 0.8F), FLAME);
    headband(tilda, cloth(0x3a6a9c));
    shirt(tilda, wool(0xc8a878), leather(0x6b4428));
    vest(tilda, leather(0x5e3a22), leather(0xa86a34));
    fire_arrow(tilda, {-1.7F, -3.6F, 0.8F}, {-1.15F, -0.1F, 0.8F});
}
