#include "face.h"

#include "shapes.h"

namespace {

constexpr Space HEAD{{-1.35F, -1.9F, -1.15F}, {1.35F, 1.25F, 1.35F}};
constexpr float MOUTH = -0.70F;  // its height
constexpr float NOSE = -0.42F;   // the height of its base

}  // namespace

/// Where the place would lie in an ordinary head.
Vec Face::fitted(Vec p) const {
    const float base = NOSE * nose.length;
    // The shorter the nose, the higher sits the mouth, else the upper lip grows long. The chin follows half
    // of that way.
    p.y -= (0.045F + 0.35F * std::max(1 - nose.length, 0.F)) *
           (ramp(base, base - 0.26F, p.y) - 0.5F * ramp(-0.74F, -1.05F, p.y));
    // Nobody's mouth is quite level.
    p.y -= 0.055F * mouth.crooked * p.x * ramp(-0.48F, -0.62F, p.y) * ramp(-1.0F, -0.82F, p.y);
    const float low = ramp(-0.15F, -0.80F, p.y);
    p.x /= width * mix(1, 0.96F * (jaw < 1 ? jaw * std::sqrt(jaw) : jaw), low);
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
    // Below the cheekbone and at the temple a head is hollow, the more the leaner it is.
    const float lean = clamp(1.25F - 0.45F * fullness, 0.1F, 1.2F);
    d += 0.036F * lean * spot(m, {0.52F, -0.52F, 0.44F}, 0.20F);
    return d + 0.030F * lean * spot(m, {0.64F, 0.22F, 0.34F}, 0.18F);
}

/// How high the edge of the upper lid stands: 1 is the outer corner of the eye, -1 the inner one.
float Face::upper_lid(float x) const {
    const float arch = std::max(1 - std::pow(std::abs(x + 0.12F * (1 - x * x)), 2.3F), -0.6F);
    return 0.068F * eyes.size * eyes.open * arch + (0.05F * eyes.slant + 0.012F) * x;
}

/// Below zero between the lids. Works in the eye's own measures.
float Face::lid_gap(Vec m) const {
    const Vec q = m - eye();
    const float x = q.x / eye_corner(), tilt = (0.05F * eyes.slant + 0.012F) * x;
    const float arch = std::max(1 - std::pow(std::abs(x - 0.10F * (1 - x * x)), 2.3F), -0.6F);
    const float lower = tilt - 0.064F * eyes.size * (0.5F + 0.5F * eyes.open) * arch;
    return std::max(q.y - upper_lid(x), lower - q.y) * 0.8F;
}

/// They stand on the edge of the upper lid and grow longer towards its outer end.
std::vector<Strand> Face::lashes() const {
    std::vector<Strand> all;
    if (eyes.lashes <= 0) return all;
    Dice dice(3);
    const float wide = eye_corner(), r = eyeball() + 0.030F;
    for (const float side : {-1.F, 1.F}) {
        for (int i = 0; i < 54; ++i) {
            const float x = dice.roll(-0.75F, 1.02F), y = upper_lid(x) + dice.roll(-0.004F, 0.006F);
            const float size = eyes.lashes * (0.035F + 0.055F * ramp(-0.6F, 0.9F, x)) * dice.roll(0.7F, 1.1F);
            const Vec root{x * wide, y, std::sqrt(std::max(r * r - x * x * wide * wide - y * y, 0.F))};
            const Vec ahead = unit(Vec{0.9F * x + 0.25F, 0.05F, 0.75F}), up{0.35F * x, 1, 0.1F};
            Strand lash{{}, 0.0042F, 0};
            for (int k = 0; k <= 4; ++k) {
                const float t = static_cast<float>(k) / 4;
                const Vec p = eye() + root + (ahead * t + up * (0.75F * t * t)) * size;
                lash.points.push_back({side * p.x, p.y, p.z});
            }
            all.push_back(std::move(lash));
        }
    }
    return all;
}

float Face::lids(Vec m) const {
    const float over = ball(m, eye(), eyeball() + 0.026F);
    return meet(carve(over, lid_gap(m), 0.012F), eye().z + 0.02F - m.z, 0.06F);
}

/// The line between the lips, half of it: 1 is the corner of the mouth.
Face::MouthLine Face::mouth_line(float x) const {
    x = std::abs(x) / (0.262F * mouth.width);
    const float dip = 0.011F * (std::exp(-x * x * 28) - 0.6F * std::exp(-std::pow((x - 0.42F) / 0.2F, 2.F)));
    return {MOUTH + mouth.smile * 0.09F * x * x - dip, std::pow(std::max(1 - x * x, 0.F), 0.7F)};
}

