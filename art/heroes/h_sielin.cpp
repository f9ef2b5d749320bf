// make: size=512x512
// Sielin White-Feather: on first-name terms with the wind, and a little vain about it.
#include "portrait/portrait.h"

void sit(Figure& sielin) {
    sielin.back = backdrop(People::ELVES);
    Face& face = sielin.face;
    face = {.skin = 0xe6b496,
            .ruddy = 0.6F,
            .age = 0,
            .width = 0.95F,
            .jaw = 0.95F,
            .chin = 0.96F,
            .cheekbones = 1.2F,
            .fullness = 1,
            .brow = 0.7F,
            .neck = 0.84F};
    face.nose = {.length = 0.94F, .width = 0.76F, .hump = 0.2F};
    face.mouth = {.width = 1.08F, .lips = 1.1F, .smile = 0.9F, .crooked = 3, .colour = 0xb4705e};
    face.eyes = {.size = 1.32F, .open = 0.92F, .slant = 0.45F, .iris = 0x58a8d8};
    face.ears = {.size = 1.3F, .point = 1, .droop = 0.35F};
    face.marks = {stripes(0x4a9cd0)};
    sielin.body = {.broad = 0.92F, .bulk = 0.90F};
    sielin.turn_head(22, -3, -7);

    Style windblown = [](const Figure& who) {
        Growth made = swept_back(1.25F)(who);
        made.way = [](Vec p, float along) {
            return Vec{-0.9F - 0.8F * along + 0.2F * p.x, 0.80F - 0.5F * along, -0.75F};
        };
        made.wild = 0.16F;
        made.roots = [own = made.roots](Vec p) { return p.z < -0.45F || p.y > 0.60F ? own(p) : 0; };
        return made;
    };
    grow(sielin, windblown, {0xa8b0bc, 0xffffff});
    grow(sielin, brows(0.8F, 0.2F, 0.9F), IRON_GREY);
    hair_feather(sielin, 1, {0xb8c4d4, 0xffffff}, 1.2F);
    shirt(sielin, leather(0x5a86a4), polished(SILVER));
    collar(sielin, leather(0x3e6684), polished(SILVER), 0.2F);
    leaf_plates(sielin, silk(0xdce6f0), silk(0x8ab4d0));
    goggles(sielin, polished(BRONZE), silk(0x7ab8d8), 0.56F);
}
