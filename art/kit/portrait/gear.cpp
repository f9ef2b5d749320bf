#include "gear.h"

#include <numbers>

#include "shapes.h"
#include "wear.h"

namespace {

constexpr Space HEAD{{-1.4F, -1.5F, -1.5F}, {1.4F, 1.7F, 1.5F}};

/// The head without nose and ears, a little larger: caps lie on it.
Shape crown(const Figure& who, float over) {
    return [face = who.face, over](Vec p) { return face.skull(p) - over; };
}

}  // namespace

void circlet(Figure& who, const Material& band, const Material& gem) {
    const Shape skull = crown(who, 0.055F);
    const auto level = [](Vec p) {
        return p.y - 0.50F - 0.05F * p.z + 0.16F * std::exp(-20 * p.x * p.x) * (p.z > 0);
    };
    who.put_on_head(band, HEAD, 0.014F, [=](Vec p) {
        const float line = seam(skull(p), level(p), 0.026F);
        return std::min(
            line,
            seam(skull(p), level(p) - 0.07F + 0.12F * std::abs(std::sin(p.x * 9)) * (p.z > 0.2F), 0.016F));
    });
    float z = 1.3F;
    while (z > 0.5F && skull({0, 0.37F, z}) > 0) z -= 0.01F;
    const Vec at{0, 0.38F, z + 0.01F};
    who.put_on_head(gem, Space::around(at, {0.15F, 0.15F, 0.15F}), 0.008F, [=](Vec p) {
        return (std::abs(p.x - at.x) * 1.5F + std::abs(p.y - at.y) + std::abs(p.z - at.z) * 1.6F - 0.105F) *
               0.5F;
    });
}

void headband(Figure& who, const Material& stuff) {
    const Shape skull = crown(who, 0.07F);
    who.put_on_head(stuff, HEAD, 0.018F, [=](Vec p) {
        const float across = std::abs(p.y - 0.47F - 0.10F * p.z) - 0.085F - 0.02F * std::sin(p.x * 14);
        const float knot = std::min(ball(p, {-0.35F, 0.40F, -0.98F}, 0.13F), 1.F);
        return std::min(meet(skull(p) + 0.012F * std::sin(p.y * 60), across, 0.03F), knot);
    });
}

namespace {

/// A dome over the head, left open where `open` is below zero, with a rim there and a ridge along the top.
void dome(Figure& who, const Material& plate, const Material& rim, const Shape& open) {
    const Shape skull = crown(who, 0.10F);
    const auto whole = [=](Vec p) {
        const float keel = 0.10F * std::exp(-std::pow(p.x / 0.07F, 2.F)) * ramp(0.1F, 0.5F, p.y);
        return blend(skull(p), egg(p, {0, 0.40F, -0.08F}, {0.82F, 0.90F, 1.02F}), 0.08F) - keel;
    };
    who.put_on_head(plate, HEAD, 0.02F, [=](Vec p) { return std::max(shell(whole(p), 0.06F), -open(p)); });
    who.put_on_head(rim, HEAD, 0.018F, [=](Vec p) {
        const float ridge = std::max(seam(whole(p), p.x, 0.035F), 0.40F - p.y);
        return std::min(seam(whole(p), open(p), 0.045F), ridge);
    });
}

}  // namespace

void skullcap(Figure& who, const Material& plate, const Material& rim, float nose) {
    dome(who, plate, rim, [](Vec p) { return p.y - 0.15F - 0.18F * p.z; });
    if (nose > 0)
        who.put_on_head(rim, HEAD, 0.018F, [=](Vec p) {
            return box(p, {0, 0.12F, 1.05F}, {0.065F, 0.40F * nose, 0.03F}, 0.02F);
        });
}

void helmet(Figure& who, const Material& plate, const Material& rim) {
    dome(who, plate, rim, [](Vec p) {
        const float face = egg(p, {0, -0.60F, 1.0F}, {0.88F, 1.02F, 1.25F});
        return std::min(face, p.y + 0.62F + 0.06F * p.z);
    });
}

void earring(Figure& who, const Material& stuff, float side) {
    const Face::Ears& ears = who.face.ears;
    const Vec at{side * (0.80F + 0.20F * ears.droop) * who.face.width, -0.47F + 0.08F * ears.droop, -0.10F};
    who.put_on_head(stuff, Space::around(at, {0.2F, 0.2F, 0.1F}), 0.01F, [=](Vec p) {
        return ring(p, at, {0, 0, 1}, 0.12F, 0.026F);
    });
}

