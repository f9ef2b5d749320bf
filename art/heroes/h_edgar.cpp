// make: size=512x512
// Edgar the Steadfast: thirty years in the front rank, and he still likes people.
#include "portrait/portrait.h"

void sit(Figure& edgar) {
    edgar.back = backdrop(People::HUMANS);
    Face& face = edgar.face;
    face = {.ruddy = 0.7F, .age = 0.6F, .jaw = 1.08F, .cheekbones = 1.15F, .brow = 1.3F};
    face.nose = {.length = 0.95F, .width = 0.98F, .broken = 0.6F};
    face.mouth.smile = 0.6F;
    face.eyes = {.size = 1.24F, .open = 0.93F, .iris = 0x4a86c4};
    edgar.turn_head(-20, 3, 4);
    const auto sword_hand = edgar.body.grip(-1, Pose({-1.75F, -4.1F, 0.9F}, 8, 10, 3));
    edgar.body.grip(1, Pose({1.5F, -5.0F, 0.7F}, 0, 0, 0));

    grow(edgar, swept_back(0.7F), CHESTNUT, 0.35F);
    grow(edgar, beard(0.34F), CHESTNUT, 0.3F);
    grow(edgar, moustache(0.42F, 0.3F), CHESTNUT, 0.2F);
    grow(edgar, brows(1.3F, 0.35F, 0.6F), CHESTNUT);

    shirt(edgar, mail(STEEL), metal(STEEL));
    const auto star = [](Vec p) {
        const float x = p.x, y = p.y + 3.05F;
        return 0.40F + 0.13F * std::cos(8 * std::atan2(y, x)) - std::sqrt(x * x + y * y);
    };
    tabard(edgar, parted(polished(GOLD), cloth(0x2f58b8), star), polished(GOLD));
    pauldrons(edgar, metal(STEEL), polished(GOLD));
    gorget(edgar, metal(STEEL), polished(GOLD));
    belt(edgar, leather(0x5c3a22), polished(GOLD));
    fist(edgar, sword_hand, metal(STEEL), metal(STEEL));
    sword(edgar, sword_hand.shaft, polished(STEEL), polished(GOLD));
    const Material quartered =
        parted(cloth(0x2f58b8), cloth(0xd6c490), [](Vec p) { return p.x * (p.y - 0.26F); });
    shield(edgar, Pose({1.35F, -5.2F, 1.15F}, 0, 12, -4), quartered, metal(STEEL), {1.25F, 1.75F, 0});
}
