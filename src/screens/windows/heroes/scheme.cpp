#include "screens/windows/heroes/scheme.h"

#include <numbers>

#include "kit/ui.h"

namespace {

constexpr Colour OWN = Colour::hex("5fb2ff"), ENEMY = Colour::hex("e8483a");
constexpr float AREA = 0.28F;

class Drawing {
  public:
    Drawing(Item& item, Vec2 size)
        : item(item),
          cell(0.12 * size.y),
          hero{0.24 * size.x, 0.56 * size.y},
          target{0.72 * size.x, 0.5 * size.y} {}

    void draw(const std::optional<Aim>& aim) {
        if (aim) draw_area(*aim);
        if (!aim || aim->shape == AreaShape::chain) item.draw_ring(hero, 1.2 * cell, OWN.faded(0.7F), 3);
        if (aim) dot(target, ENEMY, 0.55);
        dot(hero, OWN, 0.6);
        item.draw_ring(hero, 0.6 * cell, WHITE, 3);
    }

  private:
    void draw_area(const Aim& aim) {
        const double radius = aim.r * cell;
        switch (aim.shape) {
            case AreaShape::single:
                item.draw_line(hero, target, ENEMY.faded(0.8F), 4, true);
                break;
            case AreaShape::circle_target:
                disc(target, radius, ENEMY);
                around(target, 0.6 * radius, std::min(aim.max - 1, 4), ENEMY);
                break;
            case AreaShape::circle_self:
                disc(hero, radius, OWN);
                around(hero, 0.62 * radius, std::min(aim.max - 1, 4), OWN);
                break;
            case AreaShape::fan:
                fan(radius, std::min(aim.max - 1, 3));
                break;
            case AreaShape::chain:
                break;
        }
    }

    void dot(Vec2 at, const Colour& colour, double radius = 0.42) {
        item.draw_circle(at, radius * cell + 2, BLACK.with_alpha(0.6F));
        item.draw_circle(at, radius * cell, colour);
    }

    void disc(Vec2 at, double radius, const Colour& colour) {
        item.draw_circle(at, radius, colour.faded(AREA));
        item.draw_ring(at, radius, colour.faded(0.8F), 2);
    }

    void around(Vec2 centre, double radius, int count, const Colour& colour) {
        for (int i = 0; i < count; ++i)
            dot(centre + Vec2::at_angle(2 * std::numbers::pi * i / count - 0.9) * radius, colour);
    }

    /// Towards a point ahead, with as many hit as fit into it.
    void fan(double radius, int count) {
        constexpr double HALF = std::numbers::pi / 3;
        const double ahead = (target - hero).angle();
        std::vector<Vec2> points{hero};
        for (int i = 0; i <= 20; ++i)
            points.push_back(hero + Vec2::at_angle(ahead + HALF * (i / 10.0 - 1)) * radius);
        item.draw_colored_polygon(points, ENEMY.faded(AREA));
        points.push_back(hero);
        item.draw_polyline(points, ENEMY.faded(0.8F), 2, true);
        for (int i = 0; i < count; ++i) {
            const double turn = count > 1 ? HALF * 0.65 * (2.0 * i / (count - 1) - 1) : 0;
            dot(hero + Vec2::at_angle(ahead + turn) * (0.7 * radius), ENEMY);
        }
    }

    Item& item;
    double cell;
    Vec2 hero, target;
};

}  // namespace

std::unique_ptr<Control> scheme(const std::optional<Aim>& aim, Vec2 size) {
    auto made = std::make_unique<Panel>(UI::box(Colour::hex("0a1020"), Colour::hex("4a5a80"), 10, 2, 0));
    made->set_min_size(size);
    made->set_align(Align::CENTER, Align::CENTER);
    made->set_input(Control::Input::IGNORE);
    Control& drawing = made->add<Control>();
    drawing.set_drawing([aim](Item& item, Vec2 area) { Drawing(item, area).draw(aim); });
    return made;
}