void goggles(Figure& who, const Material& frame, const Material& glass, float high) {
    const Shape skull = crown(who, 0.05F);
    who.put_on_head(leather(0x4a2c1a), HEAD, 0.018F,
                    [=](Vec p) { return meet(skull(p), std::abs(p.y - high) - 0.06F, 0.02F); });
    float z = 1.3F;
    while (z > 0.5F && skull({0.26F, high, z}) > 0) z -= 0.01F;
    const Vec at{0.27F, high, z + 0.02F}, out = unit({0.24F, 0.12F, 1});
    const Space space{{-0.6F, high - 0.4F, z - 0.3F}, {0.6F, high + 0.4F, z + 0.3F}};
    who.put_on_head(frame, space, 0.012F, [=](Vec p) {
        const Vec q = folded(p) - at;
        const float deep = dot(q, out), r = length(q - out * deep);
        const float tube = std::max(std::abs(r - 0.19F) - 0.035F, std::abs(deep) - 0.085F);
        return std::min(tube, box(p, at * Vec{0, 1, 1}, {0.10F, 0.03F, 0.03F}, 0.02F));
    });
    who.put_on_head(glass, space, 0.014F, [=](Vec p) { return egg(folded(p), at, {0.185F, 0.185F, 0.06F}); });
}

void tusks(Figure& who, float size, int shade) {
    const Face::Mouth& mouth = who.face.mouth;
    const float x = 0.205F * mouth.width, y = -0.73F + 0.05F * mouth.smile;
    const Bend tusk{{x, y - 0.02F, 0.84F},
                    {x + 0.05F * size, y + 0.06F, 0.99F},
                    {x + 0.035F * size, y + 0.30F * size, 0.93F}};
    who.put_on_head(bone(shade), {{-0.6F, -1, 0.5F}, {0.6F, 0, 1.3F}}, 0.010F,
                    [=](Vec p) { return tusk.tube(folded(who.face.fitted(p)), 0.062F * size, 0.008F); });
}

std::vector<Strand> feather(const Bend& quill, float wide, std::uint32_t seed) {
    Dice dice(seed);
    std::vector<Strand> strands;
    Strand stem{{}, 0.016F, 0.9F};
    for (int i = 0; i <= 10; ++i) stem.points.push_back(quill.at(static_cast<float>(i) / 10));
    strands.push_back(stem);
    constexpr int BARBS = 420;
    for (int i = 0; i < BARBS; ++i) {
        const float t = 0.10F + 0.90F * static_cast<float>(i) / BARBS;
        const Vec along = unit(quill.along(t)), side = unit(cross(along, {0, 0, 1}));
        const float way = i % 2 == 0 ? 1.F : -1.F,
                    size =
                        wide * std::pow(std::sin(3.1F * std::pow(t, 0.6F)), 0.6F) * dice.roll(0.88F, 1.03F);
        const Vec from = quill.at(t), to = from + side * (way * size * 0.80F) + along * (size * 0.75F);
        const float shade = clamp(0.55F + 0.3F * way + dice.roll(-0.2F, 0.2F));
        strands.push_back(
            {{from, mix(from, to, 0.5F) + along * (-0.06F * size) + Vec{0, 0, 0.04F * size}, to},
             0.011F,
             shade});
    }
    return strands;
}

float leaf(Vec p, Vec from, Vec to, Vec up, float wide) {
    const Vec way = to - from, along = unit(way), side = unit(cross(along, up)), over = cross(side, along);
    const float far = length(way), t = clamp(dot(p - from, along) / far);
    const Vec q = p - from - way * t;
    const float half = wide * std::pow(std::max(std::sin(3.1416F * std::pow(t, 0.75F)), 0.F), 0.8F);
    const float x = std::abs(dot(q, side)), lift = dot(q, over) - 0.25F * x + 0.10F * far * std::sin(3 * t);
    return std::max({x - half, std::abs(lift) - 0.026F, std::abs(dot(q, along)) - 0.001F}) * 0.6F;
}

