/*
 * Draws the small signs of the hero windows from circles, polygons and lines, so that they scale
 * to whatever size is asked for. The functions that return a control make a spacer of a fixed size
 * and give it a drawing callback, which runs later and therefore captures its values by copy.
 * Shapes are painted from back to front: the order of the draw calls decides what stays visible.
 * Coins for shards and tokens share one base, to which a face or a star is added.
 */
#include "screens/windows/heroes/emblems.h"

#include <numbers>

#include "content/data.h"
#include "content/heroes.h"
#include "kit/ui.h"

namespace {

constexpr Colour LIT = Colour::hex("ffd23e"), LIT_EDGE = Colour::hex("7a4a00");
constexpr Colour UNLIT = Colour::hex("39435c"), UNLIT_EDGE = Colour::hex("141a2a");

// Ten points, 36° apart, alternate between the tips and the notches of a five-pointed star. Index
// 0 gives −90°, which is straight up because y grows downwards; index 1 gives −54° at 0.46 of the
// radius.
std::array<Vec2, 10> star_points(Vec2 centre, double radius) {
    constexpr double INNER = 0.46;
    std::array<Vec2, 10> points;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const double angle = (static_cast<double>(i) / 5 - 0.5) * std::numbers::pi;
        points[i] = centre + Vec2::at_angle(angle) * (i % 2 == 0 ? radius : INNER * radius);
    }
    return points;
}

// Three discs, each smaller than the one before, leave a dark rim and a coloured ring around a
// darker middle. At size 44 the radius is 22, so the ring runs from 20.9 in to 18.26. The ring is
// at least 2 wide, or it would vanish on tiny coins.
void draw_coin(Item& item, Vec2 size, const Colour& colour) {
    const Vec2 centre = size / 2;
    const double radius = size.x / 2;
    item.draw_circle(centre, radius, Colour::hex("1a1206"));
    item.draw_circle(centre, 0.95 * radius, colour);
    item.draw_circle(centre, 0.95 * radius - std::max(2.0, 0.12 * radius), colour.darkened(0.55F));
}

std::unique_ptr<Control> coin(Rarity rarity, double size) {
    auto made = UI::spacer(size, size);
    made->set_align(Align::CENTER, Align::CENTER);
    made->set_drawing([colour = colour_of(rarity)](Item& item, Vec2 area) { draw_coin(item, area, colour); });
    return made;
}

}  // namespace

void emblems::draw_star(Item& item, Vec2 centre, double radius, const Colour& fill, const Colour& edge) {
    item.draw_colored_polygon(star_points(centre, radius), edge);
    item.draw_colored_polygon(star_points(centre, 0.78 * radius), fill);
    const auto points = star_points(centre, radius);
    // The outline goes on last, over the seam between the two polygons. The remainder joins the
    // tenth point back to the first.
    for (std::size_t i = 0; i < points.size(); ++i)
        item.draw_line(points[i], points[(i + 1) % points.size()], edge, 0.08 * radius, true);
}

std::unique_ptr<Control> emblems::stars(int lit, int of, double size) {
    constexpr double STEP = 1.04;
    // Centres lie 1.04 sizes apart, with half a star beyond the first and the last. Five stars of
    // 30 need 30 * (1 + 4.16) = 154.8; the last centre is at 139.8 and its edge at 154.8. The
    // drawing below must keep to the same STEP.
    auto made = UI::spacer(size * (1 + STEP * (of - 1)), size);
    made->set_align(Align::CENTER, Align::CENTER);
    made->set_drawing([lit, of, size](Item& item, Vec2) {
        for (int i = 0; i < of; ++i)
            draw_star(item, {size * (0.5 + STEP * i), 0.52 * size}, size / 2, i < lit ? LIT : UNLIT,
                      i < lit ? LIT_EDGE : UNLIT_EDGE);
    });
    return made;
}

