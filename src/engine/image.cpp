/*
 * Draws a texture into the area of a control, whole, cropped or stretched. A new texture or part
 * asks for a redraw, and `draw` works out the rectangles anew. While the picture is being read, a
 * single task waits for it and then asks for one more redraw.
 */
#include "engine/image.h"

#include <algorithm>

#include "engine/frames.h"

void Image::set_texture(Texture texture) {
    if (picture_ == texture) return;
    picture_ = std::move(texture);
    redraw();
}

void Image::set_part(const Rect& new_part) {
    part_ = new_part;
    redraw();
}

void Image::draw(Item& item, Vec2 size) {
    // A picture that is still being read has no proportions yet.
    if (picture_.state() == Texture::State::LOADING && reading_.done()) reading_ = redraw_when_read();
    if (!picture_ || size.x <= 0 || size.y <= 0) return;

    Rect rect{0, 0, size.x, size.y}, shown = part_.value_or(Rect{0, 0, picture_.size().x, picture_.size().y});
    const Vec2 whole{shown.width(), shown.height()};
    const double across = size.x / whole.x, down = size.y / whole.y;
    if (fit_ == Fit::INSIDE) {
        // An area of 200 by 100 and a picture of 100 by 100 give the scale 1, with 50 free on the
        // left and right.
        const Vec2 free = (size - whole * std::min(across, down)) / 2;
        rect = {free.x, free.y, size.x - free.x, size.y - free.y};
    } else if (fit_ == Fit::COVER) {
        // The same sizes give the scale 2 here, so 25 rows go at the top and at the bottom.
        const Vec2 cut = (whole - size / std::max(across, down)) / 2;
        shown = {shown.left + cut.x, shown.top + cut.y, shown.right - cut.x, shown.bottom - cut.y};
    }
    item.draw_texture_part(picture_, rect, shown);
}

Task<> Image::redraw_when_read() {
    while (picture_.state() == Texture::State::LOADING) co_await frames::next();
    redraw();
}