void fist(Figure& who, const Body::Grip& grip, const Material& skin, const Material& cuff) {
    const float s = grip.side;
    const auto shape = [s](Vec p) {
        p.x *= s;  // from here on the back of the hand lies on the right
        float d = egg(p, {0.26F, 0, -0.10F}, {0.17F, 0.40F, 0.28F});
        for (int i = 0; i < 4; ++i) {
            const float y = 0.27F - 0.175F * static_cast<float>(i), r = i == 3 ? 0.078F : 0.092F;
            const float finger =
                std::min(limb(p, {0.31F, y, 0.08F}, {0.05F, y, 0.24F}, r * 1.05F, r),
                         limb(p, {0.05F, y, 0.24F}, {-0.19F, y - 0.01F, 0.10F}, r, r * 0.9F));
            d = blend(d, finger, 0.025F);
        }
        const float thumb = std::min(limb(p, {0.22F, 0.30F, -0.12F}, {0.02F, 0.44F, 0.14F}, 0.11F, 0.10F),
                                     limb(p, {0.02F, 0.44F, 0.14F}, {-0.17F, 0.38F, 0.20F}, 0.10F, 0.085F));
        d = blend(d, thumb, 0.05F);
        return blend(d, limb(p, {0.30F, -0.02F, -0.12F}, {0.48F, -0.08F, -0.22F}, 0.20F, 0.21F), 0.08F);
    };
    who.put_at(grip.shaft, skin, Space::around({}, {0.9F, 0.8F, 0.7F}), 0.014F, shape);
    const Body::Arm& arm = s < 0 ? who.body.left : who.body.right;
    const Vec way = unit(arm.elbow - arm.wrist), from = arm.wrist + way * 0.05F, to = arm.wrist + way * 0.85F;
    const Space space{least(from, to) - Vec{0.5F, 0.5F, 0.5F}, largest(from, to) + Vec{0.5F, 0.5F, 0.5F}};
    const float bulk = who.body.bulk;
    who.put(cuff, space, 0.02F, [=](Vec p) {
        const float t = dot(p - from, way);
        const float tube = limb(p, from, to, 0.25F * bulk, 0.38F * bulk);
        return std::max({tube, -t, t - 0.80F});
    });
}

void sword(Figure& who, const Pose& shaft, const Material& blade, const Material& hilt) {
    who.put_at(shaft, blade, {{-0.4F, 0.5F, -0.2F}, {0.4F, 5.4F, 0.2F}}, 0.018F, [](Vec p) {
        const float wide = 0.21F - 0.018F * p.y, thin = 0.055F * (1 - std::abs(p.x) / 0.30F);
        const float fuller = std::abs(p.x) < 0.05F && p.y < 3.6F ? 0.014F : 0;
        return std::max({std::abs(p.x) - wide + 0.30F * std::max(p.y - 4.4F, 0.F),
                         std::abs(p.z) - thin + fuller, 0.6F - p.y, p.y - 5.2F}) *
               0.7F;
    });
    who.put_at(shaft, hilt, Space::around({}, {1, 1, 0.3F}), 0.02F, [](Vec p) {
        float d = limb(p, {0, -0.55F, 0}, {0, 0.6F, 0}, 0.085F);
        d = std::min(d, Bend{{-0.72F, 0.72F, 0}, {0, 0.48F, 0}, {0.72F, 0.72F, 0}}.tube(p, 0.095F, 0.095F));
        return std::min(d, ball(p, {0, -0.66F, 0}, 0.17F));
    });
}

void hammer(Figure& who, const Pose& shaft, const Material& head, const Material& rim) {
    who.put_at(shaft, wood(0x5c3a22), {{-0.2F, -2.6F, -0.2F}, {0.2F, 3.4F, 0.2F}}, 0.02F, [](Vec p) {
        return limb(p, {0, -2.4F, 0}, {0, 3.2F, 0}, 0.11F);
    });
    who.put_at(shaft, head, {{-1.1F, 2.4F, -0.7F}, {1.1F, 3.6F, 0.7F}}, 0.025F, [](Vec p) {
        return box(p, {0, 3.0F, 0}, {0.95F, 0.50F, 0.50F}, 0.10F) + 0.015F * rough(p * 4);
    });
    who.put_at(shaft, rim, {{-1.1F, 2.3F, -0.7F}, {1.1F, 3.7F, 0.7F}}, 0.022F, [](Vec p) {
        const Vec m = folded(p);
        return std::min(box(m, {0.78F, 3.0F, 0}, {0.09F, 0.56F, 0.56F}, 0.05F),
                        box(p, {0, 3.0F, 0}, {0.14F, 0.56F, 0.56F}, 0.05F));
    });
}

