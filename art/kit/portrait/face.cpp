#include "face.h"

#include "shapes.h"

namespace {

constexpr Space HEAD{{-1.35F, -1.9F, -1.15F}, {1.35F, 1.25F, 1.35F}};
constexpr float MOUTH = -0.70F;  // its height
constexpr float NOSE = -0.42F;   // the height of its base

}  // namespace

/// Where the place would lie in an ordinary head.
Vec Face::fitted(Vec p) const {
    const float low = ramp(-0.15F, -0.80F, p.y);
    p.x /= width * mix(1, jaw, low);
    if (p.y < MOUTH) p.y = MOUTH + (p.y - MOUTH) / mix(1.F, chin, ramp(MOUTH, MOUTH - 0.25F, p.y));
    return p;
}

float Face::skull(Vec world) const {
    const Vec p = fitted(world), m = folded(p);
    const float full = 0.05F * (fullness - 1);
    float d = egg(p, {0, 0.33F, -0.10F}, {0.715F, 0.76F, 0.92F});
    d = blend(d, egg(p, {0, 0.34F, 0.22F}, {0.60F, 0.60F, 0.67F}), 0.20F);          // forehead
    d = blend(d, egg(p, {0, -0.36F, 0.20F}, {0.55F + full, 0.60F, 0.58F}), 0.20F);  // face
    d = blend(d, egg(p, {0, -0.36F, 0.44F}, {0.46F + full, 0.42F, 0.45F}), 0.14F);  // around nose and mouth
    d = blend(d, limb(m, {0.44F, -0.57F, 0.04F}, {0.15F, -0.96F, 0.66F}, 0.115F, 0.12F), 0.24F);  // jaw
    d = blend(d, egg(p, {0, -0.985F, 0.755F}, {0.16F, 0.12F, 0.16F}), 0.14F);                     // chin
    d = blend(d, limb(m, {0.36F, -0.23F, 0.66F}, {0.62F, -0.09F, 0.12F}, 0.085F * cheekbones + full), 0.16F);
    d = blend(d,
              egg(m, {0.43F, -0.42F, 0.12F},
                  Vec{0.21F, 0.38F, 0.30F} * (0.3F + 0.7F * jaw) + Vec{full, full, full}),
              0.20F);
    d = blend(d, limb(m, {0.53F, 0.16F, 0.47F}, {0.55F, -0.12F, 0.48F}, 0.06F), 0.16F);  // beside the eyes
    return d;
}

/// Below zero between the lids. Works in the eye's own measures.
float Face::lid_gap(Vec m) const {
    const Vec q = m - eye();
    const float wide = 0.158F * eyes.size, x = q.x / wide;
    const float y = q.y - eyes.slant * 0.10F * q.x / wide * 0.5F - 0.012F * x;
    const float arch = std::max(1 - std::pow(std::abs(x + 0.12F * (1 - x * x)), 2.3F), -0.6F);
    const float upper = 0.072F * eyes.size * eyes.open * arch,
                lower = -0.060F * eyes.size * (0.5F + 0.5F * eyes.open) * arch;
    return std::max(y - upper, lower - y) * 0.8F;
}

float Face::lids(Vec m) const {
    const float over = ball(m, eye(), eyeball() + 0.026F);
    return meet(carve(over, lid_gap(m), 0.012F), eye().z + 0.02F - m.z, 0.06F);
}

/// How far a place lies from the line of the mouth: 1 is the edge of the upper lip, -1 that of the lower one.
float Face::lip(Vec m) const {
    const float x = m.x / (0.245F * mouth.width), thin = std::sqrt(std::max(1 - x * x, 0.F));
    const float line = MOUTH + mouth.smile * 0.09F * x * x;
    const float bow = 1 - 0.22F * std::exp(-std::pow(m.x / 0.035F, 2.F));
    const float high = m.y > line ? 0.078F * bow : 0.092F;
    const float over = m.y - line - 0.015F * mouth.open * thin,
                under = m.y - line + 0.105F * mouth.open * thin;
    return (over > 0 ? over : std::min(under, 0.F)) / (high * mouth.lips * (0.15F + 0.85F * thin));
}

/// Below zero where the mouth stands open.
float Face::mouth_gap(Vec m) const {
    const float x = m.x / (0.235F * mouth.width), thin = std::sqrt(std::max(1 - x * x, 0.F));
    const float line = MOUTH + mouth.smile * 0.09F * x * x;
    return std::max({line - 0.105F * mouth.open * thin - m.y, m.y - line - 0.015F * mouth.open * thin,
                     m.x - 0.235F * mouth.width, 0.60F - m.z});
}

