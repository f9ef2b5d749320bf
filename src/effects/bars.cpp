/*
 * Draws the bars that show how many soldiers are left, and works out the space they take.
 * `bar_name` fits a name first and records its width; `box_at` and `name_x` rely on that width
 * later instead of measuring again. `draw_bar` sets a scaled transform and then works in units of
 * the bar, from the line up to the name, while `draw_bar_link` and the box methods work in map
 * pixels and multiply by `k` themselves. The line, the disc with the face and the name share one
 * set of offsets, so a change to one must be carried to the others.
 */
#include "effects/bars.h"

#include <algorithm>
#include <array>

#include "base/format.h"
#include "base/profile.h"
#include "battle/battle_sim.h"
#include "effects/battle_text.h"
#include "effects/particles.h"
#include "effects/steps.h"
#include "engine/text_layout.h"
#include "kit/sprites.h"

namespace {

// With a face, half of this lies to the right of the shifted line; `bar_name` allows the whole of
// it as the widest name.
constexpr double NAME_PAD = 56;  ///< so much wider than its bar a name may be
constexpr Colour DARK{0.03F, 0.03F, 0.03F};

/// The middle of a name over a bar; with a face it begins beside the disc.
double name_x(double width, double name_width, bool has_face) {
    // With a bar of 104 and a face, the name may run from -32.5 to 92. A name of 100 gets its
    // middle at min(17.5, 42) = 17.5 and so begins right at -32.5. One of 160 gets min(47.5, 12) =
    // 12 and reaches to the left over the disc rather than past 92.
    if (!has_face) return 0;
    constexpr double MIDDLE = 12, RIM = 19.5;
    const double left = -width / 2 + RIM, right = width / 2 + MIDDLE + NAME_PAD / 2;
    return std::min(std::max(MIDDLE, left + name_width / 2), std::max(MIDDLE, right - name_width / 2));
}

/// The line, in units of the bar.
Rect line_of(const BattleBar& bar) {
    // With a face the line moves 12 to the right, the same 12 that `name_x` calls MIDDLE, to make
    // room for the disc.
    return Rect::sized(-bar.width / 2 + (bar.has_face() ? 12 : 0), 0, bar.width, BattleBar::BAR_LINE);
}

void draw_diamond(Item& item, Vec2 c, double half_width, double half_height, const Colour& colour) {
    const Vec2 points[] = {c - Vec2{0, half_height}, c + Vec2{half_width, 0}, c + Vec2{0, half_height},
                           c - Vec2{half_width, 0}};
    item.draw_colored_polygon(points, colour);
}

/// A pip that is partly full, from its lower tip up.
void draw_partly(Item& item, Vec2 c, double full) {
    constexpr Colour PIP_PART = Colour::hex("c9a02a");
    // The pip reaches from 8 at its lower tip to -8 at its upper one. At 0.75 the level is y = -4,
    // where the diamond is 3 wide to each side. Above the middle the two side corners must be
    // added, or the outline would cut straight from the tip to the level.
    const double y = 8 - 16 * full, half = 6 * (1 - std::abs(y) / 8);
    std::vector<Vec2> points{c + Vec2{0, 8}};
    if (y < 0) points.push_back(c + Vec2{-6, 0});
    points.push_back(c + Vec2{-half, y});
    points.push_back(c + Vec2{half, y});
    if (y < 0) points.push_back(c + Vec2{6, 0});
    item.draw_colored_polygon(points, PIP_PART);
}

/// A hero's rage: at the fourth pip he casts.
void draw_rage(Item& item, Vec2 p, double rage, double t) {
    constexpr Colour PIP_BG = Colour::hex("3a3020"), PIP_FULL = Colour::hex("ffd23a"),
                     PIP_HOT = Colour::hex("fff3a0");
    // Full rage begins just below 1, so that a rounding error doesn't keep the glow and the sparks
    // away.
    const bool is_full = rage >= 0.999;
    const double wave = math::sin(math::TAU * t / 0.6);
    if (is_full)
        draw_soft(item, Rect::sized(p.x - 30, p.y - 24, 106, 48),
                  {1, 0.85F, 0.2F, alpha(0.4 + 0.6 * (0.5 + 0.5 * wave))});
    for (int i = 0; i < 4; ++i) {
        const Vec2 c = p + Vec2{15.0 * i, 0};
        // A rage of 0.6 makes 2.4 pips: two full, the third filled to 0.4, the fourth empty.
        const double full = share(4 * rage - i);
        draw_diamond(item, c, 8, 10, BLACK.with_alpha(0.8F));
        if (full == 1) {
            // The hot colour shows while `wave` is above 0.5, which is a third of each period of
            // 0.6.
            draw_diamond(item, c, 6, 8, is_full && 0.7 + 0.3 * wave > 0.85 ? PIP_HOT : PIP_FULL);
            continue;
        }
        draw_diamond(item, c, 6, 8, PIP_BG);
        // Under a twentieth the filled tip would be a mere speck, so the pip stays empty.
        if (full > 0.05) draw_partly(item, c, full);
    }
    if (!is_full) return;
    for (int i = 0; i < 3; ++i) {
        // The three sparks are about a third of a cycle apart; each rises by 18 while it shrinks
        // and fades, so its jump back to the start isn't seen.
        const double phase = fraction(t / 0.7 + 0.33 * i);
        item.draw_circle(p + Vec2{-14.0 + 30 * i, -6 - 18 * phase}, 2.2 * (1 - phase) + 0.5,
                         {1, 0.95F, 0.6F, alpha(1 - phase)});
    }
}

// The layers go from the largest to the smallest: dark edge, frame, ground, and the filled part on
// top. Another order would hide the inner ones.
void draw_line(Item& item, const BattleBar& bar, const Rect& line) {
    constexpr Colour GROUND{0.13F, 0.07F, 0.05F, 0.97F};
    item.draw_rect(line.grown(2.5), DARK.with_alpha(0.9F * bar.alpha));
    item.draw_rect(line.grown(1.2), bar.colour.darkened(0.25F).faded(bar.alpha));
    item.draw_rect(line, GROUND.faded(bar.alpha));
    // The lower bound of 1 avoids a division by zero when `n0` isn't set. With 30 of 120 left, a
    // line of 104 is filled for 26.
    const double full = share(bar.n / std::max(1.0, bar.n0));
    const Rect left = Rect::sized(line.left, line.top, line.width() * full, line.height());
    if (left.empty()) return;
    item.draw_rect(left, bar.colour.faded(bar.alpha));
    item.draw_rect(Rect::sized(left.left, left.top, left.width(), 4), WHITE.with_alpha(0.3F * bar.alpha));
}

void draw_leader(Item& item, const BattleBar& bar, Vec2 c) {
    constexpr double R = 16.5;
    constexpr Colour BADGE = Colour::hex("1d2f52");
    item.draw_circle(c + Vec2{1, 2}, 17, BLACK.with_alpha(0.45F * bar.alpha));
    item.draw_circle(c, R, bar.colour.faded(bar.alpha));
    item.draw_ring(c, R, BLACK.with_alpha(0.6F * bar.alpha), 1.5);
    draw_face(item, c, 13.5, bar.face, bar.alpha);
    // A level of 0 or less means that there is no badge.
    if (bar.level <= 0) return;
    item.draw_circle(c + Vec2{11, 11}, 7, BADGE.faded(bar.alpha));
    bar_text(item, c + Vec2{11, 15}, text::fmt(bar.level), 11, WHITE.with_alpha(bar.alpha), true);
}

}  // namespace

