#include "wear.h"

#include <numbers>

#include "gear.h"
#include "shapes.h"

namespace {

constexpr Space TRUNK{{-3.2F, -8.2F, -2.2F}, {3.2F, -0.9F, 2.6F}};
constexpr Vec NECK{0, -1.30F, -0.28F};

/// Below zero where the neck comes out of a shirt.
float neck_hole(Vec p, float open) {
    return egg(p, NECK + Vec{0, 0.1F, 0.25F * open},
               {0.52F + 0.35F * open, 0.35F + open, 0.62F + 0.5F * open});
}

constexpr float WAIST = -5.6F;

/// Folds that a pull draws into cloth: they run down from the shoulders and gather at the belt.
float folds(Vec p) {
    const float near = std::exp(-std::pow((p.y - WAIST) / 0.9F, 2.F));
    const float hanging = rough(Vec{p.x * 1.5F + 0.35F * p.y, p.y * 0.38F, p.z * 1.3F}) - 0.5F;
    const float gathered = std::sin(std::atan2(p.x, p.z + 0.6F) * 17 + 5 * rough(p));
    const float belt = ramp(0.16F, 0.45F, std::abs(p.y - WAIST));
    return (0.26F * hanging + 0.035F * near * gathered) * ramp(-1.6F, -2.6F, p.y) * belt;
}

/// Cloth does not follow every muscle: it hangs loosely from chest to belt, puffs above it and widens below.
float draped(const Body& body, Vec p, float loose) {
    const float puff = 0.10F * std::exp(-std::pow((p.y - WAIST - 0.55F) / 0.40F, 2.F));
    const Vec q{p.x / body.broad, p.y, p.z};
    const float slim = 0.35F + 0.65F * body.bulk;
    float d =
        blend(body.trunk(p), egg(q, {0, -3.7F, -0.36F}, {1.40F * slim, 1.8F, 0.98F * body.bulk}), 0.5F) -
        loose - puff;
    if (p.y < WAIST + 0.6F) {
        const float low = WAIST - p.y, angle = std::atan2(q.x, p.z + 0.6F);
        const float wide =
            1.36F * slim + 0.32F * std::max(low, 0.F) + 0.08F * std::sin(angle * 9) * clamp(low);
        d = blend(
            d,
            std::max((std::sqrt(q.x * q.x + std::pow((p.z + 0.4F) * 1.35F, 2.F)) - wide) * 0.7F, p.y - WAIST),
            0.25F);
    }
    return d;
}

/// Sharp creases between soft rolls, as heavy cloth lies.
float heavy_folds(float at) { return 1 - 2 * std::abs(std::sin(at)); }

/// Cloth that hangs from the crown in arcs behind the opening.
float hood_folds(Vec p) {
    const float behind_rim = p.z + 0.25F * std::abs(p.x) - 0.16F * p.y;
    const float hanging = ramp(1.3F, 0.1F, p.y) * ramp(1.0F, 0.5F, p.z);
    return 0.075F * hanging * heavy_folds(4.6F * behind_rim + 2.6F * rough(p * Vec{0.8F, 0.6F, 0.8F}));
}

/// Sleeves are wide, with folds where the elbow bends them.
float sleeves(const Body& body, Vec p, float loose) {
    const float rings = rough(Vec{p.x * 0.8F, p.y * 1.7F, p.z * 1.2F});
    return body.arms(p) - loose - 0.20F * (rings - 0.35F) * ramp(-2.0F, -3.0F, p.y);
}

}  // namespace

float seam(float a, float b, float thick) { return std::sqrt(a * a + b * b) - thick; }

void shirt(Figure& who, const Material& stuff, const Material& hem, float open) {
    const Body body = who.body;
    const auto whole = [body](Vec p) {
        return blend(draped(body, p, 0.06F) + folds(p), sleeves(body, p, 0.08F), 0.15F) * 0.9F;
    };
    if (open > 0.3F)
        who.put(who.skin(), {{-1.5F, -4, -1.5F}, {1.5F, -1, 1.6F}}, 0.035F,
                [body](Vec p) { return body.trunk(p); });
    who.put(stuff, TRUNK, 0.035F, [=](Vec p) { return carve(whole(p), neck_hole(p, open), 0.03F); });
    who.put(hem, {{-1.5F, -4, -1.5F}, {1.5F, -0.9F, 1.6F}}, 0.02F,
            [=](Vec p) { return seam(whole(p), neck_hole(p, open), 0.028F); });
}

