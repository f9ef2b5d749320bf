// make: size=512x512
// A golem: was told to guard the door. The door is gone; the order stands.
#include "portrait/portrait.h"
#include "portrait/shapes.h"

namespace {

/// Hewn blocks, each with its own tilt, that hold together without mortar.
float head(Vec p) {
    p = {p.x / 1.14F + 0.05F * std::sin(p.y * 3), p.y / 1.08F, p.z};
    const Vec m = folded(p);
    float d = box(p, {0, 0.45F, -0.05F}, {0.86F, 0.52F, 0.80F}, 0.14F);
    d = std::min(d, box(m, {0.40F, 0.20F + 0.10F * m.x, 0.78F}, {0.42F, 0.14F, 0.20F}, 0.06F));  // brows
    d = std::min(d, box(m, {0.56F, -0.24F, 0.42F}, {0.27F, 0.26F, 0.40F}, 0.08F));               // cheeks
    d = std::min(d, box(p, {0, -0.14F, 0.74F}, {0.15F, 0.27F, 0.22F}, 0.06F));                   // nose
    d = std::min(d, box(p, {0.02F, -0.76F, 0.30F}, {0.66F, 0.27F, 0.56F}, 0.10F));               // jaw
    d = std::min(d, box(p, {0, -0.30F, 0.05F}, {0.62F, 0.4F, 0.55F}, 0.10F));
    d = std::min(d, box(p, {0, -1.25F, -0.15F}, {0.52F, 0.5F, 0.45F}, 0.12F));  // neck
    const float chipped = 0.22F * std::max(rough(p * 2.6F) - 0.42F, 0.F) + 0.012F * noise(p * 16);
    return d + chipped;
}

Look rock(Vec p, Vec out) {
    Look look = stone(0x9a9484)(p, out);
    const float moss = ramp(0.35F, 0.7F, out.y) * ramp(0.42F, 0.6F, rough(p * 3));
    look.colour = mix(look.colour, colour(0x62803a), moss);
    return look;
}

/// The order that he was given, written on his forehead
Look inscribed(Vec p, Vec out) {
    Look look = rock(p, out);
    runes(0x58d8ff)(look, p);
    return look;
}

}  // namespace

void sit(Figure& golem) {
    golem.back = wilds(0xc8d0b0, 0x54646c, 0x14181e);
    golem.faceless = true;
    golem.turn_head(-20, 5, 4);

    golem.put_on_head(inscribed, {{-1.3F, -1.9F, -1.2F}, {1.3F, 1.4F, 1.3F}}, 0.018F, head);
    golem.put_on_head(glow(0x70e4ff, 3.5F), {{-0.6F, -0.2F, 0.5F}, {0.6F, 0.2F, 1}}, 0.012F, [](Vec p) {
        return box(folded(p), {0.37F, 0.015F, 0.74F}, {0.15F, 0.075F, 0.06F}, 0.03F);
    });
    golem.put(rock, {{-2.8F, -4, -1.6F}, {2.8F, -0.8F, 0.9F}}, 0.03F, [](Vec p) {
        const Vec m = folded(p);
        float d = box(p, {0, -2.4F, -0.5F}, {1.25F, 1.05F, 0.8F}, 0.2F);
        d = std::min(d, box(m, {1.72F, -1.55F + 0.25F * (m.x - 1.7F), -0.35F}, {0.72F, 0.62F, 0.72F}, 0.2F));
        d = std::min(d, box(m, {0.72F, -1.35F - 0.2F * m.x, -0.3F}, {0.40F, 0.30F, 0.55F}, 0.1F));
        return d + 0.26F * std::max(rough(p * 2) - 0.42F, 0.F) + 0.012F * noise(p * 14);
    });
}