// The box reaches 22 above `p` and 32 below it, in units of the bar. Sideways it adds 18 on the
// left and 26 on the right, which leaves room for the disc and the shifted line.
Rect BattleBar::box(Vec2 p, double k, double width) {
    return Rect::sized(p.x - (width / 2 + 18) * k, p.y - 22 * k, (width + 44) * k, BAR_H * k);
}

Rect BattleBar::box_at(Vec2 p) const {
    Rect all = box(p, k, width);
    // The plain box already has 44 to spare. A longer name can push the sides outwards but not
    // inwards: 160 over a bar of 104 without a face gives 84 to each side.
    if (name.width <= width + 44) return all;
    const double middle = p.x + name_x(width, name.width, has_face()) * k, half = (name.width / 2 + 4) * k;
    all.left = std::min(all.left, middle - half);
    all.right = std::max(all.right, middle + half);
    return all;
}

Rect BattleBar::line_at(Vec2 p) const {
    const Rect line = line_of(*this);
    return {p.x + line.left * k, p.y + line.top * k, p.x + line.right * k, p.y + line.bottom * k};
}

BattleBar::Name bar_name(std::string_view name, int level, double bar_width, bool has_face) {
    if (name.empty()) return {};
    UI::fonts();
    std::string text(name);
    // With a face the level stands in the badge of `draw_leader`, so here it would appear twice.
    if (level > 0 && !has_face) text += text::filled(" · %d", level);
    const double wide = bar_width + NAME_PAD;
    // The width at size 1 is scaled for each size tried, so the text needs to be measured just
    // once.
    const double once = UI::font_body.width(text, 1);
    // With a face, a name up to `bar_width + 20` can begin beside the disc, so size 14 within that
    // limit comes before size 16 beyond it. Over a bar of 104, a name of 8 per unit takes 14 (112
    // within 124), but one of 9 fits neither and takes 16 again (144 within 160).
    for (const double limit : {has_face ? bar_width + 20 : wide, wide})
        for (const double size : {16, 14})
            if (once * size <= limit) return {text, size, once * size};
    // The cut text is measured anew, because `once` belongs to the uncut one.
    text = text_layout::cut(UI::font_body, text, 14, wide);
    const double width = UI::font_body.width(text, 14);
    return {std::move(text), 14, width};
}