std::unique_ptr<Control> emblems::shard(HeroId hero, double size) {
    auto made = coin(data().heroes.at(hero).rarity, size);
    Image& face =
        made->add(UI::image(UI::face_tex(hero.text(), Texture::When::LATER), Vec2{0.8, 0.8} * size, true));
    // A face of 0.8 with a margin of 0.1 on both sides sits in the middle. Its radius is 0.8 of
    // the coin's, while the coloured ring ends at 0.83 or less, so on a coin of the default size
    // the ring stays in sight around the face.
    face.set_position(Vec2{0.1, 0.1} * size);
    face.item().set_material(UI::circle_mat());
    return made;
}

std::unique_ptr<Control> emblems::token(Rarity rarity, double size) {
    auto made = coin(rarity, size);
    // This drawing takes the place of the one set by `coin`, so it has to paint the coin itself
    // before the star.
    made->set_drawing([colour = colour_of(rarity)](Item& item, Vec2 area) {
        draw_coin(item, area, colour);
        draw_star(item, area / 2, 0.32 * area.x, colour.lightened(0.5F), colour.darkened(0.7F));
    });
    return made;
}

std::unique_ptr<Control> emblems::ready_badge(double size) {
    auto made = UI::spacer(size, size);
    made->set_drawing([](Item& item, Vec2 area) {
        const Vec2 centre = area / 2;
        const double radius = area.x / 2;
        item.draw_circle(centre, radius, Colour::hex("0c2a0e"));
        item.draw_circle(centre, 0.86 * radius, Colour::hex("48b548"));
        // Maps arrow coordinates, given in radii from the centre, to the control. The seven points
        // go round the outline from the tip at the top, and lie within the green disc of 0.86.
        const auto at = [&](double x, double y) { return centre + Vec2{x, y} * radius; };
        const Vec2 arrow[] = {at(0, -0.62),  at(0.52, -0.06), at(0.2, -0.06),  at(0.2, 0.5),
                              at(-0.2, 0.5), at(-0.2, -0.06), at(-0.52, -0.06)};
        item.draw_colored_polygon(arrow, WHITE);
    });
    return made;
}

// Measures are shares of `size`, so the lock keeps its proportions. The shackle comes first and
// the body after it: the legs end at 0.04 below the centre while the body starts at −0.02, which
// hides their ends.
void emblems::draw_padlock(Item& item, Vec2 centre, double size, const LockLook& look) {
    const double rim = 0.05 * size, width = 0.62 * size, height = 0.46 * size;
    const Vec2 arch = centre + Vec2{0, -0.1 * size};
    const double radius = 0.2 * size;
    const auto shackle = [&](const Colour& colour, double thick) {
        // From π to 2π is the upper half of the circle, as y grows downwards.
        item.draw_arc(arch, radius, std::numbers::pi, 2 * std::numbers::pi, 16, colour, thick, true);
        for (const double side : {-radius, radius})
            item.draw_line(arch + Vec2{side, 0}, arch + Vec2{side, 0.14 * size}, colour, thick, true);
    };
    // The same shape twice: at size 100 a stroke of 20 in the rim colour, then one of 10 over it,
    // which leaves a rim of 5 on either side.
    shackle(look.rim, 0.1 * size + 2 * rim);
    shackle(look.shackle, 0.1 * size);
    const Rect body = Rect::sized(centre.x - width / 2, centre.y - 0.02 * size, width, height);
    item.draw_box(body, {.fill = look.body,
                         .border = look.rim,
                         .radius = Box::Corners(0.09 * size),
                         .border_width = Sides(rim)});
    const Vec2 hole = body.center() + Vec2{0, -0.04 * size};
    item.draw_circle(hole, 0.065 * size, look.rim);
    item.draw_line(hole, hole + Vec2{0, 0.13 * size}, look.rim, 0.06 * size, true);
}

std::unique_ptr<Control> emblems::lock_badge(double size) {
    auto made = UI::spacer(size, size);
    made->set_drawing([size](Item& item, Vec2 area) { draw_padlock(item, area / 2, size); });
    return made;
}
