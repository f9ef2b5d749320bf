/*
 * Draws a flame from two fixed polygons, one orange and a yellow one on top, and puts it beside a
 * number in a small badge. The badge starts hidden with an empty label, which other code finds by
 * its name "n".
 */
#include "kit/streak.h"

#include <vector>

#include "kit/containers.h"
#include "kit/labels.h"
#include "kit/styles.h"

namespace {

constexpr Vec2 FLAME_BOX{22, 30};
constexpr Vec2 FLAME_OUT[] = {{12, 0}, {16, 8}, {21, 14}, {22, 20}, {19, 27}, {12, 30},
                              {5, 27}, {2, 20}, {4, 13},  {8, 9},   {10, 12}};
constexpr Vec2 FLAME_IN[] = {{12, 12}, {15, 18}, {16, 23}, {12, 28}, {8, 23}, {9, 18}};

}  // namespace

std::unique_ptr<Panel> UI::streak_badge() {
    auto made = std::make_unique<Panel>(box({0.16F, 0.06F, 0.02F, 0.95F}, Colour::hex("ffb04a"), 14, 2, 4));
    made->set_name("streak_badge");
    made->set_input(Control::Input::IGNORE);
    auto days = outlined("", 18, Colour::hex("ffe7a8"));
    days->set_name("n");
    made->add(hbox({flame(26), std::move(days)}, 2));
    made->set_visible(false);
    return made;
}

std::unique_ptr<Control> UI::flame(double sz) {
    // The height decides the scale: at 26, k is 26 / 30, about 0.87, and the width comes to about
    // 19.
    const double k = sz / FLAME_BOX.y;
    auto made = spacer(FLAME_BOX.x * k, sz);
    made->set_drawing([k](Item& item, Vec2) {
        item.draw_set_transform({}, 0, {k, k});
        item.draw_colored_polygon(FLAME_OUT, Colour::hex("ff7a1f"));
        item.draw_colored_polygon(FLAME_IN, Colour::hex("ffd84a"));
    });
    return made;
}
