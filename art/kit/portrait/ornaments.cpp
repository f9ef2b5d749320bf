#include "ornaments.h"

#include <numbers>

#include "gear.h"
#include "shapes.h"

namespace {

constexpr float PI = std::numbers::pi_v<float>;

/// Where the head ends, seen from its middle at some height.
Vec on_head(const Figure& who, float angle, float height, float over) {
    const Vec out{std::sin(angle), 0, std::cos(angle)};
    float r = 0.3F;
    while (r < 1.6F && who.face.skull(out * r + Vec{0, height, 0}) < over) r += 0.01F;
    return out * r + Vec{0, height, 0};
}

}  // namespace

void garland(Figure& who, int leaves, int flowers) {
    Dice dice(5);
    for (int i = 0; i < 34; ++i) {
        const float angle = (static_cast<float>(i) + dice.roll(-0.3F, 0.3F)) / 34 * 2 * PI,
                    up = dice.roll(-0.25F, 0.9F), far = dice.roll(0.26F, 0.40F);
        const float height = 0.56F + 0.06F * std::sin(static_cast<float>(i) * 1.9F);
        const Vec at = on_head(who, angle, height, 0.11F), out = unit(at * Vec{1, 0, 1});
        const Vec along =
                      unit(cross({0, 1, 0}, out) * (i % 2 == 0 ? 1.F : -1.F) + Vec{0, up, 0} + out * 0.35F),
                  to = at + along * far;
        const Space space{least(at, to) - Vec{0.2F, 0.2F, 0.2F}, largest(at, to) + Vec{0.2F, 0.2F, 0.2F}};
        const float tone = dice.roll(0.6F, 1.3F);
        const Material stuff = [c = colour(leaves) * tone](Vec p, Vec) -> Look {
            return {c * (0.8F + 0.4F * noise(p * 14)), Stuff::CLOTH, 0.8F};
        };
        who.put_on_head(stuff, space, 0.014F, [=](Vec p) { return leaf(p, at, to, out, 0.115F); });
        if (flowers != 0 && i % 5 == 2) {
            const Vec middle = at + out * 0.10F;
            who.put_on_head(
                [c = colour(flowers), middle](Vec p, Vec) -> Look {
                    return {mix(colour(0xf0c040), c, ramp(0.03F, 0.06F, length(p - middle))), Stuff::CLOTH,
                            0.5F};
                },
                Space::around(middle, {0.2F, 0.2F, 0.2F}), 0.012F,
                [=](Vec p) {
                    const Vec q = p - middle;
                    const float deep = dot(q, out);
                    const Vec flat = q - out * deep;
                    const Vec side = cross({0, 1, 0}, out);
                    const float a = std::atan2(flat.y, dot(flat, side)), r = length(flat);
                    return std::max(r - 0.09F - 0.05F * std::cos(a * 5),
                                    std::abs(deep - 0.25F * r) - 0.022F) *
                           0.6F;
                });
        }
    }
}

void stars(Figure& who, int count) {
    Dice dice(12);
    std::vector<std::pair<Vec, float>> places;
    for (int i = 0; i < count; ++i) {
        const float angle = dice.roll(0.5F, 2.6F) * (i % 2 == 0 ? 1.F : -1.F),
                    height = dice.roll(0.60F, 1.02F), size = dice.roll(0.013F, 0.026F);
        places.emplace_back(on_head(who, angle, height, 0.085F), size);
    }
    who.put_on_head(glow(0xe8f6ff, 2.5F), {{-1.3F, 0.4F, -1.4F}, {1.3F, 1.5F, 1.4F}}, 0.007F,
                    [places](Vec p) {
                        float d = 1;
                        for (const auto& [at, size] : places) d = std::min(d, ball(p, at, size));
                        return d;
                    });
}

void sun_crown(Figure& who, const Material& stuff, int rays) {
    std::vector<std::pair<Vec, Vec>> spikes;
    for (int i = 0; i < rays; ++i) {
        const float angle = (static_cast<float>(i) / static_cast<float>(rays - 1) - 0.5F) * 3.7F;
        const Vec from = on_head(who, angle, 0.58F, 0.08F);
        const float size = 0.34F + 0.34F * std::cos(angle * 0.75F) + (i % 2 == 0 ? 0.10F : -0.06F);
        spikes.emplace_back(from, from + unit(from * Vec{0.30F, 0, 0.12F} + Vec{0, 1, 0}) * size);
    }
    const auto skull = [face = who.face](Vec p) { return face.skull(p) - 0.08F; };
    who.put_on_head(stuff, {{-1.3F, 0.2F, -1.3F}, {1.3F, 1.8F, 1.4F}}, 0.014F, [=](Vec p) {
        float d = meet(shell(skull(p), 0.05F), std::abs(p.y - 0.53F - 0.03F * p.z) - 0.09F, 0.02F);
        for (const auto& [from, to] : spikes) d = std::min(d, limb(p, from, to, 0.085F, 0.006F));
        return d;
    });
}

