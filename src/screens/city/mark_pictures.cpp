/*
 * Paints two small pictures in code by testing each pixel against simple shapes. Pixels outside
 * the shapes are left as the new picture has them.
 */
#include "screens/city/mark_pictures.h"

#include <cmath>

#include "base/geometry.h"
#include "engine/colour.h"

Picture city::bubble_picture() {
    constexpr Vec2 MIDDLE{38, 37};
    constexpr int POINTER_TOP = 60, POINTER_END = 84, RIM_END = 66;
    const Pixel rim = Colour::hex("d9a640").pixel(), body = Colour{1, 0.98F, 0.92F, 0.97F}.pixel();
    Picture picture(76, 86);
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            const double d = Vec2{x * 1.0, y * 1.0}.distance(MIDDLE);
            // A triangle that narrows downwards: its half width is below 11.5 in row 61 and below
            // 0.5 in row 83.
            const bool pointer =
                y > POINTER_TOP && y < POINTER_END && std::abs(x - MIDDLE.x) < (POINTER_END - y) * 0.5;
            // The rim is the outer 4 of a radius of 34. It stops at row 66, so that no golden line
            // parts the bubble from its pointer.
            if (d <= 34 || pointer) picture.at(x, y) = d > 30 && y < RIM_END ? rim : body;
        }
    return picture;
}

Picture city::cross_picture() {
    constexpr int SIDE = 48;
    const Pixel red = Colour::hex("e23b3b").pixel(), white = WHITE.pixel();
    Picture picture(SIDE, SIDE);
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            const int dx = std::abs(x - SIDE / 2), dy = std::abs(y - SIDE / 2);
            // The red arms are tested first. The white shape reaches 2 pixels further on all
            // sides, so only an outline of it is left.
            if ((dx <= 7 && dy <= 18) || (dy <= 7 && dx <= 18))
                picture.at(x, y) = red;
            else if ((dx <= 9 && dy <= 20) || (dy <= 9 && dx <= 20))
                picture.at(x, y) = white;
        }
    return picture;
}
