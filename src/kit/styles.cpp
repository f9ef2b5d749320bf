/*
 * Builds the backgrounds that controls draw behind themselves: stretched skins, flat boxes and
 * shaded cards. A shaded card is computed pixel by pixel once for each look, kept for the rest of
 * the run, and then stretched as a patch whose corners keep their size.
 */
#include "kit/styles.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "kit/sprites.h"

namespace {

constexpr double CARD = 64;  ///< the side of a baked card in pixels, without its shadow

/// How far a point lies outside a card around `centre`; negative inside.
double distance(Vec2 p, Vec2 centre, double radius) {
    // Measures to a square shrunk by the radius, then takes the radius off, which rounds the
    // corners. With radius 10 and centre (32, 32), the point (32, 0.5) gives 9.5 - 10 = -0.5, half
    // a pixel inside.
    const double straight = CARD / 2 - radius;
    const Vec2 q{std::abs(p.x - centre.x) - straight, std::abs(p.y - centre.y) - straight};
    return Vec2{std::max(q.x, 0.0), std::max(q.y, 0.0)}.length() + std::min(std::max(q.x, q.y), 0.0) - radius;
}

// Smooths the edge over one pixel: 1 from half a pixel inside, 0.5 on the edge, 0 from half a
// pixel outside.
float coverage(double distance) { return static_cast<float>(std::clamp(0.5 - distance, 0.0, 1.0)); }

struct CardLook {
    Colour bg, border;
    int radius, bw;

    bool operator==(const CardLook&) const = default;

    Colour fill(int y, double depth) const {
        if (depth < bw) return border;
        const Colour top = bg.lightened(0.14F);
        const Colour bottom = bg.darkened(0.32F).with_alpha(std::min(1.0F, bg.a + 0.06F));
        const Colour shade = top.lerp(bottom, std::min(static_cast<float>(y) / (CARD - 1), 1.0));
        const bool edge_light = depth < bw + 1.6 && y < CARD / 2;
        return edge_light ? shade.lightened(0.22F) : shade;
    }

    Picture bake() const {
        const Vec2 centre{CARD / 2, CARD / 2}, dropped{CARD / 2, CARD / 2 + UI::GRAD_SHADOW};
        Picture picture(static_cast<int>(CARD), static_cast<int>(CARD) + UI::GRAD_SHADOW);
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x) {
                const Vec2 p{x + 0.5, y + 0.5};
                const float shadow = 0.35F * coverage(distance(p, dropped, radius));
                const double d = distance(p, centre, radius);
                Colour colour = fill(y, -d).faded(coverage(d));
                // Outside the card `fill` returns the border colour, so without this the shadow
                // would be tinted with it.
                if (colour.a <= 0) colour = BLACK.with_alpha(0);
                colour.a += shadow * (1 - colour.a);
                picture.at(x, y) = colour.pixel();
            }
        return picture;
    }
};

const Texture& baked(const CardLook& look) {
    struct Baked {
        CardLook look;
        Texture texture;
    };
    // Never deleted, so no texture is destroyed at program exit. A new look may move the elements,
    // so use the returned reference at once.
    static auto& cards = *new std::vector<Baked>;
    const auto known =
        std::find_if(cards.begin(), cards.end(), [&](const Baked& b) { return b.look == look; });
    return known != cards.end() ? known->texture
                                : cards.emplace_back(Baked{look, Texture(look.bake())}).texture;
}

Sides padding(double margin) { return {margin, 0.6 * margin}; }

}  // namespace

Style UI::tex_box(const std::string& name, const Colour& mod, int ml, int mt) {
    return {Style::Patch{tex("assets/sprites/ui/" + name + ".png"), Sides(ml, mt), mod}, {22, 8, 22, 10}};
}

Style UI::box(const Colour& bg, const Colour& border, double radius, double bw, double margin) {
    Box flat{.fill = bg, .border = border, .radius = Box::Corners(radius), .border_width = Sides(bw)};
    if (bw > 0) {
        flat.shadow = BLACK.with_alpha(0.35F);
        flat.shadow_size = 4;
    }
    return {flat, padding(margin)};
}

Style UI::grad_style(const Colour& bg, const Colour& border, int radius, int bw, double margin) {
    // The unstretched margin must hold the corner and the border: 10 + 2 + 2 = 14, and 18 below
    // with the shadow.
    const double m = radius + bw + 2;
    return {Style::Patch{baked({bg, border, radius, bw}), {m, m, m, m + GRAD_SHADOW}, WHITE},
            padding(margin)};
}

const Material& UI::circle_mat() {
    static const auto& shared = *new Material(Material::circle());
    return shared;
}