void wings(Figure& who, Tint tint, float size) {
    for (const float side : {-1.F, 1.F}) {
        std::vector<Strand> feathers;
        for (int row = 0; row < 2; ++row) {
            for (int i = 0; i < 7; ++i) {
                const float t = static_cast<float>(i) / 6,
                            far = (row == 0 ? 1.25F : 0.75F) * (1 - 0.45F * t) * size;
                const Vec from{side * (0.92F + 0.03F * static_cast<float>(row)), 0.30F + 0.10F * (1 - t),
                               0.12F - 0.42F * t};
                const Vec way = unit({side * (0.30F + 0.10F * t), 1.05F - 0.75F * t, -0.35F - 0.75F * t});
                append(feathers,
                       feather({from, from + way * far * 0.5F + Vec{side * 0.10F, 0, 0}, from + way * far},
                               0.15F * size, static_cast<std::uint32_t>(i + 10 * row) + 1));
            }
        }
        who.put_on_head(Hair{feathers, dye(tint), 0.3F});
    }
}

void antlers(Figure& who, const Material& stuff) {
    const std::vector<Vec> beam{{0.42F, 0.85F, 0},
                                {0.75F, 1.15F, -0.10F},
                                {1.05F, 1.35F, -0.05F},
                                {1.22F, 1.70F, 0.05F},
                                {1.15F, 2.10F, 0.15F}};
    who.put_on_head(stuff, {{-1.8F, 0.6F, -0.5F}, {1.8F, 2.4F, 0.6F}}, 0.016F, [=](Vec p) {
        const Vec m = folded(p) + Vec{0.03F, 0, 0} * std::sin(p.y * 9);
        float d = chain(m, beam, 0.105F, 0.02F);
        d = blend(d, Bend{beam[1], {0.72F, 1.35F, 0.25F}, {0.60F, 1.62F, 0.30F}}.tube(m, 0.07F, 0.012F),
                  0.05F);
        d = blend(d, Bend{beam[2], {1.35F, 1.40F, 0.10F}, {1.55F, 1.62F, 0.20F}}.tube(m, 0.07F, 0.012F),
                  0.05F);
        d = blend(d, Bend{beam[3], {1.42F, 1.85F, 0}, {1.48F, 2.10F, 0}}.tube(m, 0.05F, 0.012F), 0.05F);
        return d + 0.02F * (rough(p * 7) - 0.5F);
    });
}

void ram_horns(Figure& who, const Material& stuff, float size) {
    std::vector<Vec> way;
    for (int i = 0; i <= 22; ++i) {
        const float t = static_cast<float>(i) / 22, angle = 1.75F + 5.3F * t, r = (0.56F - 0.36F * t) * size;
        way.push_back({0.80F + 0.50F * t * size + 0.10F * std::sin(3 * t),
                       0.22F + r * std::sin(angle) + 0.05F, -0.10F + r * std::cos(angle) * 1.05F});
    }
    who.put_on_head(stuff, {{-1.9F, -0.8F, -1.2F}, {1.9F, 1.2F, 1}}, 0.016F, [=](Vec p) {
        const Vec m = folded(p);
        float best = 1e9F, along = 0;
        for (std::size_t i = 0; i + 1 < way.size(); ++i) {
            const Vec step = way[i + 1] - way[i];
            const float t = clamp(dot(m - way[i], step) / dot(step, step)),
                        place = (static_cast<float>(i) + t) / 22;
            const float d = length(m - way[i] - step * t) - 0.235F * size * (1 - 0.86F * place);
            if (d < best) best = d, along = place;
        }
        return (best + 0.013F * std::sin(along * 150) * (1 - along)) * 0.85F;
    });
}