void vest(Figure& who, const Material& stuff, const Material& hem, float open) {
    const Body body = who.body;
    const Material skin = who.skin();
    who.put(skin, TRUNK, 0.035F, [body](Vec p) { return body.shape(p); });
    const auto whole = [body](Vec p) { return draped(body, p, 0.10F) + folds(p); };
    const auto cut = [body, open](Vec p) {
        return std::min(neck_hole(p, open),
                        ball(folded(p), folded(body.shoulder(1)) + Vec{0.22F, -0.05F, 0}, 0.66F));
    };
    who.put(stuff, TRUNK, 0.03F, [=](Vec p) { return carve(whole(p), cut(p), 0.02F); });
    who.put(hem, TRUNK, 0.025F, [=](Vec p) { return seam(whole(p), cut(p), 0.045F); });
}

void tabard(Figure& who, const Material& stuff, const Material& hem) {
    const Body body = who.body;
    const auto whole = [body](Vec p) { return draped(body, p, 0.15F) + folds(p); };
    const auto side = [body](Vec p) {
        return std::abs(p.x) - (1.05F - 0.12F * std::exp(-std::pow((p.y - WAIST) / 1.2F, 2.F))) * body.broad;
    };
    who.put(stuff, TRUNK, 0.035F,
            [=](Vec p) { return std::max(carve(whole(p), neck_hole(p, 0.4F), 0.03F), side(p)); });
    who.put(hem, TRUNK, 0.025F, [=](Vec p) { return seam(whole(p), side(p), 0.055F); });
}

void collar(Figure& who, const Material& stuff, const Material& hem, float high) {
    const auto tube = [high](Vec p) {
        const Vec q = p - NECK;
        const float up = (q.y + 0.25F) / (high + 0.25F), r = 0.50F + 0.10F * std::max(up, 0.F);
        return std::sqrt(q.x * q.x + q.z * q.z * 0.92F) - r;
    };
    const auto top = [high](Vec p) { return p.y - NECK.y - high + 0.22F * ramp(0, 0.6F, p.z - NECK.z); };
    const Space space{{-1, -2.2F, -1.3F}, {1, -0.6F, 0.9F}};
    who.put(stuff, space, 0.02F, [=](Vec p) {
        return std::max({shell(tube(p), 0.07F), top(p), -2.0F - p.y});
    });
    who.put(hem, space, 0.016F, [=](Vec p) { return seam(tube(p), top(p), 0.032F); });
}

void breastplate(Figure& who, const Material& plate, const Material& rim) {
    const Body body = who.body;
    const auto whole = [body](Vec p) {
        const float keel = 0.10F * std::exp(-8 * p.x * p.x) * ramp(-0.2F, 0.6F, p.z);
        return blend(draped(body, p, 0.14F), body.trunk(p) - 0.13F, 0.1F) - keel;
    };
    // Open for the neck and the arms, and cut off above the waist
    const auto cut = [body](Vec p) {
        const Vec m = folded(p);
        return std::min({neck_hole(p, 0.45F), ball(m, folded(body.shoulder(1)) + Vec{0.12F, 0.10F, 0}, 0.62F),
                         p.y - WAIST - 0.75F + 0.12F * std::abs(p.x)});
    };
    who.put(plate, TRUNK, 0.03F, [=](Vec p) { return carve(whole(p), cut(p), 0.02F); });
    who.put(rim, TRUNK, 0.025F, [=](Vec p) { return seam(whole(p), cut(p), 0.050F); });
}