/// How far a place lies from that line: 1 is the edge of the upper lip, -1 that of the lower one.
float Face::lip(Vec m) const {
    const auto [line, thin] = mouth_line(m.x);
    // The upper lip rises to two peaks, the lower one is fullest in the middle.
    const float corner = clamp(std::abs(m.x) / (0.262F * mouth.width));
    const float bow = (1.04F - 0.16F * corner) * (1 - 0.26F * std::exp(-std::pow(m.x / 0.034F, 2.F)));
    const float high = m.y > line ? 0.062F * bow : 0.086F;
    const float over = m.y - line - 0.015F * mouth.open * thin;
    const float under = m.y - line + 0.105F * mouth.open * thin;
    return (over > 0 ? over : std::min(under, 0.F)) / (high * mouth.lips * (0.15F + 0.85F * thin));
}

/// Below zero where the mouth stands open.
float Face::mouth_gap(Vec m) const {
    const auto [line, thin] = mouth_line(m.x * 1.04F);
    const float low = line - 0.105F * mouth.open * thin, high = line + 0.015F * mouth.open * thin;
    return std::max({low - m.y, m.y - high, m.x - 0.235F * mouth.width, 0.60F - m.z});
}

float Face::teeth(Vec p) const {
    const Vec m = folded(fitted(p));
    const float arch = std::sqrt(m.x * m.x * 1.25F + std::pow(std::max(m.z - 0.44F, 0.F), 2.F)) - 0.400F;
    const float groove = 0.007F * std::pow(std::abs(std::cos(m.x * 31 / mouth.width)), 12.F);
    const float upper = std::abs(m.y - mouth_line(m.x).high - 0.03F) - 0.075F;
    return std::max({std::abs(arch) - 0.03F + groove, upper, 0.5F - m.z, mouth_gap(m) - 0.018F}) * 0.8F;
}

float Face::ear(Vec m) const {
    const Pose set({0.70F * width, -0.08F, -0.08F}, -10,
                   66 - 26 * ears.droop - 30 * ears.point * (1 - ears.droop), 9);
    const Vec q = set.in(m) / ears.size;
    const float tip = ears.point, slim = tip * (1 - ears.droop);
    // A leaf, hollow inside its rim, drawn out to a point for some peoples. Those that stand up are slender.
    float d = egg(q, {0.10F - 0.02F * slim, 0.03F + 0.03F * slim, 0},
                  {0.150F - 0.035F * slim, 0.27F - 0.04F * slim, 0.05F});
    if (tip > 0) {
        const Vec end = mix(Vec{0.34F, 0.62F, 0}, Vec{0.78F, 0.16F, 0}, ears.droop) * (0.55F + 0.75F * tip);
        const Vec bend = mix(Vec{0.20F, 0.32F, 0}, Vec{0.40F, 0.16F, 0}, ears.droop) * (0.55F + 0.75F * tip);
        const Bend leaf{{0.08F, 0.02F, 0}, bend, end};
        d = blend(d, leaf.tube({q.x, q.y, q.z * 3}, 0.19F - 0.035F * slim, 0.008F) * 0.42F, 0.05F);
        d = carve(d, leaf.tube({q.x, q.y, (q.z - 0.055F) * 1.6F}, 0.115F - 0.025F * slim, 0.0F), 0.03F);
    }
    d = carve(
        d,
        egg(q, {0.095F - 0.02F * slim, 0.06F, 0.06F}, {0.10F - 0.025F * slim, 0.21F - 0.03F * slim, 0.06F}),
        0.03F);
    d = blend(d, ball(q, {0.02F, -0.04F, 0.02F}, 0.035F), 0.04F);  // the small flap before the opening
    return d * ears.size;
}