void wolf_pelt(Figure& who, Tint tint) {
    const Face face = who.face;
    const Pose head = who.head();
    const Shape pelt = [=](Vec world) {
        const Vec p = head.in(world), m = folded(p);
        float d = egg(p, {0, 0.46F, -0.16F}, {0.93F, 0.86F, 1.10F});
        d = blend(d, egg(p, {0, 1.00F, 0.42F}, {0.50F, 0.36F, 0.62F}), 0.25F);             // the wolf's brow
        d = blend(d, limb(p, {0, 0.98F, 0.80F}, {0, 0.84F, 1.36F}, 0.27F, 0.17F), 0.16F);  // muzzle
        d = blend(d, limb(m, {0.44F, 1.20F, 0.02F}, {0.60F, 1.66F, -0.10F}, 0.17F, 0.03F), 0.08F);  // ears
        d = blend(d, limb(m, {0.80F, 0.1F, -0.30F}, {0.95F, -1.2F, -0.30F}, 0.28F, 0.36F), 0.25F);
        d = carve(d, egg(p, {0, -0.30F, 0.85F}, {0.70F, 0.98F, 1.0F}), 0.06F);
        return d;
    };
    const Space space{{-2.2F, -2.4F, -1.8F}, {2.2F, 2.3F, 2}};
    who.put(cloth(tint.dark), space, 0.03F, pelt);
    Growth growth;
    growth.ground = pelt;
    growth.space = space;
    growth.roots = [head](Vec world) {
        const Vec p = head.in(world);
        return p.z > 1.30F && p.y > 0.70F                                 ? 0.F
               : egg(p, {0, -0.30F, 0.85F}, {0.66F, 0.94F, 1.0F}) < 0.02F ? 0.25F
                                                                          : 1.F;
    };
    growth.way = [head](Vec world, float along) {
        const Vec p = head.in(world);
        return head.out_direction(
            {0.9F * p.x, p.y > 0.6F ? 0.15F : -1.0F - 0.5F * along, -0.9F + 0.5F * (p.y < 0)});
    };
    growth.length = [head](Vec world) {
        const Vec p = head.in(world);
        return p.y > 0.55F ? (p.z > 0.6F ? 0.10F : 0.24F) : 0.45F;
    };
    growth.lift = 0.07F;
    growth.count = 30000;
    growth.locks = 900;
    growth.wild = 0.22F;
    who.put(Hair{strands_of(growth), dye(tint), 0.2F});
    // Nose, eyes and teeth of the wolf
    who.put_on_head(silk(0x17131a), Space::around({0, 0.93F, 1.5F}, {0.2F, 0.2F, 0.2F}), 0.012F, [](Vec p) {
        return egg(p, {0, 0.93F, 1.50F}, {0.12F, 0.085F, 0.08F});
    });
    who.put_on_head(glow(0xe0a020, 0.9F), {{-0.5F, 0.9F, 0.7F}, {0.5F, 1.3F, 1.1F}}, 0.010F, [](Vec p) {
        return egg(folded(p), {0.27F, 1.12F, 0.92F}, {0.085F, 0.05F, 0.07F});
    });
    who.put_on_head(bone(), {{-0.4F, 0.4F, 0.8F}, {0.4F, 0.9F, 1.6F}}, 0.010F, [](Vec p) {
        const Vec m = folded(p);
        float d = limb(m, {0.13F, 0.74F, 1.36F}, {0.13F, 0.52F, 1.38F}, 0.034F, 0.006F);
        for (const float z : {1.22F, 1.08F, 0.95F})
            d = std::min(d, limb(m, {0.19F, 0.74F, z}, {0.19F, 0.63F, z}, 0.030F, 0.006F));
        return d;
    });
}

