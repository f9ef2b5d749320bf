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
            .jaw = 0.96F,
            .fullness = 1.1F,
            .brow = 0.7F,
            .neck = 0.9F};
    face.nose = {.width = 0.82F, .hump = 0.2F};
    face.mouth = {.smile = 0.8F, .colour = 0xb4705e};
    face.eyes = {.size = 1.06F, .open = 0.85F, .slant = 0.4F, .iris = 0x58a8d8};
    face.ears = {.size = 1.15F, .point = 1};
    sielin.body = {.broad = 0.92F, .bulk = 0.90F};
    sielin.turn_head(22, -3, -7);

    Style windblown = [](const Figure& who) {
        Growth made = swept_back(1.25F)(who);
        made.way = [](Vec p, float along) {
            return Vec{-0.9F - 0.8F * along + 0.2F * p.x, 0.45F - 0.3F * along, -0.75F};
        };
        made.wild = 0.16F;
        made.roots = [own = made.roots](Vec p) { return p.z < -0.3F || p.y > 0.34F ? own(p) : 0; };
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