void draw_bar(Item& item, const BattleBar& bar, double t) {
    constexpr double COUNT = 18;
    constexpr Colour NAME{1, 0.97F, 0.9F};
    double lap = clocks::steady();
    // Everything up to the reset below is in units of the bar, with the middle of its upper edge
    // at the origin. Without the reset, whatever is drawn on this item next would be shifted and
    // scaled too.
    item.draw_set_transform(bar.at, 0, {bar.k, bar.k});
    const Rect line = line_of(bar);
    draw_line(item, bar, line);
    lap = profile::lap("fxb.rect", lap);
    if (bar.rage) draw_rage(item, {line.left + 14, line.top + 26}, *bar.rage, t);
    lap = profile::lap("fxb.pips", lap);
    bar_text(item, {line.center().x, 13}, BattleSim::fmt(bar.n), COUNT, WHITE.with_alpha(bar.alpha));
    lap = profile::lap("fxb.num", lap);
    if (bar.has_face()) draw_leader(item, bar, {line.left - 12, 6});
    lap = profile::lap("fxb.face", lap);
    if (!bar.name.text.empty())
        bar_text(item, {name_x(bar.width, bar.name.width, bar.has_face()), -5}, bar.name.text, bar.name.size,
                 NAME.faded(bar.alpha));
    item.draw_set_transform({});
    profile::add("fxb.name", lap);
}

void draw_bar_link(Item& item, const BattleBar& bar) {
    // An empty link means that none is to be drawn, and `back()` below needs at least one point.
    if (bar.link.empty()) return;
    const Colour edge = DARK.with_alpha(0.7F * bar.alpha);
    item.draw_polyline(bar.link, edge, 5.5 * bar.k, true);
    item.draw_polyline(bar.link, bar.colour.faded(0.95F * bar.alpha), 3 * bar.k, true);
    item.draw_circle(bar.link.back(), 6 * bar.k, edge);
    item.draw_circle(bar.link.back(), 4.2 * bar.k, bar.colour.faded(bar.alpha));
}
