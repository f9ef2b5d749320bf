#include "screens/windows/army/card_places.h"

namespace {

constexpr double HEAD = 80, FOOT = 140;  // of the screen, for what else stands there

}  // namespace

Vec2 card_places::beside(Vec2 target, Vec2 card, Vec2 screen, double right) {
    constexpr double AWAY = 70, EDGE = 10;
    const double x = target.x < screen.x / 2 ? target.x + AWAY : target.x - AWAY - card.x;
    return {math::clamp(x, EDGE, right - card.x),
            math::clamp(target.y - card.y / 2, HEAD, screen.y - card.y - FOOT)};
}

Vec2 card_places::clear_of(std::optional<Vec2> army, Vec2 card, Vec2 screen) {
    constexpr double ABOVE_ARMY = 40;
    const double y = screen.y - card.y - FOOT;
    const bool hides = army && army->y > y - ABOVE_ARMY && army->y < screen.y;
    return {(screen.x - card.x) / 2, hides ? HEAD : y};
}
