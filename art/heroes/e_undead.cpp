// make: size=512x512
// An undead soldier: his war is long over, but nobody told him.
#include "portrait/portrait.h"
#include "portrait/shapes.h"

namespace {

float teeth(Vec m, float low, float high) {
    const float arch = std::sqrt(m.x * m.x * 0.9F + std::pow(std::max(m.z - 0.42F, 0.F), 2.F)) - 0.365F;
    const float gaps = 0.030F * std::pow(std::abs(std::cos(m.x * 34)), 10.F);
    return std::max({std::abs(arch) - 0.045F + gaps, std::abs(m.y - (low + high) / 2) - (high - low) / 2,
                     0.45F - m.z}) *
           0.8F;
}

float skull(Vec p) {
    const Vec m = folded(p);
    float d = egg(p, {0, 0.33F, -0.10F}, {0.70F, 0.76F, 0.92F});
    d = blend(d, egg(p, {0, 0.34F, 0.24F}, {0.58F, 0.56F, 0.64F}), 0.2F);
    d = blend(d, limb(m, {0.10F, 0.17F, 0.80F}, {0.50F, 0.17F, 0.58F}, 0.10F), 0.10F);
    d = blend(d, egg(p, {0, -0.32F, 0.44F}, {0.36F, 0.38F, 0.42F}), 0.12F);  // upper jaw
    d = blend(d,
              Bend{{0.34F, -0.22F, 0.66F}, {0.66F, -0.22F, 0.50F}, {0.66F, -0.08F, 0}}.tube(m, 0.085F, 0.06F),
              0.06F);
    d = carve(d, egg(m, {0.29F, -0.02F, 0.84F}, {0.205F, 0.185F, 0.32F}), 0.05F);                   // eyes
    d = carve(d, limb(m, {0.03F, -0.20F, 0.90F}, {0.085F, -0.38F, 0.88F}, 0.045F, 0.075F), 0.03F);  // nose
    d = blend(d, teeth(m, -0.68F, -0.53F), 0.02F);
    // Lower jaw, hanging open a little
    float jaw =
        Bend{{0.50F, -0.30F, 0.02F}, {0.56F, -0.95F, 0.10F}, {0.12F, -1.08F, 0.70F}}.tube(m, 0.085F, 0.13F);
    jaw = blend(jaw, egg(p, {0, -1.04F, 0.66F}, {0.26F, 0.13F, 0.19F}), 0.1F);
    d = std::min(d, blend(jaw, teeth(m, -0.93F, -0.78F), 0.03F));
    return d + 0.010F * (rough(p * 7) - 0.5F) +
           0.03F * ramp(0.012F, 0, std::abs(p.x - 0.30F - 0.08F * std::sin(p.y * 17))) *
               ramp(0.30F, 0.45F, p.y);
}

}  // namespace

void sit(Figure& undead) {
    undead.back = wilds(0x9ce8b8, 0x2c5c5c, 0x0c141e);
    undead.faceless = true;
    undead.body = {.broad = 0.95F, .bulk = 0.85F};
    undead.turn_head(-18, 7, 8);

    undead.put_on_head(bone(0xd8cca4), {{-1, -1.4F, -1.2F}, {1, 1.3F, 1.2F}}, 0.014F, skull);
    undead.put_on_head(glow(0x70ffb0, 4), {{-0.5F, -0.2F, 0.4F}, {0.5F, 0.2F, 0.8F}}, 0.010F, [](Vec p) {
        return ball(folded(p), {0.29F, -0.03F, 0.62F}, 0.062F);
    });
    undead.put_on_head(bone(0xb8a87c), {{-0.4F, -2, -0.8F}, {0.4F, -0.5F, 0.2F}}, 0.016F, [](Vec p) {
        return limb(p, {0, -0.7F, -0.2F}, {0, -1.8F, -0.35F}, 0.17F) + 0.03F * std::sin(p.y * 26);
    });
    skullcap(undead, metal(0x6c4c3a), metal(0x5c6058));
    grow(undead, under_hat(falling(1.5F, 0, false), 0.1F), {0x3c4040, 0xa0a494});
    pauldrons(undead, metal(0x7c5238), metal(0x5c6058), 2);
    gorget(undead, metal(0x6c4a36), metal(0x5c6058));
    cloak(undead, wool(0x2c3c40), metal(0x5c6058));
}