float Face::with_nose(float d, Vec p) const {
    const float low = NOSE * nose.length, wide = nose.width;
    p.x -= 0.05F * nose.broken * std::exp(-std::pow((p.y + 0.12F) / 0.12F, 2.F));
    const Vec m = folded(p);
    const Vec top{0, 0.12F, 0.775F}, hump{0, -0.10F, 0.905F + 0.05F * nose.hump};
    const Vec tip{0, low + 0.045F + 0.07F * nose.upturned, 1.035F - 0.14F * nose.flat + nose.reach};
    const Vec base{0, low + 0.012F, 0.98F - 0.14F * nose.flat};
    const Vec wing{0.096F * wide, low + 0.026F, 0.945F - 0.06F * nose.flat};
    const Vec nostril{0.060F * wide, low - 0.044F + 0.02F * nose.upturned, 0.955F - 0.08F * nose.flat};

    d = blend(d, limb(p, {0, 0.02F, 0.72F}, {0, low + 0.08F, 0.84F}, 0.09F * wide, 0.135F * wide), 0.10F);
    d = blend(d, limb(p, top, hump, 0.058F * wide, 0.066F * wide), 0.12F);
    d = blend(d, limb(p, hump, tip, 0.070F * wide, 0.090F * std::sqrt(wide)), 0.10F);
    d = blend(d, limb(p, base, {0, low - 0.03F, 0.86F}, 0.050F, 0.06F), 0.07F);
    d = blend(d, egg(m, wing, {0.062F * wide, 0.058F, 0.095F}), 0.065F);
    return carve(d, egg(m, nostril, {0.028F * wide, 0.028F, 0.05F}), 0.022F);
}

/// How deep the folds are that come with the years and with laughing.
float Face::folds(Vec p) const {
    const Vec m = folded(p);
    const Bend cheek{{0.16F * nose.width, NOSE * nose.length + 0.03F, 0.90F},
                     {0.29F, -0.50F, 0.82F},
                     {0.34F, -0.76F, 0.70F}};
    const float laughed = 0.25F + 0.6F * age + 0.5F * std::max(mouth.smile, 0.F);
    float deep =
        0.020F * laughed * std::exp(-std::pow(std::max(cheek.tube(m, 0.02F, 0.02F), 0.F) / 0.055F, 2.F));
    if (age <= 0.3F || p.z <= 0) return deep;

    const float forehead = ramp(0.30F, 0.42F, p.y) * ramp(0.74F, 0.60F, p.y) * ramp(0.5F, 0.25F, m.x);
    const float temple =
        ramp(0.47F, 0.53F, m.x) * ramp(0.70F, 0.58F, m.x) * ramp(0.16F, 0.06F, std::abs(m.y));
    const float below_eye = m.y + 0.155F + 0.3F * std::pow(m.x - 0.31F, 2.F);
    deep += (age - 0.3F) * 0.008F * forehead * std::sin(p.y * 62 + 4 * m.x * m.x);
    deep += (age - 0.3F) * 0.006F * temple * std::sin((m.y - 0.5F * (m.x - 0.5F)) * 75);
    deep += (age - 0.3F) * 0.012F * std::exp(-std::pow(below_eye / 0.022F, 2.F)) *
            ramp(0.20F, 0.12F, std::abs(m.x - 0.31F));
    return deep;
}

float Face::with_lips(float d, Vec p) const {
    const Vec m = folded(p);
    const float v = lip(m), thin = mouth_line(m.x).thin;
    const float swell = std::max(1 - std::pow((std::abs(v) - 0.42F) / 0.80F, 2.F), 0.F);
    d -= (v > 0 ? 0.022F : 0.034F) * mouth.lips * thin * swell * swell;
    if (mouth.open > 0) {
        d = carve(d, mouth_gap(m), 0.012F);
    } else {
        d += 0.026F * std::exp(-std::pow(v / 0.18F, 2.F)) * ramp(0.31F, 0.22F, m.x / mouth.width);
    }
    // Hollows below the lower lip, at the corners, and from the nose down
    d += 0.014F * std::exp(-std::pow((v + 1.55F) / 0.45F, 2.F)) * thin;
    d += 0.020F * spot(m, {0.265F * mouth.width, MOUTH + 0.09F * mouth.smile, 0.80F}, 0.05F);
    const float below_nose = ramp(-0.60F, -0.55F, p.y) * ramp(NOSE, NOSE - 0.06F, p.y);
    return d + 0.010F * std::exp(-std::pow(m.x / 0.028F, 2.F)) * below_nose;
}

float Face::with_lids(float d, Vec m) const {
    d = blend(d, lids(m), m.y > eye().y ? 0.045F : 0.10F - 0.04F * age);
    const Vec q = m - eye();
    if (q.y <= 0 || q.z <= 0) return d;
    const float over = lid_gap(m) - 0.048F * eyes.size;  // the fold of the upper lid
    return d + 0.016F * std::exp(-std::pow(over / 0.014F, 2.F)) * ramp(0.22F, 0.12F, std::abs(q.x));
}