namespace {

/// Shoulder plates that lie over each other. Their lower edges are straight with rivets, or end in leaves as
/// long as `tip`.
void lames(Figure& who, const Material& plate, const Material& rim, int plates, float size, float tip) {
    constexpr float PI = std::numbers::pi_v<float>, RIVETS = PI / 9, LEAVES = PI / 4;
    for (const float side : {-1.F, 1.F}) {
        const Pose pose(who.body.shoulder(side) + Vec{0.02F * side, 0.04F, 0}, 0, 0, side * 14);
        const Space space = Space::around({0.15F * side, -0.2F, 0}, Vec{1.2F, 1.2F, 1.1F} * size);
        for (int i = 0; i < plates; ++i) {
            const float k = static_cast<float>(i);
            const Vec middle = Vec{side * 0.07F * k, 0.06F - 0.22F * k, 0} * size;
            const Vec radius = Vec{0.66F - 0.01F * k, 0.56F, 0.66F - 0.015F * k} * size;
            // From the middle of a leaf, where its vein runs, to the next one
            const auto off = [=](Vec p) {
                const float leaf = std::atan2(p.z - middle.z, p.x - middle.x) / LEAVES + 0.5F * k;
                return 2 * std::abs(leaf - std::round(leaf));
            };
            const auto dome = [=](Vec p) {
                const float vein = tip > 0 ? 0.035F * std::min(off(p) * 4, 1.F) : 0;
                return egg(p, middle, radius) - vein;
            };
            const auto edge = [=](Vec p) {
                return (middle.y + 0.02F * size - tip * (1 - std::pow(off(p), 1.6F)) - p.y) *
                       (tip > 0 ? 0.7F : 1);
            };
            who.put_at(pose, plate, space, 0.02F,
                       [=](Vec p) { return std::max(shell(dome(p), 0.05F), edge(p)); });
            who.put_at(pose, rim, space, 0.018F, [=](Vec p) {
                const float line = seam(dome(p), edge(p), (tip > 0 ? 0.028F : 0.042F) * size);
                if (tip > 0) return line;
                const float angle = std::round(std::atan2(p.z - middle.z, p.x - middle.x) / RIVETS) * RIVETS;
                const Vec out = Vec{std::cos(angle), 0, std::sin(angle)} * radius * 0.985F;
                return std::min(line, ball(p, middle + out + Vec{0, 0.13F * size, 0}, 0.035F * size));
            });
        }
    }
}

}  // namespace

void pauldrons(Figure& who, const Material& plate, const Material& rim, int plates, float size) {
    lames(who, plate, rim, plates, size, 0);
}

void leaf_plates(Figure& who, const Material& plate, const Material& rim) {
    lames(who, plate, rim, 3, 0.98F, 0.32F);
}

void gorget(Figure& who, const Material& plate, const Material& rim) {
    const auto cone = [](Vec p) {
        const Vec q = p - NECK;
        return (std::sqrt(q.x * q.x + q.z * q.z) - 0.56F - 0.75F * std::max(-q.y - 0.05F, 0.F)) * 0.8F;
    };
    const auto top = [](Vec p) { return p.y - NECK.y - 0.16F; };
    const auto low = [](Vec p) { return NECK.y - 0.62F + 0.25F * std::abs(p.x) - p.y; };
    const Space space{{-1.6F, -2.6F, -1.8F}, {1.6F, -1, 1.4F}};
    who.put(plate, space, 0.02F, [=](Vec p) { return std::max({shell(cone(p), 0.06F), top(p), low(p)}); });
    who.put(rim, space, 0.02F,
            [=](Vec p) { return std::min(seam(cone(p), top(p), 0.05F), seam(cone(p), low(p), 0.05F)); });
}

void fur_collar(Figure& who, Tint tint, float size) {
    const Shape roll = [size](Vec p) {
        const Vec q = p - NECK - Vec{0, -0.22F - 0.22F * std::abs(p.x) - 0.20F * std::max(p.z, 0.F), 0.05F};
        const float wide = std::sqrt(q.x * q.x * 0.62F + q.z * q.z) - 0.72F;
        return (std::sqrt(wide * wide + q.y * q.y) - 0.20F * size) * 0.8F;
    };
    const Space space{{-1.8F, -2.6F, -1.6F}, {1.8F, -1, 1.4F}};
    who.put(cloth(tint.dark), space, 0.03F, roll);
    Growth growth;
    growth.ground = roll;
    growth.space = space;
    growth.roots = [](Vec) { return 1.F; };
    growth.way = [](Vec p, float along) { return Vec{0.9F * p.x, 0.1F - 1.3F * along, 0.9F * p.z + 0.25F}; };
    growth.length = [size](Vec) { return 0.42F * size; };
    growth.lift = 0.12F;
    growth.count = 17000;
    growth.locks = 380;
    growth.wild = 0.35F;
    who.put(Hair{strands_of(growth), dye(tint), 0.2F});
}

