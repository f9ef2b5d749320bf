#include "effects/skill_kinds.h"

#include <algorithm>
#include <array>

#include "effects/particles.h"
#include "effects/skill_shapes.h"
#include "effects/steps.h"

namespace {

/// One skill at one moment. Of the layers of its kind, each lies over those before it.
class Kind : private SkillShapes {
  public:
    Kind(Item& item, const SkillFx::Cast& cast, const SkillLook& look)
        : SkillShapes(item, cast.age, cast.sc),
          own_(cast.own),
          tgt_(cast.tgt),
          seed_(cast.seed),
          colour_(look.colour),
          fade_(look.fade),
          fwd_(look.fwd),
          side_(look.side),
          R_(look.R),
          step_(look.step) {}

    void draw(SkillKind kind) const {
        switch (kind) {
            case SkillKind::burst:
                return burst();
            case SkillKind::volley:
                return volley();
            case SkillKind::dot:
                return fire();
            case SkillKind::stun:
                return vines();
            case SkillKind::armor_break:
                return age < 0.32 ? falling_rock() : fallen_rock();
            case SkillKind::warcry:
                return warcry();
            case SkillKind::shield:
                return dome();
            case SkillKind::fortify:
                return stone_wall();
            case SkillKind::heal:
                return healing();
            case SkillKind::dive:
                return dive();
            case SkillKind::berserk:
                return claws();
            case SkillKind::rage_steal:
                return wolves();
        }
    }

  private:
    Colour tinted(double a) const { return colour_.with_alpha(alpha(a)); }
    static Colour white(double a) { return WHITE.with_alpha(alpha(a)); }
    Vec2 up(double by) const { return {0, -by * sc}; }

    void dome() const {
        constexpr int POINTS = 25;
        const double k = std::min(1.0, age / 0.25), r = R_ * k;
        const auto on_dome = [&](double angle) {
            const Vec2 way = Vec2::at_angle(angle) * r;
            return own_ + Vec2{way.x, 0.9 * way.y} + up(6);
        };
        core(own_ - Vec2{0, 0.3 * R_}, R_, colour_, 0);
        area(own_, r, colour_, 0.18 * fade_, 0.9 * fade_);
        if (k > 0) {
            std::array<Vec2, POINTS> rim;
            for (int i = 0; i < POINTS; ++i)
                rim[static_cast<std::size_t>(i)] = on_dome(math::PI + math::PI * i / (POINTS - 1));
            const double shimmer = (0.65 + 0.25 * math::sin(9 * age)) * fade_;
            item.draw_colored_polygon(rim, tinted(0.26 * fade_));
            polyline(rim, tinted(shimmer), 7);
            polyline(rim, white(0.7 * shimmer), 2.5);
        }
        glow(own_ + Vec2{-0.3, -0.62} * r, 0.35 * R_, white(0.55 * fade_));
        for (int i = 0; i < 7; ++i)
            hexagon(on_dome(math::PI + math::PI * fraction(0.25 * age + i / 7.0)), 7 * sc,
                    {1, 0.97F, 0.75F, alpha(0.95 * fade_)});
    }

    void burst() const {
        constexpr double HITS = 0.28;
        const double k = share(age / 0.3), a = 1 - share((age - 0.3) / 0.3);
        for (int i = 0; i < 5; ++i) {
            const Vec2 aside = side_ * ((i - 2) * 34 * sc), head = own_.lerp(tgt_, k) + aside * (1 - 0.8 * k);
            const Vec2 d = (tgt_ - own_ - aside).normalised(), n{-d.y, d.x}, tail = head - d * (110 * sc);
            line(tail, head, tinted(0.45 * a), 16);
            line(tail + d * (20 * sc), head, white(0.95 * a), 6);
            polygon({head + d * (22 * sc), head + n * (9 * sc), head - d * (6 * sc), head - n * (9 * sc)},
                    {1, 0.96F, 0.8F, alpha(a)});
        }
        core(tgt_, R_, colour_, HITS);
        if (age < HITS) return;
        const double q = share((age - HITS) / 0.6);
        for (int i = 0; i < 11; ++i) {
            const Vec2 way = Vec2::at_angle(fwd_.angle() + (i - 5) * 0.26), d{way.x, 0.6 * way.y};
            line(tgt_ + d * (30 * sc), tgt_ + d * ((40 + 110 * q) * sc), {1, 0.93F, 0.6F, alpha(1 - q)}, 6);
        }
    }

