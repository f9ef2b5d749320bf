#include "effects/skill_callout.h"

#include <algorithm>

#include "effects/battle_text.h"
#include "effects/steps.h"
#include "kit/sprites.h"

namespace {

constexpr double R = 15, TEXT = 15;

double text_size(double sc) { return std::floor(TEXT * sc); }

TextStroke stroke(double size, float alpha) {
    return {std::max(3.0, std::floor(size / 4)), BLACK.with_alpha(0.85F * alpha)};
}

/// The plate over a face whose ring has that radius.
Rect plate(Vec2 p, std::string_view text, double sc, double r) {
    UI::fonts();
    const double size = text_size(sc), width = UI::font_body.width(text, size) + 16 * sc;
    return Rect::sized(p.x - width / 2, p.y - r - 9 * sc - size, width, size + 9 * sc);
}

}  // namespace

Rect callout_area(Vec2 p, std::string_view text, double sc) {
    const Rect above = plate(p, text, sc, R * sc);
    const double half = (R + 3) * sc;
    return {std::min(above.left, p.x - half), std::min(above.top, p.y - half),
            std::max(above.right, p.x + half), p.y + half};
}

void draw_callout(Item& item, const SkillCallout& callout) {
    constexpr double RIPPLES = 0.6;
    const double sc = callout.sc, r = R * sc * (1 + 0.5 * share(1 - callout.age / 0.2));
    const Vec2 p = callout.p;
    const float a = callout.alpha;
    if (callout.age >= 0 && callout.age < RIPPLES)
        item.draw_ring(p, r + 60 * sc * callout.age,
                       callout.colour.with_alpha(alpha(0.8 * (1 - callout.age / RIPPLES))), 3 * sc);
    item.draw_circle(p, r + 3 * sc, BLACK.with_alpha(0.5F * a));
    item.draw_circle(p, r + 2 * sc, callout.colour.with_alpha(a));
    if (callout.face.state() != Texture::State::ABSENT) {
        draw_face(item, p, r, callout.face, a);
    } else {
        const double size = std::floor(16 * sc);
        item.draw_circle(p, r, {0.25F, 0.12F, 0.08F, a});
        ztext(item, p + Vec2{0, 6 * sc}, "✦", size, callout.colour.with_alpha(a), stroke(size, a));
    }
    const Rect name = plate(p, callout.text, sc, r);
    item.draw_rect(name, {0.05F, 0.04F, 0.1F, 0.82F * a});
    item.draw_rect_outline(name, callout.colour.with_alpha(0.9F * a), 1.5 * sc);
    ztext(item, p - Vec2{0, r + 5 * sc}, callout.text, text_size(sc), callout.colour.with_alpha(a),
          stroke(text_size(sc), a));
}
