#include "mapview/ridges.h"

#include <algorithm>

#include "base/hash.h"
#include "mapview/lines.h"
#include "mapview/pictures.h"

namespace {

/// Two neighbouring points of a ridge, with the directions across it that point the same way.
struct Leg {
    Vec2 a, b, across_a, across_b;
};

/// The direction across a line at one of its points.
Vec2 across(std::span<const Vec2> points, bool closed, std::size_t i) {
    const std::size_t last = points.size() - 1;
    const Vec2 before = i > 0 ? points[i - 1] : points[closed ? last - 1 : 0];
    const Vec2 after = i < last ? points[i + 1] : points[closed ? 1 : last];
    return (after - before).normalised().normal();
}

Leg leg(std::span<const Vec2> points, bool closed, std::size_t i) {
    const Vec2 first = across(points, closed, i), next = across(points, closed, i + 1);
    return {points[i], points[i + 1], first, next.dot(first) < 0 ? -next : next};
}

/// A mountain of the row behind the line, or of the one before it.
Standing mountain(const MapLand& land, Vec2 at, Vec2 up, bool behind, double height, double breadth,
                  bool is_wall) {
    constexpr Colour WALL{0.80F, 0.74F, 0.76F};
    const double aside = std::abs(up.x);
    // Few are high, so that no two stretches look alike, but where the ridge runs up the screen.
    const double side = 150 * math::lerp(0.8, 1.7, math::lerp(height * height, 0.5 + height / 2, aside)) *
                        (is_wall ? 0.85 : 1);
    const double steep = behind ? math::lerp(0.9, 1.15, breadth) : math::lerp(0.7, 1, breadth);
    const Vec2 place = at + up * (behind ? 0.75 : -0.55) * (1 - aside) +
                       Vec2{(breadth - 0.5) * math::lerp(0.5, 1.6, aside), 0};
    // Never mirrored: light falls on all from the same side.
    const double half = 0.68 * side, bottom = 0.06 * side;
    return {.picture = ridges::peak(height).picture,
            .foot = place * land.tile + Vec2{0, 0.36 * side},
            .frame = {-half, bottom - side * steep, half, bottom},
            .tint = is_wall ? WALL : WHITE,
            .shade = {-0.42 * side, -0.12 * side, 0.42 * side, 0.12 * side},
            .dark = 0.24F};
}

/// Objects are drawn above the land: a high peak before one would seem to lie under it.
bool stands_before_object(const MapLand& land, Vec2 at) {
    constexpr Rect BEHIND{-2, -4.5, 2, -1};
    return land.kingdom.objects.visit(
        BEHIND.moved(at), [](const MapObject& object) { return object.kind != ObjectKind::roam; });
}

void add_leg(const MapLand& land, const WaterLine& ridge, const Leg& leg, int key, const Rect& area,
             std::vector<Standing>& to) {
    constexpr double STEP = 1.4;
    const double length = leg.a.distance(leg.b);
    for (double step = 0; step < length; step += STEP)
        for (const int row : {0, 1}) {
            const double at = step + row * STEP / 2;
            if (at >= length) continue;
            const Vec2 point = leg.a.lerp(leg.b, at / length);
            if (!area.contains(point) || ridges::is_open(ridge, point)) continue;
            Vec2 up = leg.across_a.lerp(leg.across_b, at / length).normalised();
            if (up.y > 0) up = -up;
            // Where the ridge runs up the screen, each hides most of the next: one row is enough there.
            if (row == 1 && std::abs(up.x) > 0.8) continue;
            const int place = static_cast<int>(at * 10);
            const double chance = ridges::scatter(key, place, row);
            const double height = chance > 0.5 && stands_before_object(land, point) ? chance / 2 : chance;
            to.push_back(mountain(land, point, up, row == 0, height, ridges::scatter(key, place, row + 7),
                                  ridge.wall));
        }
}

/// A peak of the massif, seen from afar.
struct Peak {
    Vec2 foot;
    double height, half_width;
    bool is_wall, has_cap;
};

void draw_peak(const Peak& peak, ridges::Triangles& to) {
    constexpr Colour ROCK_LIT{0.6F, 0.55F, 0.48F}, ROCK_SHADE{0.34F, 0.31F, 0.28F},
        WALL_LIT{0.28F, 0.24F, 0.23F}, WALL_SHADE{0.12F, 0.1F, 0.1F}, SNOW{0.95F, 0.96F, 1},
        ASHES{0.4F, 0.36F, 0.34F};
    const double w = peak.half_width, h = peak.height;
    const Vec2 top = peak.foot + Vec2{0.08 * w, -h}, middle = peak.foot + Vec2{0.15 * w, 0};
    const Vec2 left = peak.foot - Vec2{w, 0}, right = peak.foot + Vec2{w, 0};
    const Colour lit = peak.is_wall ? WALL_LIT : ROCK_LIT, shade = peak.is_wall ? WALL_SHADE : ROCK_SHADE;
    to.add(left, top, middle, lit, lit, lit.darkened(0.15F));
    to.add(middle, top, right, shade, shade, shade.darkened(0.2F));
    if (!peak.has_cap) return;
    const Colour cap = peak.is_wall ? ASHES : SNOW;
    const Vec2 below = top.lerp(middle, 0.39) + Vec2{0, 0.04 * h};
    to.add(top, top.lerp(left, 0.3), below, cap);
    to.add(top, below, top.lerp(right, 0.3), cap.darkened(0.12F));
}

void add_peaks(const Leg& leg, int key, double half_width, bool is_wall, double scale,
               std::vector<Peak>& peaks) {
    const double length = leg.a.distance(leg.b), step = 1.1 * scale;
    for (double start = 0; start < length; start += step)
        for (const int row : {0, 1}) {
            const double at = start + row * step / 2;
            if (at >= length) continue;
            const int place = static_cast<int>(at * 10);
            const double tall = ridges::scatter(key, place, row),
                         broad = ridges::scatter(key, place, row + 7);
            const bool is_large = tall > 0.72;
            const double aside = (row == 0 ? -0.42 : 0.3) + (broad - 0.5) * 0.25;
            const double height = (math::lerp(1.7, 2.9, tall) + (is_large ? 1.4 : 0)) * (is_wall ? 0.8 : 1);
            const Vec2 across = leg.across_a.lerp(leg.across_b, at / length).normalised();
            peaks.push_back({leg.a.lerp(leg.b, at / length) + across * (half_width * aside * scale),
                             height * scale, height * scale * math::lerp(0.65, 0.9, broad), is_wall,
                             is_large || (!is_wall && height > 2)});
        }
}

bool is_meant(const WaterLine& ridge, ridges::Part part) { return part == ridges::Part::all || ridge.wall; }

}  // namespace

