#include "materials.h"

#include "shapes.h"

Material cloth(int shade) {
    return [c = colour(shade)](Vec p, Vec) -> Look {
        return {c * (0.82F + 0.36F * rough(p * Vec{3, 1.5F, 3})), Stuff::CLOTH, 0.25F};
    };
}

Material wool(int shade) {
    return [c = colour(shade)](Vec p, Vec) -> Look {
        const float weave =
            0.5F + 0.25F * std::sin((p.x + p.y * 0.6F) * 70) + 0.25F * std::sin((p.y - p.x * 0.6F) * 70);
        return {c * (0.70F + 0.35F * weave * rough(p * 9) + 0.25F * rough(p * 2)), Stuff::CLOTH, 0.05F};
    };
}

Material silk(int shade) {
    return [c = colour(shade)](Vec p, Vec) -> Look {
        return {c * (0.85F + 0.3F * rough(p * Vec{4, 1, 4})), Stuff::CLOTH, 0.7F};
    };
}

Material leather(int shade) {
    return [c = colour(shade)](Vec p, Vec) -> Look {
        const float worn = rough(p * 3), grain = noise(p * 38);
        return {mix(c * 0.55F, c * 1.35F, worn * 0.8F + grain * 0.25F), Stuff::CLOTH, 0.9F};
    };
}

Material metal(int shade) {
    return [c = colour(shade)](Vec p, Vec) -> Look {
        const float worn = rough(p * Vec{4, 7, 4}), scratch = ramp(0.80F, 0.95F, noise(p * Vec{60, 6, 20}));
        return {c * (0.62F + 0.55F * worn + 0.25F * scratch), Stuff::METAL, 0.30F + 0.35F * worn};
    };
}

Material polished(int shade) {
    return [c = colour(shade)](Vec p, Vec) -> Look {
        return {c * (0.85F + 0.25F * rough(p * 6)), Stuff::METAL, 0.72F};
    };
}

Material mail(int shade) {
    return [c = colour(shade)](Vec p, Vec) -> Look {
        constexpr float RING = 0.085F;
        const float row = std::floor(p.y / RING), shift = std::fmod(std::abs(row), 2.F) * 0.5F;
        const float x = (p.x + p.z * 0.7F) / RING + shift, u = x - std::floor(x) - 0.5F,
                    v = p.y / RING - row - 0.5F;
        const float r = std::sqrt(u * u + v * v), wire = ramp(0.20F, 0.06F, std::abs(r - 0.34F));
        return {c * (0.10F + 0.95F * wire), Stuff::METAL, 0.25F};
    };
}

Material scales(int shade, int edge, float size) {
    return [c = colour(shade), e = colour(edge), size](Vec p, Vec) -> Look {
        // Each scale is the land around its own middle.
        const Vec q = p / size, low{std::floor(q.x), std::floor(q.y), std::floor(q.z)};
        float near = 9, next = 9, tone = 0;
        for (int i = 0; i < 27; ++i) {
            const Vec cell = low + Vec{static_cast<float>(i % 3 - 1), static_cast<float>(i / 3 % 3 - 1),
                                       static_cast<float>(i / 9 - 1)};
            const Vec middle = cell + Vec{noise(cell * 1.7F), noise(cell * 1.7F + Vec{40, 0, 0}),
                                          noise(cell * 1.7F + Vec{0, 40, 0})};
            const float far = length(q - middle);
            if (far < near) {
                next = near;
                near = far;
                tone = noise(cell * 3.3F);
            } else {
                next = std::min(next, far);
            }
        }
        return {mix(e, c * (0.65F + 0.6F * tone) * (1.25F - 0.5F * near), ramp(0.03F, 0.22F, next - near)),
                Stuff::CLOTH, 1.6F};
    };
}

Material wood(int shade) {
    return [c = colour(shade)](Vec p, Vec) -> Look {
        const float grain = std::sin((p.x + 0.25F * rough(p * 2)) * 55 + rough(p * Vec{9, 1, 9}) * 6);
        return {c * (0.75F + 0.18F * grain + 0.3F * rough(p * 5)), Stuff::CLOTH, 0.5F};
    };
}

Material stone(int shade) {
    return [c = colour(shade)](Vec p, Vec) -> Look {
        return {c * (0.55F + 0.9F * rough(p * 4) * (0.7F + 0.6F * noise(p * 25))), Stuff::CLOTH, 0.15F};
    };
}

Material bone(int shade) {
    return [c = colour(shade)](Vec p, Vec) -> Look {
        return {mix(c * Vec{0.55F, 0.42F, 0.30F}, c, ramp(0.25F, 0.6F, rough(p * Vec{12, 3, 12}))),
                Stuff::CLOTH, 0.9F};
    };
}

Material glow(int shade, float strength) {
    return [c = colour(shade) * strength](Vec, Vec) -> Look { return {c, Stuff::GLOW, 0}; };
}

Material parted(Material here, Material there, std::function<float(Vec)> where) {
    return [=](Vec p, Vec out) { return where(p) > 0 ? here(p, out) : there(p, out); };
}