float Face::teeth(Vec p) const {
    const Vec m = folded(fitted(p));
    const float bow = MOUTH + mouth.smile * 0.09F * std::pow(m.x / (0.245F * mouth.width), 2.F);
    const float arch = std::sqrt(m.x * m.x * 1.25F + std::pow(std::max(m.z - 0.44F, 0.F), 2.F)) - 0.400F;
    const float groove = 0.018F * std::pow(std::abs(std::cos(m.x * 31 / mouth.width)), 8.F);
    const float upper = std::abs(m.y - bow - 0.03F) - 0.075F;
    return std::max({std::abs(arch) - 0.03F + groove, upper, 0.5F - m.z, mouth_gap(m) - 0.018F}) * 0.8F;
}

float Face::ear(Vec m) const {
    const Pose set({0.70F * width, -0.08F, -0.08F}, -10,
                   66 - 26 * ears.droop - 28 * ears.point * (1 - ears.droop), 9);
    const Vec q = set.in(m) / ears.size;
    const float tip = ears.point;
    // A leaf, hollow inside its rim, drawn out to a point for some peoples.
    float d = egg(q, {0.10F, 0.03F, 0}, {0.150F, 0.27F, 0.05F});
    if (tip > 0) {
        const Vec end = mix(Vec{0.34F, 0.62F, 0}, Vec{0.78F, 0.16F, 0}, ears.droop) * (0.55F + 0.75F * tip);
        const Vec bend = mix(Vec{0.20F, 0.32F, 0}, Vec{0.40F, 0.16F, 0}, ears.droop) * (0.55F + 0.75F * tip);
        const Bend leaf{{0.08F, 0.02F, 0}, bend, end};
        d = blend(d, leaf.tube({q.x, q.y, q.z * 3}, 0.19F, 0.008F) * 0.42F, 0.05F);
        d = carve(d, leaf.tube({q.x, q.y, (q.z - 0.055F) * 1.6F}, 0.115F, 0.0F), 0.03F);
    }
    d = carve(d, egg(q, {0.095F, 0.06F, 0.06F}, {0.10F, 0.21F, 0.06F}), 0.03F);
    d = blend(d, ball(q, {0.02F, -0.04F, 0.02F}, 0.035F), 0.04F);  // the small flap before the opening
    return d * ears.size;
}

