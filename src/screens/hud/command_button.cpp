#include "screens/hud/command_button.h"

#include <algorithm>
#include <vector>

#include "kit/ui.h"

namespace {

constexpr double UNIT = 1.3;  ///< the signs are measured in
const Colour LIGHT = WHITE.with_alpha(0.96F);

class Strokes {
  public:
    Strokes(Item& item, Vec2 centre) : item_(item), centre_(centre) {}

    void polygon(std::initializer_list<Vec2> corners) {
        std::vector<Vec2> placed;
        for (const Vec2 corner : corners) placed.push_back(at(corner));
        item_.draw_colored_polygon(placed, LIGHT);
    }
    void rect(double x, double y, double w, double h, const Colour& colour = LIGHT) {
        const Vec2 corner = at({x, y});
        item_.draw_rect(Rect::sized(corner.x, corner.y, w * UNIT, h * UNIT), colour);
    }
    void dot(Vec2 middle, double radius) { item_.draw_circle(at(middle), radius * UNIT, LIGHT); }

  private:
    Vec2 at(Vec2 p) const { return centre_ + p * UNIT; }

    Item& item_;
    Vec2 centre_;
};

Style disc(const Colour& colour, double size) {
    Box look;
    look.fill = colour;
    look.border = Colour::hex("f3d27a");
    look.border_width = Sides(3);
    look.radius = Box::Corners(size / 2);
    look.shadow = BLACK.with_alpha(0.5F);
    look.shadow_size = 4;
    return {look, {}};
}

/// Only its disc can be pressed, not the corners around it.
class CommandButton : public Button {
  protected:
    bool hit(Vec2 point, Vec2 size) const override { return point.distance(size / 2) <= size.x / 2; }
};

}  // namespace

void draw_command_sign(Item& item, Vec2 centre, CommandSign sign) {
    Strokes pen(item, centre);
    switch (sign) {
        case CommandSign::home:
            pen.polygon({{-12, -1}, {0, -12}, {12, -1}});
            pen.rect(-8, -1, 16, 12);
            pen.rect(-3, 4, 6, 7, BLACK.with_alpha(0.55F));
            break;
        case CommandSign::stop:
            pen.rect(-9, -9, 18, 18);
            break;
        case CommandSign::retreat:
            pen.polygon({{-13, 0}, {-2, -10}, {-2, 10}});
            pen.rect(-3, -4, 15, 8);
            break;
        case CommandSign::info:
            pen.dot({0, -8}, 2.8);
            pen.rect(-2.4, -3, 4.8, 14);
            break;
    }
}

std::unique_ptr<Button> command_button(const std::string& caption, const Colour& colour, CommandSign sign,
                                       double size, Callback<void()> action) {
    auto made = std::make_unique<CommandButton>();
    made->set_name(caption);
    made->set_tooltip(caption);
    made->set_min_size({size, size});
    made->set_style(disc(colour, size));
    made->set_style(ButtonState::PRESSED, disc(colour.darkened(0.25F), size));
    made->set_halo(true);
    made->on_press = std::move(action);
    made->set_drawing([sign](Item& item, Vec2 area) { draw_command_sign(item, area / 2, sign); });
    return made;
}
