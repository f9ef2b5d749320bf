#include "hair.h"

#include <numbers>
#include <utility>

namespace {

constexpr int POINTS = 12;
constexpr float TURN = 2 * std::numbers::pi_v<float>;

Vec outward(const Shape& shape, Vec p) {
    constexpr float STEP = 0.01F;
    const Vec a{1, -1, -1}, b{-1, -1, 1}, c{-1, 1, -1}, d{1, 1, 1};
    return unit(a * shape(p + a * STEP) + b * shape(p + b * STEP) + c * shape(p + c * STEP) +
                d * shape(p + d * STEP));
}

/// Places strewn evenly over a surface, as many as the density there allows.
std::vector<Vec> strewn(const Growth& growth, Dice& dice) {
    std::vector<Triangle> skin;
    std::vector<float> sums;
    float sum = 0;
    for (const Triangle& t : surface_of(growth.ground, growth.space, 0.045F)) {
        if (growth.roots((t.a + t.b + t.c) / 3) <= 0) continue;
        skin.push_back(t);
        sum += length(cross(t.b - t.a, t.c - t.a));
        sums.push_back(sum);
    }
    std::vector<Vec> places;
    for (int tries = 0;
         !skin.empty() && static_cast<int>(places.size()) < growth.count && tries < growth.count * 8;
         ++tries) {
        const auto found = std::lower_bound(sums.begin(), sums.end() - 1, dice.roll() * sum) - sums.begin();
        const Triangle& t = skin[static_cast<std::size_t>(found)];
        float u = dice.roll(), v = dice.roll();
        if (u + v > 1) u = 1 - u, v = 1 - v;
        const Vec place = t.a + (t.b - t.a) * u + (t.c - t.a) * v;
        if (dice.roll() < growth.roots(place)) places.push_back(place);
    }
    return places;
}

/// The way of one hair, kept above the ground.
std::vector<Vec> path(const Growth& growth, Vec root, float lift, Dice& dice) {
    const Vec out = outward(growth.ground, root);
    const float wild_x = dice.roll(-1, 1), wild_y = dice.roll(-1, 1), wild_z = dice.roll(-1, 1);
    const Vec wild = Vec{wild_x, wild_y, wild_z} * growth.wild;
    const float size = growth.length(root) / (POINTS - 1) * (1 + 0.25F * wild_x);
    Vec way = unit(growth.way(root, 0) + out * 0.5F + wild);
    std::vector<Vec> points{root - out * 0.01F};
    for (int i = 1; i < POINTS; ++i) {
        const float along = static_cast<float>(i) / (POINTS - 1);
        way = unit(mix(unit(growth.way(points.back(), along) + wild), way, growth.stiff));
        Vec next = points.back() + way * size;
        const float wanted = lift * std::min(along * 4, 1.F), high = growth.ground(next);
        if (high < wanted) {
            next += outward(growth.ground, next) * (wanted - high);
            way = unit(next - points.back());
        }
        points.push_back(next);
    }
    return points;
}

}  // namespace

std::vector<Strand> strands_of(const Growth& growth) {
    Dice dice(growth.seed);
    const std::vector<Vec> roots = strewn(growth, dice);
    struct Lock {
        std::vector<Vec> points;
        float shade, phase;
    };
    std::vector<Lock> locks;
    const std::size_t count = std::min(static_cast<std::size_t>(growth.locks), roots.size());
    for (std::size_t i = 0; i < count; ++i) {
        const float near = ramp(0, 0.45F, growth.length(roots[i]));  // short hair lies close
        const float lift = growth.lift * near * dice.roll(0.15F, 1), phase = dice.roll(0, TURN),
                    shade = dice.roll();
        locks.push_back({path(growth, roots[i], lift, dice), shade, phase});
    }
    std::vector<Strand> strands;
    for (const Vec root : roots) {
        // Between two locks a hair may join either, so that they overlap.
        const Lock *nearest = nullptr, *next = nullptr;
        float near = 1e9F, second = 1e9F;
        for (const Lock& lock : locks) {
            const Vec off = lock.points[0] - root;
            const float far = dot(off, off);
            if (far < near) {
                next = std::exchange(nearest, &lock);
                second = std::exchange(near, far);
            } else if (far < second) {
                next = &lock;
                second = far;
            }
        }
        if (next && dice.roll() < 0.5F * near / std::max(second, 1e-9F)) nearest = next;
        Strand strand{{},
                      growth.thick * dice.roll(0.6F, 1.2F),
                      clamp(mix(0.5F, nearest->shade, 0.75F) + dice.roll(-0.25F, 0.25F))};
        const Vec off = root - nearest->points[0];
        const float shorter = dice.roll(1 - growth.ragged, 1), spread = dice.roll(0.6F, 1.2F);
        const float gather = growth.gather * std::min(0.4F + 1.8F * growth.length(root), 1.F);
        for (int i = 0; i < POINTS; ++i) {
            const float along = static_cast<float>(i) / (POINTS - 1) * shorter, place = along * (POINTS - 1);
            const auto low = std::min(static_cast<std::size_t>(place), static_cast<std::size_t>(POINTS - 2));
            Vec p = mix(nearest->points[low], nearest->points[low + 1], place - static_cast<float>(low));
            p += off * (spread * (1 - gather * ramp(0, 0.9F, along)));
            const float angle = nearest->phase + along * growth.waves * TURN;
            p += Vec{std::cos(angle), 0.4F * std::sin(angle * 0.7F), std::sin(angle)} *
                 (growth.wave * std::min(along * 3, 1.F));
            if (const float high = growth.ground(p); i > 0 && high < 0.01F)
                p += outward(growth.ground, p) * (0.01F - high);
            strand.points.push_back(p);
        }
        strands.push_back(std::move(strand));
    }
    return strands;
}