    void warcry() const {
        core(tgt_, 1.1 * R_, colour_, 0);
        if (age < 0.8) {
            const int flicker = (math::to_int(std::floor(30 * age)) + seed_) % 2;
            const double a = (1 - age / 0.8) * (0.65 + 0.35 * flicker);
            const int shape = math::to_int(std::floor(12 * age)) + seed_;
            bolt(tgt_ + Vec2{-30, -340} * sc, tgt_, shape, 1.6 * sc, a);
            for (int i = 0; i < 3; ++i) {
                const Vec2 way = Vec2::at_angle(-0.4 + 1.6 * i + seed_ % 5 * 0.1);
                bolt(tgt_, tgt_ + Vec2{95 * way.x, 40 * way.y} * sc, shape + 7 * (i + 1), sc, a);
            }
        }
        disc(tgt_, 0.4 * R_, {0.1F, 0.12F, 0.2F, alpha(0.28 * fade_ * share((age - 0.3) / 0.2))});
        area(tgt_, 0.7 * R_ * std::min(1.0, age / 0.2), colour_, 0, 0.8 * fade_);
        for (int i = 0; i < 3; ++i) {
            const double phase = fraction(1.2 * age + 0.33 * i);
            arrow_up(own_ + Vec2{(i - 1) * 40.0, -20 - 80 * phase} * sc, 16 * sc,
                     Colour::hex("ffd23a", alpha((1 - phase) * fade_)));
        }
    }

    void volley() const {
        area(tgt_, R_, colour_, 0, 0.95 * fade_);
        for (int i = 0; i < 16; i += step_) {
            const int number = scatter(37 * i + 11 * seed_);
            const double phase = fraction(2 * age + number % 100 / 100.0);
            const Vec2 land = tgt_ + Vec2{number % 200 - 100.0, (number / 256 % 80 - 40) * FLAT * 1.4} * sc;
            const Vec2 p = land + Vec2{40, -280} * (sc * (1 - phase)), tail = p + Vec2{11, -70} * sc;
            line(tail, p, tinted(0.55 * fade_), 10);
            line(tail, p, {1, 1, 0.95F, alpha(fade_)}, 3.5);
            polygon({p + Vec2{-2.5, 10} * sc, p + Vec2{-7, -6} * sc, p + Vec2{6, -4} * sc},
                    {1, 1, 0.9F, alpha(fade_)});
            if (phase <= 0.82) continue;
            const double q = (phase - 0.82) / 0.18;
            glow(land, (16 + 30 * q) * sc, {1, 1, 0.8F, alpha(0.9 * (1 - q) * fade_)});
        }
    }

    void dive() const {
        constexpr double HITS = 0.42;
        const double k = share(age / 0.45);
        const Vec2 from = tgt_ + Vec2{-170, -260} * sc;
        if (age < 0.5) eagle(from.lerp(tgt_ + up(24), k * k), (1.2 + 0.6 * k) * sc, (tgt_ - from).angle());
        core(tgt_, R_, colour_, HITS);
        if (age < HITS) return;
        const double q = share((age - HITS) / 0.6);
        ring(tgt_, (20 + 110 * q) * sc, white(0.85 * (1 - q)), 7);
        for (int i = 0; i < 10; ++i) {
            const double angle = math::TAU * i / 10 + 0.3;
            const Vec2 way = Vec2::at_angle(angle);
            feather(tgt_ + Vec2{way.x, 0.55 * way.y} * ((30 + 80 * q) * sc), angle + 2 * q, 14 * sc,
                    white(0.95 * (1 - q)));
        }
    }

