/*
 * Draws a frame's signs exactly where they were placed, without looking for room again. Later
 * things cover earlier ones: bars lie lowest, then glows, flames and texts, then callouts, with
 * the plates on top.
 */
#include <algorithm>

#include "base/profile.h"
#include "effects/particles.h"
#include "effects/signs.h"

namespace {

void draw_plate(Item& item, const PlacedSigns::Plate& plate, double px) {
    constexpr Colour GROUND{0.06F, 0.04F, 0.03F, 0.9F}, TAIL{0.1F, 0.06F, 0.03F, 0.9F};
    const Colour edge = plate.won ? Colour::hex("ffe27a") : Colour::hex("ff8a7a");
    const Rect& area = plate.area;
    // The tails start 12 px below the plate's top, end 8 px below its bottom and reach 30 px
    // sideways. Placing reserves 30 and 8 px for them, so these numbers must change together.
    const double top = area.top + 12 * px, bottom = area.bottom + 8 * px, middle = (top + bottom) / 2;
    for (const double way : {-1, 1}) {
        const double x = way < 0 ? area.left : area.right;
        const Vec2 tail[] = {{x - 4 * way * px, top},
                             {x + 30 * way * px, top},
                             {x + 16 * way * px, middle},
                             {x + 30 * way * px, bottom},
                             {x - 4 * way * px, bottom}};
        // Drawn before the ground, which then covers the 4 px by which each tail reaches into the
        // plate.
        item.draw_colored_polygon(tail, TAIL);
    }
    item.draw_rect(area, GROUND);
    item.draw_rect_outline(area, edge, std::max(2.0, 3 * px));
    item.draw_rect_outline(area.grown(-6 * px), edge.with_alpha(0.45F), std::max(1.0, px));
    ztext(item, {area.center().x, area.center().y + 0.35 * plate.size}, plate.text, plate.size, edge,
          {std::max(3.0, plate.size / 4), BLACK.with_alpha(0.85F)}, true);
}

}  // namespace

void draw_signs(Item& item, const PlacedSigns& signs, double t, double px) {
    const double start = clocks::steady();
    // The links of all bars come first, so that none of them runs across a bar.
    for (const BattleBar& bar : signs.bars)
        if (bar.alpha > 0) draw_bar_link(item, bar);
    for (const BattleBar& bar : signs.bars)
        if (bar.alpha > 0) draw_bar(item, bar, t);
    const double lap = profile::lap("fxp.bars", start);
    for (const PlacedSigns::Glow& glow : signs.glows) draw_soft(item, glow.area, glow.colour);
    for (const PlacedSigns::Flame& flame : signs.flames)
        draw_flame_sign(item, flame.c, flame.height, flame.alpha);
    for (const PlacedSigns::Text& text : signs.texts)
        num_text(item, text.at, text.text, text.size, text.colour, text.k);
    profile::add("fxp.nums", lap);
    for (const SkillCallout& callout : signs.callouts) draw_callout(item, callout);
    for (const PlacedSigns::Plate& plate : signs.plates) draw_plate(item, plate, px);
}