bool ridges::is_open(const WaterLine& ridge, Vec2 p) {
    constexpr double PASS = 2.4, GAP = 2.6;
    return std::ranges::any_of(ridge.bridges, [p](const Bridge& b) { return b.p.distance(p) < PASS; }) ||
           std::ranges::any_of(ridge.gaps, [p](Vec2 gap) { return gap.distance(p) < GAP; });
}

double ridges::scatter(int a, int b, int c) { return hash_of(a, b, c) % 10007 / 10007.0; }

ridges::PeakLook ridges::peak(double chance) {
    constexpr std::string_view MIDDLE[] = {"mountain", "mountain_c"};
    const Texture picture = map_picture(chance < 0.5   ? "mountain_a"
                                        : chance > 0.8 ? "mountain_b"
                                                       : MIDDLE[static_cast<int>(chance * 1000) % 2]);
    return {picture ? picture : map_picture("mountain"), math::lerp(0.9, 1.6, chance * chance)};
}

void ridges::add_mountains(const MapLand& land, Part part, const Rect& area, std::vector<Standing>& to) {
    constexpr double REACH = 3;
    if (!map_picture("mountain")) return;
    const Rect around = area.grown(REACH);
    for (int number = 1; const WaterLine& ridge : land.kingdom.terrain().ridges()) {
        for (std::size_t i = 0; is_meant(ridge, part) && i + 1 < ridge.points.size(); ++i)
            if (around.contains((ridge.points[i] + ridge.points[i + 1]) / 2))
                add_leg(land, ridge, leg(ridge.points, ridge.closed, i), number * 1000 + static_cast<int>(i),
                        area, to);
        ++number;
    }
}