    void vines() const {
        area(tgt_, R_, colour_, 0.12 * fade_, 0.75 * fade_);
        for (int i = 0; i < 6; ++i) vine(i, std::min(1.0, age / 0.45));
    }

    void vine(int i, double grown) const {
        constexpr int POINTS = 10;
        const double angle = math::TAU * i / 6 + seed_ % 7 * 0.2;
        const Vec2 way = Vec2::at_angle(angle), root = tgt_ + on_ground(angle, R_);
        std::array<Vec2, POINTS> points;
        for (int s = 0; s < POINTS; ++s) {
            const double u = s / (POINTS - 1.0) * grown;
            const double w = 18 * sc * math::sin(6 * u + i) * (1 - u);
            points[static_cast<std::size_t>(s)] = root.lerp(tgt_ + up(34), u) +
                                                  Vec2{-way.y, FLAT * way.x} * w +
                                                  up(46 * math::sin(math::PI * u));
        }
        const auto width = [](std::size_t s) {
            return math::lerp(16, 4, static_cast<double>(s) / (POINTS - 1));
        };
        brush(points, Colour::hex("2a1a0a", alpha(0.9 * fade_)), [&](auto s) { return width(s) + 3; });
        brush(points, Colour::hex("7a5230", alpha(fade_)), width);
        brush(points, Colour::hex("a87a4a", alpha(0.7 * fade_)), [&](auto s) { return 0.35 * width(s); });
        disc(root, 16 * sc, Colour::hex("3a2a12", alpha(0.7 * fade_)));
        for (const int s : {3, 5, 7})
            leaf(points[static_cast<std::size_t>(s)], angle + s, 12 * sc,
                 Colour::hex("6fd24a", alpha(fade_)));
    }

    void stone_wall() const {
        const double k = std::min(1.0, age / 0.35);
        area(own_, R_, colour_, 0.12 * fade_, 0.85 * fade_);
        rune(own_, 0.62 * R_, tinted(0.85 * fade_), 0.4 * age);
        const Vec2 front = own_.lerp(tgt_, 0.62);
        const double span = 1.15 * R_ * (0.85 + 0.15 * std::abs(side_.x));
        for (int i = 0; i < 5; ++i) {
            const Vec2 foot = front + side_ * ((i - 2) * span / 4 * 0.92);
            const double height = (44 + scatter(i + seed_) % 10) * sc * k;
            if (height < 8 * sc) continue;
            block(foot, std::max(span / 5 * 0.55, 20 * sc), height);
            if (age < 0.4) glow(foot, 40 * sc, {0.66F, 0.58F, 0.45F, alpha(0.6 * (1 - k))});
        }
    }

    void block(Vec2 foot, double w, double height) const {
        const auto of = [this](std::string_view hex) { return Colour::hex(hex, alpha(fade_)); };
        const Vec2 top = foot - Vec2{0, height};
        const Vec2 outline[] = {foot - Vec2{w, 0}, foot + Vec2{w, 0}, top + Vec2{0.85 * w, 2 * sc},
                                top + Vec2{-0.85 * w, -4 * sc}};
        item.draw_colored_polygon(outline, of("8c8378"));
        polygon({outline[0], foot - Vec2{0.35 * w, 0}, top + Vec2{-0.3 * w, -2}, outline[3]}, of("b0a698"));
        polygon({foot + Vec2{0.45 * w, 0}, outline[1], outline[2], top + Vec2{0.4 * w, 0}}, of("5f574d"));
        line(outline[3], outline[2], of("d8cfbf"), 3);
        closed(outline, of("2b251f"), 2.5 * sc);
    }