float Face::shape(Vec world) const {
    const float far = length(world - Vec{0, -0.1F, 0});
    if (world.y > -1.6F && far > 1.75F) return far - 1.55F;
    const Vec p = fitted(world), m = folded(p), side = folded(world);
    const float throat = limb(p, {0, -0.70F, -0.16F}, {0, -1.9F, -0.34F}, 0.40F * neck, 0.46F * neck);
    float d = blend(skull(world), throat, 0.14F);
    if (d > 0.5F + nose.reach) return std::min(d, ear(side));

    d = blend(d, limb(m, {0.08F, 0.175F, 0.78F}, {0.50F, 0.20F, 0.56F}, 0.055F + 0.045F * brow), 0.13F);
    d = carve(d, egg(m, {0.30F, -0.01F, 0.90F}, {0.19F, 0.120F, 0.135F}), 0.11F);  // hollows for the eyes
    d = blend(d, ball(m, {0.50F, -0.01F, 0.535F}, 0.13F), 0.09F);
    d = blend(d, egg(p, {0, -0.64F, 0.56F}, {0.34F, 0.32F, 0.338F}), 0.13F);  // the mouth stands forward
    d = with_nose(d, p) + folds(p);
    if (p.z > 0.5F) d = with_lips(d, p);
    return blend(with_lids(d, side), ear(side), 0.04F);
}

Vec Face::complexion(Vec world) const {
    const Vec p = fitted(world), m = folded(p);
    const Vec flesh = colour(skin);
    Vec c = mix(flesh, flesh * Vec{0.92F, 0.86F, 0.82F}, rough(p * 5));
    // Small red places, as all living skin has them
    c = mix(c, c * Vec{1.04F, 0.88F, 0.84F}, 1.2F * clamp(noise(p * 17) * noise(p * 31) * 2 - 0.25F));
    // Painters part a face in three: golden above, red in the middle, cool below.
    c = mix(c, c * Vec{1.03F, 1.02F, 0.94F}, ramp(0.15F, 0.45F, p.y));
    c = mix(c, c * Vec{0.90F, 0.95F, 1.02F}, 0.8F * ramp(-0.60F, -0.95F, p.y));
    // A hollow below the cheekbone
    c = mix(c, c * Vec{0.80F, 0.70F, 0.68F},
            clamp(0.75F - 0.35F * fullness, 0, 0.4F) * spot(m, {0.52F, -0.52F, 0.42F}, 0.20F));
    const float cheeks = spot(m, {0.40F, -0.25F, 0.66F}, 0.26F), tip = spot(p, {0, -0.36F, 1.08F}, 0.15F);
    const float ears_ = spot(folded(world), {0.86F, -0.05F, -0.15F}, 0.28F);
    // Blood reddens the skin but hardly darkens it.
    const Vec blood = colour(blush) * mix(1.F, flesh.sum() / colour(blush).sum(), 0.75F);
    c = mix(c, blood, clamp(ruddy * (0.42F * cheeks + 0.40F * tip + 0.45F * ears_)));
    return mix(c, c * Vec{0.62F, 0.45F, 0.46F},
               (0.25F + 0.35F * age) * spot(m, {0.30F, -0.02F, 0.78F}, 0.16F));
}