void falcon(Figure& who, float side) {
    const Pose pose(who.body.shoulder(side) + Vec{0.02F * side, 0.42F, 0.25F}, 0, -side * 28, 0);
    const Shape bird = [](Vec p) {
        const Vec m = folded(p);
        float d = egg(p, {0, 0.55F, -0.05F}, {0.34F, 0.60F, 0.36F});
        d = blend(d, egg(m, {0.27F, 0.42F, -0.16F}, {0.13F, 0.58F, 0.30F}), 0.05F);  // folded wings
        d = blend(d, ball(p, {0, 1.20F, 0.06F}, 0.255F), 0.16F);
        return blend(d, limb(p, {0, 0.05F, -0.25F}, {0, -0.75F, -0.45F}, 0.17F, 0.12F), 0.1F);
    };
    const Space space{{-0.9F, -1.2F, -1}, {0.9F, 1.7F, 0.9F}};
    who.put_at(pose, cloth(0x5a4430), space, 0.025F, bird);
    Growth plumage;
    plumage.ground = bird;
    plumage.space = space;
    plumage.roots = [](Vec p) { return std::abs(p.x) < 0.19F && p.y > 1.02F && p.z > 0.22F ? 0.F : 1.F; };
    plumage.way = [](Vec p, float) { return Vec{0.3F * p.x, -1, -0.25F}; };
    plumage.length = [](Vec p) { return p.y > 1 ? 0.09F : 0.20F; };
    plumage.lift = 0.018F;
    plumage.wild = 0.05F;
    plumage.count = 12000;
    plumage.locks = 700;
    plumage.gather = 0.8F;
    Hair hair{strands_of(plumage),
              [](float along, float shade, Vec p) {
                  const bool breast = p.z > 0.02F && std::abs(p.x) < 0.25F && p.y < 1.12F;
                  const Vec own = breast ? mix(colour(0xe8d8b8), colour(0x6a4a30), ramp(0.62F, 0.7F, shade))
                                         : mix(colour(0x4a3524), colour(0x9a7650), shade);
                  return own * (0.7F + 0.5F * along);
              },
              0.2F};
    for (Strand& strand : hair.strands) {
        for (Vec& p : strand.points) p = pose.out(p);
    }
    hair.colour = [own = hair.colour, pose](float along, float shade, Vec p) {
        return own(along, shade, pose.in(p));
    };
    who.put(hair);
    who.put_at(pose, silk(0x3a3630), space, 0.012F, [](Vec p) {
        return Bend{{0, 1.19F, 0.26F}, {0, 1.21F, 0.44F}, {0, 1.07F, 0.44F}}.tube(p, 0.075F, 0.012F);
    });
    who.put_at(
        pose,
        [](Vec p, Vec) -> Look {
            return {
                length(folded(p) - Vec{0.145F, 1.26F, 0.29F}) < 0.035F ? colour(0x0a0806) : colour(0xe8a820),
                Stuff::EYE, 1};
        },
        space, 0.010F,
        [](Vec p) {
            return ball(folded(p), {0.125F, 1.25F, 0.235F}, 0.062F);
        });
    who.put_at(pose, leather(0xd8a838), space, 0.016F, [](Vec p) {
        return limb(folded(p), {0.12F, -0.05F, 0.05F}, {0.13F, -0.16F, 0.20F}, 0.06F, 0.04F);
    });
}

void hair_feather(Figure& who, float side, Tint tint, float size) {
    const Vec from{side * 0.78F, 0.42F, -0.15F};
    const Vec to = from + Vec{side * 0.45F, 0.95F, -0.25F} * size;
    who.put_on_head(Hair{feather({from, mix(from, to, 0.5F) + Vec{side * 0.16F, 0, 0}, to}, 0.17F * size),
                         dye(tint), 0.3F});
}

void bead(Figure& who, const Material& stuff, Vec at, float r) {
    who.put_on_head(stuff, Space::around(at, {r + 0.1F, 0.15F, r + 0.1F}), 0.012F, [=](Vec p) {
        const Vec q = p - at;
        return std::max(std::abs(std::sqrt(q.x * q.x + q.z * q.z) - r) - 0.03F, std::abs(q.y) - 0.09F) -
               0.012F;
    });
}

void blowing_horn(Figure& who, const std::vector<Vec>& way, const Material& stuff, const Material& rims,
                  float bell) {
    Vec low = way.front(), high = low;
    for (const Vec p : way) low = least(low, p), high = largest(high, p);
    const Vec room{bell + 0.1F, bell + 0.1F, bell + 0.1F};
    const Vec end = way.back(), out = unit(end - way[way.size() - 2]);
    who.put(stuff, {low - room, high + room}, 0.02F, [=](Vec p) {
        return std::max(
            carve(chain(p, way, 0.06F, bell), ball(p, end + out * bell * 0.6F, bell * 0.95F), 0.02F),
            dot(p - end, out) - 0.02F);
    });
    const Vec middle = way[way.size() / 2], along = unit(way[way.size() / 2 + 1] - middle);
    who.put(rims, {low - room, high + room}, 0.018F, [=](Vec p) {
        return std::min(ring(p, end, out, bell, 0.05F), ring(p, middle, along, 0.06F + bell * 0.47F, 0.045F));
    });
}

void crossbow(Figure& who, const Pose& place) {
    who.put_at(place, wood(0x6e4526), Space::around({}, {0.3F, 1.9F, 0.3F}), 0.02F, [](Vec p) {
        return box(p, {0, 0, 0}, {0.12F, 1.7F, 0.16F}, 0.05F);
    });
    const auto prod = [](Vec p) {
        return Bend{{0, 1.55F, 0}, {0.75F, 1.65F, 0}, {1.30F, 1.12F, 0}}.tube(
            {std::abs(p.x), p.y, p.z * 0.6F}, 0.10F, 0.05F);
    };
    who.put_at(place, metal(STEEL), {{-1.5F, 0.9F, -0.3F}, {1.5F, 1.9F, 0.3F}}, 0.018F, prod);
    who.put_at(place, cloth(0xe0d8c0), {{-1.5F, 0.4F, -0.3F}, {1.5F, 1.9F, 0.3F}}, 0.012F, [](Vec p) {
        return limb(folded(p), {0, 0.55F, 0.14F}, {1.28F, 1.12F, 0}, 0.02F);
    });
    who.put_at(place, polished(BRONZE), {{-0.4F, 1.3F, -0.3F}, {0.4F, 2.2F, 0.3F}}, 0.016F, [](Vec p) {
        return std::min(ring(p, {0, 1.95F, 0}, {0, 0, 1}, 0.17F, 0.04F),
                        box(p, {0, 1.60F, 0}, {0.17F, 0.14F, 0.19F}, 0.04F));
    });
}

