#include "kit/gfx_fire.h"

#include <algorithm>
#include <cmath>

#include "kit/gfx_textures.h"

namespace {

constexpr Colour SMOKE_A = Colour::hex("2a2522");  ///< on the roof
constexpr Colour SMOKE_B = Colour::hex("77706a");  ///< at the end of its rise

double fraction(double v) { return v - std::floor(v); }
float single(double v) { return static_cast<float>(v); }

/// One of several flames as it is at a moment; each flickers in its own way.
class Flame {
  public:
    Flame(const Gfx::FireSpot& spot, int number, double k, double t)
        : base_(spot.base), number_(number), k_(k), t_(t) {
        const double i = number;
        width_ = spot.width *
                 (1 + 0.1 * std::sin(t * (6.3 + 1.7 * i) + 2 * i) + 0.06 * std::sin(t * (13.1 + i) + i));
        height_ = std::min(width_ * (1.4 + 0.22 * std::sin(t * (2.1 + 0.4 * i) + 1.3 * i)),
                           spot.max_height / BACK_HEIGHT);
    }

    void draw_glow(Item& ci) const {
        const Texture soft = Gfx::soft();
        ci.draw_texture_rect(soft, placed(2.6 * width_, 0.44 * width_, 0.5), false,
                             {1, 0.5F, 0.15F, single(0.35 * k_)});
        const double flicker = 0.5 + 0.18 * std::sin(t_ * (9 + number_) + number_);
        ci.draw_texture_rect(soft, placed(2 * width_, 1.15 * width_, 0.62 / 1.15), false,
                             {1, 0.48F, 0.1F, single(flicker * k_)});
    }

    void draw_back(Item& ci) const {
        draw_frame(ci, frame(), number_ % 2, placed(1.25 * width_, BACK_HEIGHT * height_, 0.93), odd(),
                   {1, 0.62F, 0.42F, single(0.95 * k_)});
    }

    void draw_front(Item& ci) const {
        const Vec2 aside{0.08 * width_ * (odd() ? -1 : 1), 0};
        draw_frame(ci, frame() + 2, 1 - number_ % 2, placed(0.78 * width_, 0.82 * height_, 0.92).moved(aside),
                   !odd(), {1, 1, 1, single(k_)});
    }

    void draw_embers(Item& ci) const {
        for (int j = 0; j < 3; ++j) {
            const double age = fraction(t_ * (0.55 + 0.1 * j) + 0.37 * j + 0.21 * number_);
            const double sway = std::sin(7 * age + 2 * j + number_) * 0.35 * width_;
            const double radius = std::max(2.0, 0.04 * width_ * (1 - 0.6 * age));
            const Vec2 middle = base_ + Vec2{sway, -height_ * (0.55 + 1.5 * age)};
            ci.draw_texture_part(Gfx::flame_atlas(),
                                 Rect::around(middle - Vec2{radius, radius}, middle + Vec2{radius, radius}),
                                 Gfx::EMBER, {1, single(0.85 - 0.35 * age), 0.45F, single((1 - age) * k_)});
        }
    }

  private:
    static constexpr double BACK_HEIGHT = 1.15;  ///< of the taller flame, in heights

    bool odd() const { return number_ % 2 == 1; }
    int frame() const { return static_cast<int>(math::to_int<std::int64_t>(8 * t_) % 4) + 3 * number_; }

    /// Centred on the base, with that share of its height above it.
    Rect placed(double wide, double high, double above) const {
        return Rect::sized(base_.x - wide / 2, base_.y - high * above, wide, high);
    }

    static void draw_frame(Item& ci, int frame, int kind, Rect place, bool mirrored, const Colour& tint) {
        if (mirrored) std::swap(place.left, place.right);
        ci.draw_texture_part(
            Gfx::flame_atlas(), place,
            Rect::sized(frame % 4 * Gfx::FLAME_W, kind * Gfx::FLAME_H, Gfx::FLAME_W, Gfx::FLAME_H), tint);
    }

    Vec2 base_;
    double width_ = 0, height_ = 0;
    int number_;
    double k_, t_;
};

}  // namespace

void Gfx::fire(Item& ci, std::span<const FireSpot> spots, double k, double t, bool low) {
    const auto each = [&](auto draw) {
        for (int number = 0; const FireSpot& spot : spots) draw(Flame(spot, number++, k, t));
    };
    each([&](const Flame& flame) { flame.draw_glow(ci); });
    each([&](const Flame& flame) {
        flame.draw_back(ci);
        if (low) return;
        flame.draw_front(ci);
        flame.draw_embers(ci);
    });
}

void Gfx::smoke_column(Item& ci, Vec2 roof, double hs, double k, double t, int n, double height, double seed,
                       double drift) {
    for (int i = 0; i < n; ++i) {
        const double age = fraction(0.1 * t + static_cast<double>(i) / n + 0.37 * seed);
        const double size = (0.5 + 0.9 * age) * hs;
        const double sway = std::sin(0.5 * t + 2.1 * i + seed) * 0.05 * hs;
        const double aside = (i % 2 == 0 ? 0.08 : -0.07) * hs * (0.3 + age);
        const Vec2 at = roof + Vec2{age * drift * hs + sway + aside, -age * height * hs};
        const double alpha = std::pow(1 - age, 0.55) * std::min(age / 0.08, 1.0) * 0.92 * k;
        ci.draw_texture_rect(smoke_puff(), Rect::sized(at.x - 0.65 * size, at.y - size / 2, 1.3 * size, size),
                             false, SMOKE_A.lerp(SMOKE_B, single(age)).with_alpha(single(alpha)));
    }
}

std::vector<Gfx::SpotCandidate> Gfx::opaque_spots(const Texture& tex, std::span<const SpotCandidate> cands,
                                                  bool flip) {
    const auto solid = [&](double x, double y) {
        const auto pixel = [](double share, int length) {
            return static_cast<int>(math::clamp(share, 0, 0.999) * length);
        };
        return tex.opacity(pixel(flip ? 1 - x : x, tex.width()), pixel(y, tex.height())) > 127;
    };
    std::vector<SpotCandidate> found;
    for (const SpotCandidate& spot : cands) {
        const auto [x, y] = spot.at;
        const double reach = 0.4 * spot.width;
        if (std::abs(x - 0.5) <= 0.4 && solid(x, y) && solid(x - reach, y) && solid(x + reach, y))
            found.push_back(spot);
    }
    return found;
}