void cloak(Figure& who, const Material& stuff, const Material& clasp) {
    const Body body = who.body;
    const auto whole = [body](Vec p) {
        // Over the shoulders, then down behind the arms
        const float cape = std::max(body.shape(p) - 0.17F, -2.30F - 0.125F * std::abs(p.x) - p.y);
        const float wave = 0.10F * std::sin(p.x * 5 + 2 * rough(p * 0.7F));
        const float sheet =
            egg(p, {0, -6.6F, -1.35F}, {2.5F * body.broad, 5.0F, 0.42F}) + wave * ramp(-2.5F, -4, p.y);
        return blend(cape, sheet, 0.35F);
    };
    const auto front = [](Vec p) {
        return p.z - 0.55F + 0.75F * (1.15F - std::abs(p.x)) + 0.32F * (p.y + 1.6F);
    };
    who.put(stuff, {{-3.4F, -9, -2.8F}, {3.4F, -0.9F, 2}}, 0.04F,
            [=](Vec p) { return std::max(carve(whole(p), neck_hole(p, 0.15F), 0.03F), front(p)); });
    for (const float side : {-1.F, 1.F}) {
        const Vec at{side * 0.98F * body.broad, -1.86F, 0.50F};
        who.put(clasp, Space::around(at, {0.2F, 0.2F, 0.2F}), 0.012F, [=](Vec p) {
            return egg(p, at, {0.15F, 0.15F, 0.08F});
        });
    }
}

void folded_hood(Figure& who, const Material& stuff) {
    const auto rolls = [](Vec p) {
        float d = 1e9F;
        for (int i = 0; i < 3; ++i) {
            const float k = static_cast<float>(i);
            const Vec q =
                p - NECK - Vec{0, -0.05F - 0.17F * k - 0.16F * std::max(p.z, 0.F) * (1 + 0.4F * k), 0};
            const float wide = std::sqrt(q.x * q.x * (0.80F - 0.08F * k) + q.z * q.z) - 0.56F - 0.13F * k;
            const float thick = 0.13F + 0.05F * rough({p.x * 2 + k * 7, p.y * 2, p.z * 2});
            d = blend(d, std::sqrt(wide * wide + q.y * q.y * 0.6F) - thick, 0.05F);
        }
        return d * 0.75F;
    };
    who.put(stuff, {{-1.7F, -2.7F, -1.7F}, {1.7F, -0.9F, 1.4F}}, 0.025F, rolls);
}

void hood(Figure& who, const Material& stuff, const Material& hem) {
    const Body body = who.body;
    const Pose head = who.head();
    const auto tent = [body, head](Vec world) {
        const Vec p = head.in(world);
        float d = egg(p, {0, 0.36F, -0.18F}, {1.02F, 1.04F, 1.22F});
        // It comes to a tip that sinks backwards, and its rim stands out over the brow.
        d = blend(d, limb(p, {0, 0.95F, -0.1F}, {0, 1.42F, -1.15F}, 0.42F, 0.10F), 0.45F);
        d = blend(d, limb(p, {0, 1.02F, 0.35F}, {0, 1.02F, 0.82F}, 0.30F, 0.20F), 0.35F);
        d = blend(d, limb(p, {0, 0, -0.3F}, {0, -1.3F, -0.35F}, 0.95F, 0.86F), 0.3F);
        // Below the neck it lies in rolls on the shoulders.
        const Vec q = world - NECK - Vec{0, -0.42F - 0.10F * std::abs(world.x), 0.05F};
        const float wide = std::sqrt(q.x * q.x * 0.55F + q.z * q.z) - 0.80F;
        d = blend(d, std::sqrt(wide * wide + q.y * q.y * 0.7F) - 0.24F, 0.22F);
        d = blend(d, body.trunk(world) - 0.12F, 0.30F);
        // There it is pulled towards the throat.
        const float away = 0.5F * std::abs(world.x) - world.y - 0.3F * world.z;
        const float pulled = heavy_folds(5.2F * away + 1.5F * rough(world * Vec{0.5F, 0.9F, 0.5F}));
        return (d + hood_folds(p) + 0.035F * pulled * ramp(-0.9F, -1.5F, world.y)) * 0.8F;
    };
    // Pointed above the brow and below the chin
    const auto face = [head](Vec world) {
        return egg(folded(head.in(world)), {-0.34F, -0.05F, 1.15F}, {1.13F, 1.42F, 1.30F});
    };
    const Space space{{-2.4F, -3, -2.4F}, {2.4F, 2.1F, 1.8F}};
    const auto low = [](Vec p) { return -2.25F - 0.10F * std::abs(p.x) - p.y; };
    who.put(stuff, space, 0.03F, [=](Vec p) { return std::max({shell(tent(p), 0.07F), -face(p), low(p)}); });
    who.put(hem, space, 0.02F, [=](Vec p) { return seam(tent(p), face(p), 0.055F); });
    // Its ends meet in a clasp.
    float depth = 1.6F;
    while (depth > -0.5F && tent(head.out({0, -1.44F, depth})) > 0.04F) depth -= 0.02F;
    const Vec clasp = head.out({0, -1.44F, depth});
    who.put(hem, Space::around(clasp, {0.4F, 0.4F, 0.3F}), 0.014F, [clasp](Vec p) {
        return std::min(egg(p, clasp, {0.17F, 0.17F, 0.10F}), ring(p, clasp, {0, 0, 1}, 0.19F, 0.035F));
    });
}