float Face::shape(Vec world) const {
    if (world.y > -1.6F && length(world - Vec{0, -0.1F, 0}) > 1.75F)
        return length(world - Vec{0, -0.1F, 0}) - 1.55F;
    float d = skull(world);
    const Vec p = fitted(world);
    const Vec m = folded(p);
    const Vec side = folded(world);

    d = blend(d, limb(p, {0, -0.70F, -0.16F}, {0, -1.9F, -0.34F}, 0.40F * neck, 0.46F * neck), 0.14F);
    if (d > 0.5F) return std::min(d, ear(side));

    // The brow, and the hollows for the eyes
    d = blend(d, limb(m, {0.08F, 0.175F, 0.78F}, {0.50F, 0.20F, 0.56F}, 0.055F + 0.045F * brow), 0.13F);
    d = carve(d, egg(m, {0.30F, -0.01F, 0.90F}, {0.19F, 0.120F, 0.135F}), 0.11F);
    d = blend(d, ball(m, {0.50F, -0.01F, 0.535F}, 0.13F), 0.09F);
    // The mouth stands forward a little
    d = blend(d, egg(p, {0, -0.64F, 0.56F}, {0.34F, 0.32F, 0.350F}), 0.13F);

    // The nose
    const float drop = NOSE * nose.length, wide = nose.width;
    const Vec n{p.x - 0.05F * nose.broken * std::exp(-std::pow((p.y + 0.12F) / 0.12F, 2.F)), p.y, p.z};
    const Vec nm = folded(n);
    const Vec top{0, 0.12F, 0.80F}, hump{0, -0.10F, 0.93F + 0.05F * nose.hump},
        tip{0, drop + 0.06F + 0.07F * nose.upturned, 1.05F - 0.14F * nose.flat + nose.reach};
    d = blend(d, limb(n, {0, 0.02F, 0.72F}, {0, drop + 0.08F, 0.84F}, 0.09F * wide, 0.135F * wide), 0.10F);
    d = blend(d, limb(n, top, hump, 0.050F * wide, 0.055F * wide), 0.09F);
    d = blend(d, limb(n, hump, tip, 0.052F * wide, 0.074F * std::sqrt(wide)), 0.06F);
    d = blend(d,
              limb(n, {0, drop + 0.02F, 0.99F - 0.14F * nose.flat}, {0, drop - 0.03F, 0.86F}, 0.045F, 0.06F),
              0.05F);
    d = blend(
        d,
        egg(nm, {0.100F * wide, drop + 0.005F, 0.955F - 0.06F * nose.flat}, {0.066F * wide, 0.064F, 0.100F}),
        0.050F);
    d = carve(d,
              egg(nm, {0.062F * wide, drop - 0.058F + 0.02F * nose.upturned, 0.955F - 0.08F * nose.flat},
                  {0.028F * wide, 0.028F, 0.05F}),
              0.022F);

    // Folds that come with the years and with laughing
    const float fold =
        Bend{{0.16F * wide, drop + 0.03F, 0.90F}, {0.29F, -0.50F, 0.82F}, {0.34F, -0.76F, 0.70F}}.tube(
            m, 0.02F, 0.02F);
    const float deep = 0.25F + 0.6F * age + 0.5F * std::max(mouth.smile, 0.F);
    d += 0.020F * deep * std::exp(-std::pow(std::max(fold, 0.F) / 0.055F, 2.F));
    if (age > 0.3F && p.z > 0) {
        const float old = age - 0.3F;
        d += 0.008F * old * std::sin(p.y * 62 + 4 * m.x * m.x) * ramp(0.30F, 0.42F, p.y) *
             ramp(0.74F, 0.60F, p.y) * ramp(0.5F, 0.25F, m.x);
        d += 0.006F * old * std::sin((m.y - 0.5F * (m.x - 0.5F)) * 75) * ramp(0.47F, 0.53F, m.x) *
             ramp(0.70F, 0.58F, m.x) * ramp(0.16F, 0.06F, std::abs(m.y));
        d += 0.012F * old *
             std::exp(-std::pow((m.y + 0.155F + 0.3F * std::pow(m.x - 0.31F, 2.F)) / 0.022F, 2.F)) *
             ramp(0.20F, 0.12F, std::abs(m.x - 0.31F));
    }

    // Lips, and the line between them
    if (p.z > 0.5F) {
        const float v = lip(m), thin = std::sqrt(clamp(1 - std::pow(m.x / (0.245F * mouth.width), 2.F)));
        const float full = v > 0 ? 0.030F : 0.036F,
                    arch = std::max(1 - std::pow(2 * std::abs(v) - 0.9F, 2.F), 0.F);
        d -= full * mouth.lips * thin * arch;
        d += 0.030F * (mouth.open > 0 ? 0 : 1) * std::exp(-std::pow(v / 0.16F, 2.F)) *
             ramp(0.31F, 0.22F, m.x / mouth.width);
        if (mouth.open > 0) d = carve(d, mouth_gap(m), 0.012F);
        d += 0.014F * std::exp(-std::pow((v + 1.55F) / 0.45F, 2.F)) * thin;  // below the lower lip
        d += 0.020F * spot(m, {0.265F * mouth.width, MOUTH + 0.09F * mouth.smile, 0.80F}, 0.05F);
    }
    d += 0.010F * std::exp(-std::pow(m.x / 0.028F, 2.F)) * ramp(-0.60F, -0.55F, p.y) *
         ramp(NOSE, NOSE - 0.06F, p.y);  // below the nose

    d = blend(d, lids(side), side.y > eye().y ? 0.045F : 0.10F - 0.04F * age);
    if (const Vec q = side - eye(); q.y > 0 && q.z > 0) {  // the fold of the upper lid
        const float over = lid_gap(side) - 0.048F * eyes.size;
        d += 0.016F * std::exp(-std::pow(over / 0.014F, 2.F)) * ramp(0.22F, 0.12F, std::abs(q.x));
    }
    return blend(d, ear(side), 0.04F);
}

