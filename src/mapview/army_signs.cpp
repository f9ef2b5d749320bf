#include "mapview/army_signs.h"

#include <cmath>

#include "base/format.h"
#include "kit/sprites.h"
#include "mapview/colours.h"

namespace {

constexpr Colour WOOD = Colour::hex("4a3015"), GOLD = Colour::hex("e7c46a");

}  // namespace

void draw_banner(Item& item, Vec2 at, const Colour& side, double scale, double t) {
    constexpr double LENGTH = 32, HEIGHT = 20, NOTCH = 0.78;
    constexpr int PARTS = 5;
    item.draw_set_transform(at, 0, {scale, scale});
    const Vec2 top{-38, -80};
    item.draw_line({-38, 14}, top, WOOD, 4);
    item.draw_circle(top, 4, GOLD);
    std::vector<Vec2> cloth;
    const auto point = [&](double share, double down) {
        return top + Vec2{share * LENGTH, 2 + down * HEIGHT + 3 * share * math::sin(6 * t - 4 * share)};
    };
    for (int i = 0; i <= PARTS; ++i) cloth.push_back(point(1.0 * i / PARTS, 0));
    cloth.push_back(point(NOTCH, 0.5));
    for (int i = PARTS; i >= 0; --i) cloth.push_back(point(1.0 * i / PARTS, 1));
    item.draw_colored_polygon(cloth, side.darkened(0.05F));
    cloth.push_back(cloth.front());
    item.draw_polyline(cloth, side.darkened(0.55F), 2);
    item.draw_set_transform({});
}

void draw_reinforcements(Item& item, Vec2 at, int count, double scale) {
    constexpr double SIZE = 15;
    const std::string number = std::to_string(count);
    const Vec2 disc{0, -50}, pennant[] = {{0, -44}, {24, -36}, {0, -28}};
    item.draw_set_transform(at, 0, {scale, scale});
    item.draw_line({0, 0}, {0, -44}, WOOD, 3);
    item.draw_colored_polygon(pennant, side::ALLY);
    item.draw_circle(disc, 11, {0.05F, 0.08F, 0.16F, 0.95F});
    item.draw_ring(disc, 11, side::ALLY, 2);
    item.draw_string(UI::font_body, disc + Vec2{-UI::font_body.width(number, SIZE) / 2, 0.36 * SIZE}, number,
                     Item::Align::LEFT, -1, SIZE);
    item.draw_set_transform({});
}

void draw_cart(Item& item, Vec2 at, Race race, bool to_the_left, double t) {
    constexpr double WIDTH = 90;
    const Texture cart =
        UI::tex("assets/sprites/city/d_" + std::string(name_of(race)) + "_cart.png", Texture::When::LATER);
    if (!cart) return;
    item.draw_set_transform(at + Vec2{0, 14}, 0, {1, 0.4});
    item.draw_circle({}, 34, BLACK.with_alpha(0.3F));
    item.draw_set_transform({});
    const double height = WIDTH * cart.height() / cart.width(), bob = std::abs(math::sin(6 * t)) * 3;
    const Rect area = Rect::sized(at.x - WIDTH / 2, at.y - 70 - bob, WIDTH, height);
    item.draw_texture_rect(cart, to_the_left ? Rect{area.right, area.top, area.left, area.bottom} : area);
}

void draw_scouts(Item& item, Vec2 at, const Colour& side) {
    item.draw_circle(at + Vec2{0, 3}, 15, BLACK.with_alpha(0.35F));
    item.draw_ring(at, 14, side.darkened(0.3F), 3);
    item.draw_circle(at, 10, side);
    item.draw_circle(at - Vec2{3, 3}, 3, WHITE.with_alpha(0.7F));
}

std::string rally_tail(int members) {
    return " бойцов · " + text::counted(members, "участник", "участника", "участников");
}