std::vector<Strand> tail(const Bend& bend, float from, float to, int count, std::uint32_t seed, float thick) {
    Dice dice(seed);
    std::vector<Strand> strands;
    for (int i = 0; i < count; ++i) {
        const float angle = dice.roll(0, TURN), r = std::sqrt(dice.roll()), drift = dice.roll(-1, 1),
                    end = dice.roll(0.75F, 1);
        Strand strand{{},
                      thick * dice.roll(0.8F, 1.2F),
                      clamp(0.5F + 0.35F * std::sin(angle * 3) + dice.roll(-0.15F, 0.15F))};
        for (int k = 0; k < POINTS; ++k) {
            const float t = static_cast<float>(k) / (POINTS - 1) * end;
            const Vec along = unit(bend.along(t)), side = unit(cross(along, {0.1F, 0.2F, 1})),
                      up = cross(side, along);
            const float a = angle + drift * t,
                        wide = r * mix(from, to, t) * (0.75F + 0.6F * std::sin(std::min(t * 4, 2.6F)));
            strand.points.push_back(bend.at(t) + (side * std::cos(a) + up * std::sin(a)) * wide);
        }
        strands.push_back(std::move(strand));
    }
    return strands;
}

std::vector<Strand> braid(const Bend& bend, float from, float to, float turns, std::uint32_t seed) {
    constexpr int STEPS = 84;
    const auto wide_at = [&](float t) {
        return mix(from, to, t) * (1 + 0.08F * std::sin(t * 23 + 2 * from));
    };
    // The three parts swing from side to side, and each in turn lies above the others.
    const auto middle_at = [&](float t, int part) {
        const float phase = TURN * (t * turns + static_cast<float>(part) / 3), wide = wide_at(t);
        const Vec along = unit(bend.along(t)), side = unit(cross(along, {0.1F, 0.2F, 1})),
                  up = cross(side, along);
        return bend.at(t) + side * (wide * 0.60F * std::sin(phase)) -
               up * (wide * 0.42F * std::sin(2 * phase));
    };
    Dice dice(seed);
    std::vector<Strand> strands;
    for (int part = 0; part < 3; ++part) {
        for (int i = 0; i < 260; ++i) {
            const bool loose = i % 24 == 0;  // no braid is tidy
            const float angle = dice.roll(0, TURN), r = std::sqrt(dice.roll()) * (loose ? 1.2F : 1.F);
            Strand strand{{},
                          0.0050F * dice.roll(0.7F, 1.2F),
                          clamp(0.5F + 0.3F * std::sin(angle * 3) + dice.roll(-0.3F, 0.3F))};
            for (int k = 0; k <= STEPS; ++k) {
                const float t = static_cast<float>(k) / STEPS, wide = wide_at(t);
                const Vec ahead = unit(middle_at(t + 0.004F, part) - middle_at(t - 0.004F, part));
                const Vec flat = unit(cross(ahead, {0.1F, 0.2F, 1})), up = cross(flat, ahead);
                strand.points.push_back(middle_at(t, part) +
                                        (flat * std::cos(angle) + up * std::sin(angle)) * (r * wide * 0.47F));
            }
            strands.push_back(std::move(strand));
        }
    }
    return strands;
}

Dye dye(Tint tint) {
    return [dark = colour(tint.dark), light = colour(tint.light)](float along, float shade, Vec) {
        return mix(dark, light, clamp(0.10F + 0.50F * shade + 0.45F * along));
    };
}

void append(std::vector<Strand>& all, const std::vector<Strand>& more) {
    all.insert(all.end(), more.begin(), more.end());
}