void fire_arrow(Figure& who, Vec from, Vec to) {
    const Vec room{0.5F, 0.9F, 0.5F}, way = unit(to - from);
    const Space space{least(from, to) - room, largest(from, to) + room};
    who.put(wood(0xb08a5a), space, 0.016F, [=](Vec p) { return limb(p, from, to, 0.035F); });
    who.put(cloth(0x3a2a20), space, 0.014F, [=](Vec p) {
        return limb(p, to - way * 0.25F, to, 0.085F, 0.075F) + 0.02F * std::sin(p.y * 60);
    });
    who.put(
        [=](Vec p, Vec out) -> Look {
            const float high = p.y - to.y, core = clamp(out.z * 1.2F - 0.2F);
            return {mix(mix(colour(0xff5a10) * 1.3F, colour(0xffb030) * 2, core), colour(0xfff0a0) * 3,
                        core * ramp(0.35F, 0, high)),
                    Stuff::GLOW, 0};
        },
        space, 0.016F,
        [=](Vec p) {
            const Vec q = p - to;
            const float lick = 0.09F * std::sin(q.y * 7 + 1) * q.y + 0.05F * std::sin(q.y * 15) * q.y;
            return blend(egg({q.x + lick, q.y, q.z}, {0, 0.14F, 0}, {0.20F, 0.26F, 0.18F}),
                         limb({q.x + lick, q.y, q.z}, {0, 0.2F, 0}, {0, 0.72F, 0}, 0.13F, 0.0F), 0.1F);
        });
}

void mask(Figure& who, const Material& stuff) {
    const Face face = who.face;
    who.put_on_head(stuff, {{-1.1F, -1.6F, -1.3F}, {1.1F, 0, 1.4F}}, 0.018F, [face](Vec p) {
        const float ridge = 0.05F * std::exp(-std::pow(p.x / 0.16F, 2.F)) * ramp(-0.7F, -0.35F, p.y);
        const float cover = std::min(face.skull(p), limb(p, {0, -0.7F, -0.16F}, {0, -1.3F, -0.2F}, 0.55F)) -
                            0.10F - ridge -
                            0.15F * std::exp(-std::pow(p.x / 0.15F, 2.F)) * ramp(-1.0F, -0.45F, p.y);
        const float folds = 0.018F * std::sin(p.y * 26 + 9 * std::abs(p.x) + 3 * noise(p * 3));
        return std::max(shell(cover + folds, 0.06F),
                        p.y + 0.22F - 0.10F * std::abs(p.x) + 0.05F * std::cos(p.x * 9)) *
               0.9F;
    });
}

void monocle(Figure& who, const Material& frame, float side) {
    const Vec eye = who.face.eye() * Vec{side, 1, 1} + Vec{0.01F * side, -0.005F, 0.255F};
    who.put_on_head(frame, Space::around(eye + Vec{0.1F * side, -0.3F, 0}, {0.5F, 0.7F, 0.4F}), 0.012F,
                    [=](Vec p) {
                        return std::min(ring(p, eye, unit({0.18F * side, 0, 1}), 0.205F, 0.026F),
                                        limb(p, eye + Vec{0.20F * side, -0.05F, -0.02F},
                                             eye + Vec{0.42F * side, -0.75F, -0.25F}, 0.012F));
                    });
}

void bull_horns(Figure& who, const Material& stuff, float size) {
    const Bend horn{{0.50F, 0.58F, 0.12F}, {1.42F, 0.46F, 0.10F}, {1.28F, 1.36F, 0.42F}};
    who.put_on_head(stuff, {{-1.8F, 0, -0.7F}, {1.8F, 1.8F, 1}}, 0.016F, [=](Vec p) {
        const Vec m = folded(p);
        const float rings = 0.012F * std::sin(26 * m.x) * ramp(1.15F, 0.75F, m.x);
        return (horn.tube(m, 0.27F * size, 0.02F) + rings) * 0.85F;
    });
}