Look Face::look(Vec world, Vec out) const {
    const Vec p = fitted(world), m = folded(p), side = folded(world);
    const Vec flesh = colour(skin), red = colour(blush);
    Vec c = mix(flesh, flesh * Vec{0.92F, 0.86F, 0.82F}, rough(p * 5));
    // Painters part a face in three: golden above, red in the middle, cool below.
    c = mix(c, c * Vec{1.03F, 1.02F, 0.94F}, ramp(0.15F, 0.45F, p.y));
    c = mix(c, c * Vec{0.90F, 0.95F, 1.02F}, 0.8F * ramp(-0.60F, -0.95F, p.y));
    c = mix(
        c, red,
        ruddy * (0.42F * spot(m, {0.40F, -0.27F, 0.66F}, 0.20F) + 0.42F * spot(p, {0, -0.36F, 1.08F}, 0.15F) +
                 0.35F * spot(side, {0.86F, -0.05F, -0.15F}, 0.28F)));
    c = mix(c, c * Vec{0.62F, 0.45F, 0.46F},
            (0.25F + 0.35F * age) * spot(m, {0.30F, -0.02F, 0.78F}, 0.16F));  // around the eyes

    if (std::abs(side.z - eye().z) < 0.3F) {
        const float gap = lid_gap(side), from = length(side - eye()) - eyeball();
        if (from < 0.05F && gap < 0.016F)
            c = side.y > eye().y ? colour(0x2a1410) : mix(c, colour(0xa85a4c), 0.6F);
    }
    float gloss = 0.55F;
    if (const float v = std::abs(lip(m)); m.x < 0.25F * mouth.width && v < 1.15F && p.z > 0.6F) {
        c = mix(colour(mouth.colour), c, ramp(0.70F, 1.15F, v)) * mix(0.45F, 1.F, ramp(0.F, 0.14F, v));
        gloss = 1.2F;
        if (mouth.open > 0 && mouth_gap(m) < 0.004F) c = colour(0x4a1614);
    }
    if (spot(m, {0.06F * nose.width, NOSE * nose.length - 0.06F, 0.94F}, 0.026F * nose.width) > 0.4F &&
        out.y < -0.2F)
        c = c * 0.45F;
    const float scalp = hair_grounds.empty() ? 0 : ramp(0.06F, 0.03F, skull(world));  // not on the ears
    for (const auto& [grows, dark] : hair_grounds) c = mix(c, dark, 0.92F * scalp * grows(world));
    Look skin_look{c, Stuff::SKIN, gloss};
    for (const auto& mark : marks) mark(skin_look, p);
    return skin_look;
}

void add_face(Scene& scene, const Face& face, const Pose& pose) {
    scene.add({[face](Vec p) { return face.shape(p); }, HEAD,
               [face](Vec p, Vec out) { return face.look(p, out); }, 0.014F},
              pose);

    if (face.mouth.open > 0)
        scene.add({[face](Vec p) { return face.teeth(p); },
                   {{-0.5F, -1, 0.4F}, {0.5F, -0.4F, 1}},
                   [](Vec, Vec) -> Look {
                       return {colour(0xe8dcc0), Stuff::SKIN, 1};
                   },
                   0.010F},
                  pose);

    const Vec ahead{0, 0, 1}, viewer = pose.in_direction(unit(Vec{0.25F * face.eyes.glance, 0.02F, 1}));
    const Vec gaze = unit(mix(ahead, viewer, 0.75F));  // the eyeballs are larger than life
    const auto eyeball = [face](Vec p) { return ball(folded(p), face.eye(), face.eyeball()); };
    const auto look = [face, gaze](Vec p, Vec) -> Look {
        const Vec at = p.x > 0 ? face.eye() : face.eye() * Vec{-1, 1, 1};
        const Vec d = unit(p - at), off = d - gaze * dot(d, gaze);
        const float wide = 0.46F, r = std::acos(clamp(dot(d, gaze), -1, 1)) / wide;
        const Vec iris = colour(face.eyes.iris);
        const float rays = noise({std::atan2(off.y, off.x) * 7, r * 1.5F, 2});
        Vec c = mix(iris * 2.1F + Vec{0.03F, 0.03F, 0.02F}, iris * 0.8F, ramp(-0.25F, 0.30F, off.y)) *
                (0.6F + 0.8F * rays);
        c = mix(c, iris * 0.20F, ramp(0.72F, 0.98F, r));
        c = mix(colour(0x07060a), c, ramp(0.36F, 0.46F, r));
        Vec white = colour(face.eyes.white);
        white = mix(white, colour(0xc98a78), 0.55F * ramp(0.10F, 0.17F, std::abs(p.x - at.x)));
        c = mix(c, white, ramp(0.97F, 1.08F, r));
        // The upper lid throws its shadow.
        c = c * mix(1.F, 0.42F, ramp(0.02F, 0.085F, p.y - at.y));
        return {c, Stuff::EYE, 1};
    };
    const Vec middle = face.eye(), half{face.eyeball() * 1.1F, face.eyeball() * 1.1F, face.eyeball() * 1.1F};
    scene.add({eyeball, {Vec{-middle.x, middle.y, middle.z} - half, middle + half}, look, 0.012F}, pose);
}
