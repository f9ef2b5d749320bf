// make: size=512x512
// A dragon: counts its gold every evening. You are one coin away from trouble.
#include "portrait/portrait.h"
#include "portrait/shapes.h"

namespace {

const Vec EYE{0.43F, 0.26F, 0.42F};

/// Seen from the front the snout comes forward along z.
float head(Vec p) {
    const Vec m = folded(p);
    float d = egg(p, {0, 0.16F, -0.15F}, {0.66F, 0.56F, 0.80F});
    d = blend(d, limb(p, {0, 0.08F, 0.4F}, {0, -0.16F, 1.45F}, 0.42F, 0.27F), 0.25F);  // snout
    d = blend(d, ball(m, {0.16F, -0.02F, 1.52F}, 0.135F), 0.09F);
    d = carve(d, egg(m, {0.17F, 0.03F, 1.66F}, {0.05F, 0.035F, 0.07F}), 0.03F);  // nostrils
    d = blend(d,
              Bend{{0.20F, 0.30F, 0.85F}, {0.50F, 0.52F, 0.50F}, {0.62F, 0.40F, -0.1F}}.tube(m, 0.07F, 0.11F),
              0.09F);  // brows
    d = carve(d, egg(m, EYE + Vec{0.09F, 0, 0.08F}, {0.13F, 0.10F, 0.16F}), 0.05F);
    // Lower jaw
    const float jaw = limb(p, {0, -0.42F, 0.1F}, {0, -0.62F, 1.28F}, 0.33F, 0.17F);
    d = std::min(d, jaw);
    d = blend(d, limb(m, {0.42F, -0.30F, 0}, {0.55F, -0.1F, -0.3F}, 0.3F), 0.15F);
    d = blend(d, limb(p, {0, -0.1F, -0.6F}, {0.1F, -2.6F, -1.4F}, 0.62F, 1.05F), 0.3F);  // neck
    return d - 0.012F * rough(p * 9);
}

float spikes(Vec p) {
    const Vec m = folded(p);
    float d =
        Bend{{0.42F, 0.52F, -0.35F}, {0.85F, 1.15F, -0.75F}, {0.70F, 1.85F, -0.35F}}.tube(m, 0.19F, 0.015F);
    d = std::min(
        d, Bend{{0.62F, 0.10F, -0.5F}, {1.10F, 0.25F, -0.9F}, {1.45F, 0.62F, -0.8F}}.tube(m, 0.13F, 0.012F));
    d = std::min(d, Bend{{0.60F, -0.25F, -0.45F}, {1.0F, -0.35F, -0.8F}, {1.30F, -0.25F, -0.8F}}.tube(
                        m, 0.10F, 0.012F));
    for (int i = 0; i < 4; ++i) {  // a crest along the nose
        const float z = 1.15F - 0.28F * static_cast<float>(i), y = 0.16F + 0.10F * static_cast<float>(i);
        d = std::min(d, limb(p, {0, y, z}, {0, y + 0.20F, z - 0.14F}, 0.055F, 0.008F));
    }
    return d + 0.008F * std::sin(length(m) * 60);
}

float fangs(Vec p) {
    const Vec m = folded(p);
    float d = 1;
    for (int i = 0; i < 6; ++i) {
        const float t = static_cast<float>(i) / 5, size = i == 1 ? 0.30F : 0.17F;
        const Vec up{0.13F + 0.17F * t, -0.30F + 0.05F * t, 1.50F - 0.95F * t};
        d = std::min(d, limb(m, up, up - Vec{0, size, 0}, 0.045F, 0.006F));
        d = std::min(
            d, limb(m, up + Vec{-0.03F, -0.30F, -0.12F}, up + Vec{-0.03F, -0.12F, -0.10F}, 0.036F, 0.006F));
    }
    return d;
}

/// Above zero on the lower jaw and the throat
float below(Vec p) {
    const bool at_snout = p.y > -0.5F && p.z > 0;
    return at_snout ? -p.y - 0.42F : p.z + 0.25F - 0.42F * p.y - 0.7F * std::abs(p.x);
}

Look eye(Vec p, Vec) {
    const Vec d = unit(folded(p) - EYE), ahead = unit({0.62F, 0.02F, 0.78F});
    const Vec off = d - ahead * dot(d, ahead);
    const bool slit = std::abs(off.x * 0.78F - off.z * 0.62F) < 0.10F;
    const Vec iris = mix(colour(0xffe040), colour(0xe86010), ramp(0.2F, 0.7F, length(off))) * 1.6F;
    return {slit ? colour(0x140804) : iris, Stuff::EYE, 1};
}

}  // namespace

void sit(Figure& dragon) {
    dragon.back = wilds(0xffc860, 0xa83c24, 0x1e1018);
    dragon.faceless = true;
    dragon.turn_head(-32, 14, -6);

    const Material skin = parted(scales(0xd8a050, 0x6a3818, 0.15F), scales(0xb8321c, 0x3c0c10, 0.11F), below);
    dragon.put_on_head(skin, {{-1.8F, -3, -2.6F}, {1.8F, 1.3F, 2}}, 0.018F, head);
    dragon.put_on_head(bone(0xc8b088), {{-1.7F, -0.6F, -1.3F}, {1.7F, 2.1F, 1.4F}}, 0.016F, spikes);
    dragon.put_on_head(bone(), {{-0.6F, -0.9F, 0.3F}, {0.6F, 0, 1.7F}}, 0.010F, fangs);
    dragon.put_on_head(eye, {{-0.7F, 0, 0.2F}, {0.7F, 0.5F, 0.7F}}, 0.010F,
                       [](Vec p) { return ball(folded(p), EYE, 0.125F); });
}