Look Face::look(Vec world, Vec out) const {
    const Vec p = fitted(world), m = folded(p), side = folded(world);
    Look made{complexion(world), Stuff::SKIN, 0.38F};
    Vec& c = made.colour;

    const float lashes = 0.007F + 0.016F * ramp(-0.12F, 0.14F, side.x - eye().x);  // longest at the outer end
    const bool at_lids = std::abs(side.z - eye().z) < 0.3F && length(side - eye()) < eyeball() + 0.05F &&
                         lid_gap(side) < (side.y > eye().y ? lashes : 0.012F);
    if (at_lids) {
        c = side.y > eye().y ? colour(0x2a1410) : mix(c, colour(0xa85a4c), 0.5F);
        made.gloss = side.y > eye().y ? 0.2F : 1.4F;  // the lower lid is wet
    }
    if (const float v = std::abs(lip(m)); m.x < 0.262F * mouth.width && v < 1.25F && p.z > 0.6F) {
        const float full = ramp(1.25F, 0.55F, v) * ramp(0.262F, 0.19F, m.x / mouth.width);
        const Vec red = colour(mouth.colour) * (m.y > mouth_line(m.x).high ? 0.68F : 0.88F);
        c = mix(c, red, 0.95F * full) * mix(0.30F, 1.F, ramp(0.02F, 0.17F, v));
        made.gloss = mix(made.gloss, 0.9F, full);
        if (mouth.open > 0 && mouth_gap(m) < 0.004F) c = colour(0x4a1614);
    }
    // Skin shines where it is tight over bone.
    made.gloss += 0.35F * spot(p, {0, NOSE * nose.length + 0.06F, 1.05F}, 0.09F) +
                  0.22F * spot(m, {0.46F, -0.14F, 0.66F}, 0.13F);
    const Vec nostril{0.06F * nose.width, NOSE * nose.length - 0.06F, 0.94F};
    c *= 1 - 0.6F * ramp(0.F, -0.5F, out.y) * ramp(0.25F, 0.6F, spot(m, nostril, 0.028F * nose.width));

    const float scalp = hair_grounds.empty() ? 0 : ramp(0.06F, 0.03F, skull(world));  // not on the ears
    for (const auto& [grows, dark] : hair_grounds) {
        const float covered = scalp * grows(world);
        c = mix(c, dark, covered);
        made.gloss *= 1 - covered;
    }
    for (const auto& mark : marks) mark(made, p);
    return made;
}

namespace {

/// An eyeball with its iris turned to the gaze.
Look eyeball_look(const Face& face, Vec gaze, Vec p) {
    constexpr float IRIS = 0.55F;  // its half width as an angle
    const Vec at = p.x > 0 ? face.eye() : face.eye() * Vec{-1, 1, 1};
    const Vec d = unit(p - at), off = d - gaze * dot(d, gaze), iris = colour(face.eyes.iris);
    const float r = std::acos(clamp(dot(d, gaze), -1, 1)) / IRIS;
    const float rays = noise({std::atan2(off.y, off.x) * 7, r * 1.5F, 2});

    const Vec lit = iris * 1.7F + Vec{0.02F, 0.02F, 0.015F};
    Vec c = mix(lit, iris * 0.8F, ramp(-0.25F, 0.30F, off.y)) * (0.6F + 0.8F * rays);
    c = mix(c, iris * 0.20F, ramp(0.72F, 0.98F, r));
    c = mix(colour(0x07060a), c, ramp(0.36F, 0.46F, r));
    const float corner = ramp(0.10F, 0.17F, std::abs(p.x - at.x));
    c = mix(c, mix(colour(face.eyes.white), colour(0xc98a78), 0.55F * corner), ramp(0.97F, 1.08F, r));
    // The upper lid throws its shadow.
    return {c * mix(0.86F, 0.34F, ramp(-0.01F, 0.075F, p.y - at.y)), Stuff::EYE, 1};
}

}  // namespace

void add_face(Scene& scene, const Face& face, const Pose& pose) {
    const auto skin = [face](Vec p, Vec out) { return face.look(p, out); };
    scene.add({[face](Vec p) { return face.shape(p); }, HEAD, skin, 0.014F}, pose);

    if (face.mouth.open > 0) {
        const auto enamel = [](Vec, Vec) { return Look{colour(0xf4ecda), Stuff::SKIN, 1}; };
        const Space mouth{{-0.5F, -1, 0.4F}, {0.5F, -0.4F, 1}};
        scene.add({[face](Vec p) { return face.teeth(p); }, mouth, enamel, 0.010F}, pose);
    }

    if (const auto lashes = face.lashes(); !lashes.empty())
        scene.add(Hair{lashes, [](float, float, Vec) { return colour(0x1c0f0c); }, 0.1F}, pose);

    const Vec ahead{0, 0, 1}, viewer = pose.in_direction(unit(Vec{0, 0.08F, 1}));
    const Vec gaze = unit(mix(ahead, viewer, 0.75F));  // the eyeballs are larger than life
    const Vec eye = face.eye(), room = Vec{1.1F, 1.1F, 1.1F} * face.eyeball();
    const Space both{eye * Vec{-1, 1, 1} - room, eye + room};
    scene.add({[face](Vec p) { return ball(folded(p), face.eye(), face.eyeball()); }, both,
               [face, gaze](Vec p, Vec) { return eyeball_look(face, gaze, p); }, 0.012F},
              pose);
}
