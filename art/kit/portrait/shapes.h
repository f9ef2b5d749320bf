#pragma once

#include <vector>

#include "vec.h"

// Soft shapes. Each function tells how far a point lies outside of a shape; inside the answer is negative.
// Several become one with `blend`; `carve` takes a shape away from another. Their last argument tells how
// far the two melt into each other.

inline float blend(float a, float b, float soft) {
    const float h = std::max(soft - std::abs(a - b), 0.F) / soft;
    return std::min(a, b) - h * h * soft * 0.25F;
}
inline float meet(float a, float b, float soft) { return -blend(-a, -b, soft); }
inline float carve(float from, float hollow, float soft) { return -blend(-from, hollow, soft); }
/// Only the skin of a shape, this thick.
inline float shell(float d, float thick) { return std::abs(d) - thick / 2; }

inline float ball(Vec p, Vec at, float r) { return length(p - at) - r; }

inline float egg(Vec p, Vec at, Vec r) {
    const Vec q = (p - at) / r;
    const float k = length(q), slope = length(q / r);
    return k * (k - 1) / std::max(slope, 1e-6F);
}

/// A thick line that may grow thinner.
inline float limb(Vec p, Vec a, Vec b, float ra, float rb) {
    const Vec along = b - a;
    const float t = clamp(dot(p - a, along) / dot(along, along));
    return length(p - a - along * t) - mix(ra, rb, t);
}
inline float limb(Vec p, Vec a, Vec b, float r) { return limb(p, a, b, r, r); }

/// A ring around the axis `up`.
inline float ring(Vec p, Vec at, Vec up, float r, float thick) {
    const Vec q = p - at;
    const float high = dot(q, up), wide = length(q - up * high) - r;
    return std::sqrt(wide * wide + high * high) - thick;
}

inline float box(Vec p, Vec at, Vec half, float round) {
    const Vec q = p - at;
    const Vec d{std::abs(q.x) - half.x + round, std::abs(q.y) - half.y + round,
                std::abs(q.z) - half.z + round};
    return length(largest(d, {})) + std::min(d.most(), 0.F) - round;
}

/// All that lies behind a plane.
inline float behind(Vec p, Vec at, Vec out) { return dot(p - at, out); }

/// A bend from a over b to c, and where on it a point is nearest.
struct Bend {
    Vec a, b, c;

    Vec at(float t) const { return a * ((1 - t) * (1 - t)) + b * (2 * t * (1 - t)) + c * (t * t); }
    Vec along(float t) const { return (b - a) * (2 * (1 - t)) + (c - b) * (2 * t); }
    float nearest(Vec p) const {
        float best = 0, least = 1e9F;
        for (int i = 0; i <= 4; ++i) {
            const float t = static_cast<float>(i) / 4;
            const Vec off = p - at(t);
            if (dot(off, off) < least) {
                least = dot(off, off);
                best = t;
            }
        }
        for (int i = 0; i < 3; ++i) {
            const Vec way = along(best);
            best = clamp(best + dot(p - at(best), way) / std::max(dot(way, way), 1e-6F) * 0.8F);
        }
        return best;
    }
    /// The thick line along the bend.
    float tube(Vec p, float ra, float rb) const {
        const float t = nearest(p);
        return length(p - at(t)) - mix(ra, rb, t);
    }
};

/// A thick line through many points, from the first thickness to the last.
inline float chain(Vec p, const std::vector<Vec>& points, float from, float to) {
    float d = 1e9F;
    const float count = static_cast<float>(points.size() - 1);
    for (std::size_t i = 0; i + 1 < points.size(); ++i) {
        const float a = static_cast<float>(i) / count, b = static_cast<float>(i + 1) / count;
        d = std::min(d, limb(p, points[i], points[i + 1], mix(from, to, a), mix(from, to, b)));
    }
    return d;
}