void strap(Figure& who, const Material& stuff, float side, float wide) {
    const Body body = who.body;
    who.put(stuff, TRUNK, 0.025F, [=](Vec p) {
        const float across = std::abs(0.8F * side * p.x + 0.6F * (p.y + 2.9F)) - wide;
        return std::max(draped(body, p, 0.17F), across * 0.9F);
    });
}

void belt(Figure& who, const Material& stuff, const Material& buckle) {
    const Body body = who.body;
    const auto around = [body](Vec p) { return draped(body, p, 0.22F); };
    who.put(stuff, {{-2.4F, -6.2F, -1.8F}, {2.4F, -5, 1.6F}}, 0.025F,
            [=](Vec p) { return std::max(around(p), std::abs(p.y - WAIST) - 0.20F); });
    who.put(buckle, {{-0.5F, -6.1F, 0}, {0.5F, -5.1F, 1.6F}}, 0.018F, [=](Vec p) {
        const float frame = std::abs(box(p, {0, WAIST, 0}, {0.30F, 0.28F, 2}, 0.1F)) - 0.05F;
        return std::max({frame, std::abs(around(p)) - 0.06F, -p.z});
    });
}

void necklace(Figure& who, const Material& bead, int count, float size, float low, float long_) {
    const Body body = who.body;
    std::vector<Vec> places;
    for (int i = 0; i < count; ++i) {
        const float a = (static_cast<float>(i) + 0.5F) / static_cast<float>(count) * 2 - 1;
        Vec p{a * 0.80F, -1.62F - low * (1 - a * a), 1.6F};
        while (p.z > -0.5F && body.trunk(p) > 0.08F + size * 0.5F) p.z -= 0.02F;
        places.push_back(p);
    }
    who.put(bead, {{-1.2F, -3.6F, -0.6F}, {1.2F, -1.1F, 1.8F}}, 0.016F, [places, size, long_](Vec p) {
        float d = 1e9F;
        for (const Vec at : places)
            d = std::min(d, egg(p, at - Vec{0, size * (long_ - 1), 0}, {size, size * long_, size}));
        return d;
    });
}

void sack(Figure& who, float side, const Material& stuff, const Material& loot) {
    const Vec middle{side * 2.0F, -1.5F, -1.9F}, neck{side * 1.35F, -0.95F, -0.75F};
    who.put(stuff, {{-4, -3.5F, -3.4F}, {4, 0.6F, 0}}, 0.035F, [=](Vec p) {
        const float creases = 0.10F * (rough(p * Vec{2.5F, 1.2F, 2.5F}) - 0.5F);
        return blend(egg(p, middle, {1.35F, 1.5F, 1.1F}), limb(p, middle, neck, 0.8F, 0.26F), 0.5F) + creases;
    });
    // What did not fit in: a goblet and some plates
    const Pose top(middle + Vec{-0.15F * side, 1.45F, 0.45F}, 0, 0, 18 * side);
    who.put_at(top, loot, Space::around({0, 0.2F, 0}, {0.5F, 0.9F, 0.5F}), 0.015F, [](Vec p) {
        const float cup = std::max(shell(egg(p, {0, 0.62F, 0}, {0.30F, 0.40F, 0.30F}), 0.05F), p.y - 0.72F);
        return std::min({cup, limb(p, {0, -0.4F, 0}, {0, 0.28F, 0}, 0.07F),
                         ring(p, {0, 0.05F, 0}, {0, 1, 0}, 0.07F, 0.05F)});
    });
    who.put_at(Pose(middle + Vec{0.45F * side, 1.35F, 0.5F}, -20, -25 * side, 0), loot,
               Space::around({}, {0.7F, 0.7F, 0.2F}), 0.02F,
               [](Vec p) { return std::max(ball(p, {}, 0.52F), std::abs(p.z) - 0.04F); });
}
