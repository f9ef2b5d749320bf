/*
 * Draws a small scheme of whom a card reaches: the hero on the left, his target on the right and
 * the shape of the area between or around them. scheme() makes the panel and hands the work to
 * Drawing, which is made anew for each draw, so places and sizes always fit the present area.
 * Distances of the game are turned into pixels by cell_.
 */
#include "screens/windows/heroes/scheme.h"

#include <numbers>

#include "kit/ui.h"

namespace {

constexpr Colour OWN = Colour::hex("5fb2ff"), ENEMY = Colour::hex("e8483a");
constexpr float AREA = 0.28F;

class Drawing {
  public:
    // In an area of 200 by 100 a cell is 12, the hero stands at (48, 56) and the target at (144,
    // 50).
    Drawing(Item& item, Vec2 size)
        : item_(item),
          cell_(0.12 * size.y),
          hero_{0.24 * size.x, 0.56 * size.y},
          target_{0.72 * size.x, 0.5 * size.y} {}

    void draw(const std::optional<Aim>& aim) {
        // The area comes first so that the dots lie on top of it. Without an aim there is only the
        // hero with a wide ring, and a chain gets that ring too, as draw_area draws nothing for
        // it.
        if (aim) draw_area(*aim);
        if (!aim || aim->shape == AreaShape::chain) item_.draw_ring(hero_, 1.2 * cell_, OWN.faded(0.7F), 3);
        if (aim) dot(target_, ENEMY, 0.55);
        dot(hero_, OWN, 0.6);
        item_.draw_ring(hero_, 0.6 * cell_, WHITE, 3);
    }

  private:
    void draw_area(const Aim& aim) {
        const double radius = aim.r * cell_;
        switch (aim.shape) {
            case AreaShape::single:
                item_.draw_line(hero_, target_, ENEMY.faded(0.8F), 4, true);
                break;
            case AreaShape::circle_target:
                disc(target_, radius, ENEMY);
                // One of those hit stands in the middle already, so max 3 gives two dots around
                // it. More than four are not drawn, and a max of 0 or 1 gives none.
                around(target_, 0.6 * radius, std::min(aim.max - 1, 4), ENEMY);
                break;
            case AreaShape::circle_self:
                disc(hero_, radius, OWN);
                around(hero_, 0.62 * radius, std::min(aim.max - 1, 4), OWN);
                break;
            case AreaShape::fan:
                fan(radius, std::min(aim.max - 1, 3));
                break;
            case AreaShape::chain:
                break;
        }
    }

    void dot(Vec2 at, const Colour& colour, double radius = 0.42) {
        // A dark rim, 2 pixels wider whatever the dot's size, sets the dot off from the area below
        // it.
        item_.draw_circle(at, radius * cell_ + 2, BLACK.with_alpha(0.6F));
        item_.draw_circle(at, radius * cell_, colour);
    }

    void disc(Vec2 at, double radius, const Colour& colour) {
        item_.draw_circle(at, radius, colour.faded(AREA));
        item_.draw_ring(at, radius, colour.faded(0.8F), 2);
    }

    void around(Vec2 centre, double radius, int count, const Colour& colour) {
        for (int i = 0; i < count; ++i)
            dot(centre + Vec2::at_angle(2 * std::numbers::pi * i / count - 0.9) * radius, colour);
    }

    /// Towards a point ahead, with as many hit as fit into it.
    void fan(double radius, int count) {
        constexpr double HALF = std::numbers::pi / 3;
        const double ahead = (target_ - hero_).angle();
        std::vector<Vec2> points{hero_};
        // 21 points, 6 degrees apart, from 60 degrees on one side of the target to 60 on the
        // other; i = 10 points straight at it.
        for (int i = 0; i <= 20; ++i)
            points.push_back(hero_ + Vec2::at_angle(ahead + HALF * (i / 10.0 - 1)) * radius);
        item_.draw_colored_polygon(points, ENEMY.faded(AREA));
        // The polygon closes by itself, but the line needs the hero once more as its end.
        points.push_back(hero_);
        item_.draw_polyline(points, ENEMY.faded(0.8F), 2, true);
        for (int i = 0; i < count; ++i) {
            // Spreads the dots over 39 degrees to either side, within the fan's edges: three stand
            // at -39, 0 and 39. A single one stands straight ahead, which also avoids dividing by
            // 0.
            const double turn = count > 1 ? HALF * 0.65 * (2.0 * i / (count - 1) - 1) : 0;
            dot(hero_ + Vec2::at_angle(ahead + turn) * (0.7 * radius), ENEMY);
        }
    }

    Item& item_;
    double cell_;
    Vec2 hero_, target_;
};

}  // namespace

std::unique_ptr<Control> scheme(const std::optional<Aim>& aim, Vec2 size) {
    auto made = std::make_unique<Panel>(UI::box(Colour::hex("0a1020"), Colour::hex("4a5a80"), 10, 2, 0));
    made->set_min_size(size);
    made->set_align(Align::CENTER, Align::CENTER);
    made->set_input(Control::Input::IGNORE);
    Control& drawing = made->add<Control>();
    // The aim is copied, since the drawing runs after this function has returned.
    drawing.set_drawing([aim](Item& item, Vec2 area) { Drawing(item, area).draw(aim); });
    return made;
}