    void fire() const {
        core(tgt_, 0.9 * R_, colour_, 0);
        area(tgt_, R_, colour_, 0.18 * fade_, 0.95 * fade_);
        rune(tgt_, 0.72 * R_, Colour::hex("ffcf5a", alpha(0.9 * fade_)), -0.5 * age);
        for (int i = 0; i < 9; i += step_) {
            const int number = scatter(53 * i + 3 * seed_);
            const double flicker = 0.75 + 0.25 * math::sin(14 * age + 1.7 * i);
            flame(tgt_ + on_ground(math::TAU * i / 9, 0.6 * R_) + Vec2{(number % 20 - 10) * sc, 0},
                  52 * sc * flicker * std::min(1.0, age / 0.25), fade_);
        }
        for (int i = 0; i < 6; i += step_) {
            const double phase = fraction(0.9 * age + i / 6.0);
            circle(tgt_ + Vec2{scatter(7 * i + seed_) % 120 - 60.0, -30 - 120 * phase} * sc, 3 * sc,
                   {1, 0.8F, 0.3F, alpha((1 - phase) * fade_)});
        }
    }

    void falling_rock() const {
        const double k = share(age / 0.3);
        const Vec2 sky = tgt_ + Vec2{90, -380} * sc, land = tgt_ + up(20);
        for (int j = 0; j < 4; j += step_)
            glow(sky.lerp(land, std::max(0.0, k * k - 0.06 * (j + 1))), (30 - 5 * j) * sc,
                 {1, 0.75F, 0.4F, alpha(0.35 - 0.07 * j)});
        disc(tgt_ - up(4), 34 * sc * (0.4 + 0.6 * k), BLACK.with_alpha(alpha(0.35 * k)));
        boulder(sky.lerp(land, k * k), 34 * sc, 9 * age);
    }

    void fallen_rock() const {
        const double q = share((age - 0.3) / 0.9);
        core(tgt_, R_, {1, 0.85F, 0.6F}, 0.3);
        area(tgt_, R_, colour_, 0, 0.6 * fade_);
        item.draw_set_transform(tgt_, 0, {1, FLAT});
        item.draw_circle({}, 46 * sc, {0.22F, 0.16F, 0.1F, alpha(0.75 * fade_)});
        item.draw_ring({}, 46 * sc, {0.75F, 0.66F, 0.5F, alpha(0.8 * fade_)}, 6 * sc);
        for (int i = 0; i < 7; ++i) crack(i, std::min(1.0, 4 * q));
        item.draw_set_transform({});
        ring(tgt_, (60 + 120 * std::min(1.0, 2 * q)) * sc, {0.8F, 0.72F, 0.58F, alpha(0.7 * (1 - q))}, 14);
        boulder(tgt_ + up(12), 30 * sc, 2.7);
        for (int i = 0; i < 7; i += step_)
            glow(tgt_ + on_ground(math::TAU * i / 7, (40 + 110 * std::min(1.0, 1.6 * q)) * sc) + up(14),
                 (34 + 36 * q) * sc, {0.72F, 0.64F, 0.5F, alpha(0.75 * (1 - q))});
    }

    /// From the crater's rim outward.
    void crack(int i, double grown) const {
        double heading = math::TAU * i / 7 + 0.4 + seed_ % 3 * 0.2;
        std::array<Vec2, 6> points{Vec2::at_angle(heading) * (44 * sc)};
        for (int s = 0; s < 5; ++s) {
            heading += (scatter(11 * i + 5 * s + seed_) % 100 / 100.0 - 0.5) * 0.9;
            const auto place = static_cast<std::size_t>(s);
            points[place + 1] = points[place] + Vec2::at_angle(heading) * (26 * sc * grown);
        }
        polyline(points, {0.75F, 0.66F, 0.5F, alpha(0.7 * fade_)}, 9);
        polyline(points, {0.1F, 0.07F, 0.04F, alpha(0.95 * fade_)}, 4.5);
    }

