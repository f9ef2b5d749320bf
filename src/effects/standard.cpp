/*
 * Draws a waving banner in layers, from the shadow of its pole up to the emblem of its side, all
 * placed from the foot of the pole.
 */
#include "effects/standard.h"

void draw_standard(Item& item, Vec2 centre, Vec2 fwd, const Colour& colour, SideKey side, double t) {
    constexpr Colour POLE{0.3F, 0.2F, 0.1F}, HEM = Colour::hex("f3d27a");
    const Vec2 foot = centre - fwd * 96 + Vec2{0, 6};
    // The cloth flies towards `fwd`; the small margin keeps it on the right when the army looks
    // straight up or down.
    const double way = fwd.x + 0.001 < 0 ? -1 : 1;
    // Side b is one radian ahead, so two banners don't wave in step.
    const double wave = 3 * math::sin(3 * t + (side == SideKey::a ? 0 : 1));
    item.draw_line(foot + Vec2{1, 1}, foot + Vec2{1, -69}, BLACK.with_alpha(0.5F), 4, true);
    item.draw_line(foot, foot + Vec2{0, -70}, POLE, 3, true);
    // The fifth point repeats the first to close the hem; the filled shape takes only four.
    const Vec2 cloth[] = {foot + Vec2{0, -70}, foot + Vec2{40 * way, -68 + wave},
                          foot + Vec2{40 * way, -42 + wave}, foot + Vec2{0, -42}, foot + Vec2{0, -70}};
    item.draw_colored_polygon(std::span(cloth).first(4), colour.darkened(0.1F));
    item.draw_polyline(cloth, HEM, 2, true);

    const Vec2 c = foot + Vec2{20 * way, -56 + wave};
    if (side == SideKey::a) {
        const Vec2 shield[] = {c + Vec2{-5, -5}, c + Vec2{5, -5}, c + Vec2{5, 1}, c + Vec2{0, 6},
                               c + Vec2{-5, 1}};
        item.draw_circle(c, 9, WHITE.with_alpha(0.9F));
        item.draw_colored_polygon(shield, colour.darkened(0.35F));
    } else {
        item.draw_circle(c, 9, {0.08F, 0.06F, 0.05F, 0.9F});
        // A blade, with a short guard across its lower end.
        item.draw_line(c + Vec2{-5, 5}, c + Vec2{5, -5}, WHITE, 2.5, true);
        item.draw_line(c + Vec2{-5, 1}, c + Vec2{-1, 5}, WHITE, 2, true);
    }
}