std::vector<Item> ridges::scree(const MapLand& land, Item& parent) {
    constexpr Colour STONES{0.42F, 0.38F, 0.33F, 0.7F}, ASHES{0.16F, 0.13F, 0.13F, 0.75F};
    constexpr std::size_t LEGS = 16;
    std::vector<Item> pieces;
    for (const WaterLine& ridge : land.kingdom.terrain().ridges()) {
        const Colour colour = ridge.wall ? ASHES : STONES, clear = colour.with_alpha(0);
        Triangles triangles;
        const auto band = [&](const Leg& leg, double from, double to, const Colour& first,
                              const Colour& last) {
            const auto at = [&](Vec2 point, Vec2 way, double cells) {
                return (point + way * cells) * land.tile;
            };
            triangles.add_band(at(leg.a, leg.across_a, from), at(leg.b, leg.across_b, from),
                               at(leg.b, leg.across_b, to), at(leg.a, leg.across_a, to), first, last);
        };
        for (std::size_t i = 0; i + 1 < ridge.points.size(); ++i) {
            if (!ridges::is_open(ridge, ridge.points[i]) && !ridges::is_open(ridge, ridge.points[i + 1])) {
                const Leg piece = leg(ridge.points, ridge.closed, i);
                band(piece, -1, 1, colour, colour);
                band(piece, 1, 2, colour, clear);
                band(piece, -1, -2, colour, clear);
            }
            if (i % LEGS != LEGS - 1 && i + 2 < ridge.points.size()) continue;
            pieces.emplace_back(&parent).draw_triangles(triangles.points, triangles.colours);
            triangles = {};
        }
    }
    return pieces;
}

void ridges::add_massif(const MapLand& land, double scale, Triangles& to) {
    constexpr Colour BAND_LIT{0.55F, 0.5F, 0.44F}, BAND_DARK{0.3F, 0.27F, 0.24F},
        WALL_LIT{0.3F, 0.26F, 0.25F}, WALL_DARK{0.13F, 0.11F, 0.11F}, SHADOW{0.08F, 0.06F, 0.04F, 0.6F};
    std::vector<Peak> peaks;
    for (int number = 1; const WaterLine& ridge : land.kingdom.terrain().ridges()) {
        const std::vector<Vec2> points = scale > 1 ? lines::thin(ridge.points, 1.5 * scale) : ridge.points;
        const int last = static_cast<int>(points.size()) - 1;
        const auto is_cut = [&](Vec2 p) {
            const auto is_near = [&](Vec2 at, double reach) { return at.distance(p) < reach * scale; };
            return std::ranges::any_of(ridge.bridges, [&](const Bridge& b) { return is_near(b.p, 2.6); }) ||
                   std::ranges::any_of(ridge.gaps, [&](Vec2 gap) { return is_near(gap, 2.8); });
        };
        const auto half_width = [&](int i) {
            return (ridge.wall ? 1.5 : 2.0) * math::lerp(0.8, 1.2, scatter(number, i, 99));
        };
        for (int i = 0; i < last; ++i) {
            Leg piece = leg(points, ridge.closed, static_cast<std::size_t>(i));
            if (is_cut(piece.a) || is_cut(piece.b)) continue;
            if (piece.across_a.y < 0) {
                piece.across_a = -piece.across_a;
                piece.across_b = -piece.across_b;
            }
            const double from = half_width(i), next = half_width(ridge.closed ? (i + 1) % last : i + 1);
            const auto band = [&](double behind, double before, Vec2 by, const Colour& far,
                                  const Colour& near) {
                const auto at = [&](Vec2 point, Vec2 way, double cells) {
                    return (point + (by + way * cells) * scale) * land.tile;
                };
                to.add_band(at(piece.a, piece.across_a, from * behind),
                            at(piece.b, piece.across_b, next * behind),
                            at(piece.b, piece.across_b, next * before),
                            at(piece.a, piece.across_a, from * before), far, near);
            };
            band(-0.6, 1.2, {0.35, 0.9}, SHADOW.with_alpha(0), SHADOW);
            band(-1, 1, {}, ridge.wall ? WALL_LIT : BAND_LIT, ridge.wall ? WALL_DARK : BAND_DARK);
            add_peaks(piece, number * 1000 + i, (from + next) / 2, ridge.wall, scale, peaks);
        }
        ++number;
    }
    std::ranges::stable_sort(peaks, {}, [](const Peak& peak) { return peak.foot.y; });
    for (Peak& peak : peaks) {
        peak.foot = peak.foot * land.tile;
        peak.height *= land.tile;
        peak.half_width *= land.tile;
        draw_peak(peak, to);
    }
}