    void claws() const {
        constexpr int PARTS = 8;
        if (age < 0.6) {
            const double q = age / 0.6;
            ring(own_, (30 + 170 * q) * sc, Colour::hex("ff9a3a", alpha(0.9 * (1 - q))), 11);
        }
        core(tgt_, 0.9 * R_, colour_, 0.15);
        if (age < 0.12 || age >= 1) return;
        const double q = share((age - 0.12) / 0.22), a = 1 - share((age - 0.65) / 0.35);
        for (int i = 0; i < 3; ++i) {
            const Vec2 from = tgt_ + Vec2{(i - 1) * 30.0 - 52, -96} * sc,
                       to = tgt_ + Vec2{(i - 1) * 30.0 + 40, 16} * sc;
            std::array<Vec2, PARTS + 1> points;
            for (int s = 0; s <= PARTS; ++s) {
                const double u = q * s / PARTS;
                points[static_cast<std::size_t>(s)] =
                    from.lerp(to, u) - Vec2{16 * sc * math::sin(math::PI * u), 0};
            }
            // Thick in the middle, thin at both ends.
            const auto width = [this](double most, double least) {
                return [=, this](std::size_t s) {
                    return most * math::sin(math::PI * (static_cast<double>(s) + 0.5) / PARTS) + least / sc;
                };
            };
            brush(points, {0.3F, 0, 0, alpha(0.75 * a)}, width(16, 2));
            brush(points, tinted(a), width(10, 1));
            brush(points, {1, 0.9F, 0.85F, alpha(a)}, width(3.5, 0.5));
        }
    }

    void wolves() const {
        if (age < 0.62) {
            const double k = age / 0.55;
            for (int i = 0; i < 3; ++i)
                wolf(own_.lerp(tgt_, std::min(1.0, k + 0.08 * i)) + side_ * ((i - 1) * 40 * sc), 1.35 * sc,
                     fwd_.x >= 0, 1 - 6 * std::max(0.0, k - 0.85), 18 * age + i);
        }
        core(tgt_, 0.8 * R_, colour_, 0.5);
        if (age < 0.45) return;
        const double q = share((age - 0.45) / 0.6);
        for (int i = 0; i < 9; i += step_) {
            const int number = scatter(17 * i + seed_);
            const Vec2 p = tgt_.lerp(own_ + up(90), q) +
                           Vec2{number % 60 - 30.0, -70 * math::sin(math::PI * q) - number / 64 % 30} * sc;
            glow(p, 22 * sc, {1, 0.85F, 0.2F, alpha(0.9 * (1 - 0.5 * q))});
            circle(p, 4 * sc, {1, 1, 0.85F, alpha(1 - 0.4 * q)});
        }
    }

    void healing() const {
        const double k = std::min(1.0, age / 0.25), r = R_ * k;
        draw_soft(item, own_, Vec2{2.5, 2.5 * FLAT} * r, tinted(0.55 * fade_));
        area(own_, r, colour_, 0.22 * fade_, 0.6 * fade_);
        for (int i = 0; i < 12; i += step_) {
            const int number = scatter(29 * i + 5 * seed_);
            const double phase = fraction(0.8 * age + number % 100 / 100.0);
            const double angle = math::TAU * (number % 360) / 360,
                         far = 0.85 * R_ * (number / 512 % 100) / 100;
            const Vec2 p =
                own_ + on_ground(angle, far) + Vec2{8 * math::sin(6 * phase + i), -110 * phase} * sc;
            const double a = math::sin(math::PI * phase) * fade_;
            glow(p, 28 * sc, tinted(0.8 * a));
            circle(p, 5 * sc, {0.92F, 1, 0.92F, alpha(a)});
        }
    }

    const Vec2 own_, tgt_;
    const int seed_;
    const Colour colour_;
    const double fade_;
    const Vec2 fwd_, side_;
    const double R_;
    const int step_;
};

}  // namespace

void draw_skill_kind(Item& item, const SkillFx::Cast& cast, const SkillLook& look) {
    Kind(item, cast, look).draw(cast.effect->kind);
}