void bow(Figure& who, const Pose& shaft, const Material& stuff, const Material& grip, float size) {
    const Bend limb_{{0, 0, 0}, Vec{0.15F, 2.6F, 0} * size, Vec{0.95F, 3.5F, 0} * size};
    const Bend tip{Vec{0.95F, 3.5F, 0} * size, Vec{1.15F, 3.72F, 0} * size, Vec{1.05F, 4.05F, 0} * size};
    const auto whole = [=](Vec p) {
        p.y = std::abs(p.y);
        return std::min(limb_.tube({p.x, p.y, p.z * 0.7F}, 0.105F, 0.055F), tip.tube(p, 0.055F, 0.03F));
    };
    const Space space{Vec{-0.4F, -4.3F, -0.3F} * size, Vec{1.5F, 4.3F, 0.3F} * size};
    who.put_at(shaft, stuff, space, 0.02F, whole);
    who.put_at(shaft, grip, space, 0.018F, [=](Vec p) {
        return std::max(whole(p) - 0.025F,
                        std::min({std::abs(p.y) - 0.55F, std::abs(std::abs(p.y) - 2.1F * size) - 0.12F}));
    });
    const Vec end = Vec{1.08F, 3.85F, 0} * size;
    who.put_at(shaft, cloth(0xe8e2d0), space, 0.012F, [=](Vec p) {
        return limb(p, end * Vec{1, -1, 1}, end, 0.016F);
    });
}

void staff(Figure& who, const Pose& shaft, const Material& stuff, float up, float down) {
    who.put_at(shaft, stuff, {{-0.3F, -down, -0.3F}, {0.3F, up, 0.3F}}, 0.02F, [=](Vec p) {
        const float knots = 0.03F * std::sin(p.y * 5) + 0.04F * (rough(p * 3) - 0.5F);
        return (std::sqrt(p.x * p.x + p.z * p.z) - 0.12F - knots + std::max({p.y - up, -down - p.y, 0.F})) *
               0.8F;
    });
}

void shield(Figure& who, const Pose& place, const Material& face, const Material& rim, Vec half) {
    const auto outline = [half](Vec p) {
        // Straight above, drawn to a point below
        const float y = p.y / half.y,
                    wide = half.x * (y > 0 ? 1 : std::sqrt(std::max(1 - y * y, 0.F)) * 0.92F + 0.08F);
        return std::max(std::abs(p.x) - wide, std::abs(p.y) - half.y) * 0.7F;
    };
    const auto curved = [half](Vec p) {
        return p.z + 0.28F * p.x * p.x / half.x + 0.05F * p.y * p.y / half.y;
    };
    const Space space{{-half.x - 0.2F, -half.y - 0.2F, -1.2F}, {half.x + 0.2F, half.y + 0.2F, 0.5F}};
    who.put_at(place, face, space, 0.025F,
               [=](Vec p) { return std::max(outline(p), std::abs(curved(p)) - 0.06F) * 0.85F; });
    who.put_at(place, rim, space, 0.022F, [=](Vec p) {
        return std::min(seam(outline(p), curved(p), 0.10F),
                        egg(p, {0, half.y * 0.15F, 0}, {0.34F, 0.34F, 0.24F}));
    });
}

void quiver(Figure& who, float side, const Material& stuff, Tint tint) {
    const Vec from{side * 1.05F, -2.1F, -1.15F}, up = unit({side * 0.30F, 1, -0.10F});
    who.put(stuff, {{-3, -6, -2.2F}, {3, -0.6F, -0.2F}}, 0.03F, [=](Vec p) {
        return std::max(shell(limb(p, from - up * 4, from + up * 1.0F, 0.34F), 0.06F),
                        dot(p - from, up) - 0.75F);
    });
    Dice dice(8);
    std::vector<Strand> feathers;
    for (int i = 0; i < 6; ++i) {
        const float x = dice.roll(-0.22F, 0.22F), z = dice.roll(-0.2F, 0.2F), far = dice.roll(1.15F, 1.65F);
        const Vec at = from + Vec{x, 0, z} + up * far;
        append(feathers,
               feather({at - up * 0.4F, at, at + up * 0.42F}, 0.13F, static_cast<std::uint32_t>(i) + 1));
        who.put(wood(0xb08a5a), Space::around(at - up * 0.6F, {0.6F, 1.4F, 0.4F}), 0.015F,
                [=](Vec p) { return limb(p, at - up * 2, at + up * 0.45F, 0.026F); });
    }
    who.put(Hair{feathers, dye(tint), 0.2F});
}
