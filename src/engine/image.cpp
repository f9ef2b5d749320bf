#include "engine/image.h"

#include <algorithm>

#include "engine/frames.h"

void Image::set_texture(Texture texture) {
    if (picture == texture) return;
    picture = std::move(texture);
    redraw();
}

void Image::set_fit(Fit new_fit) {
    fit = new_fit;
    redraw();
}

void Image::set_part(const Rect& new_part) {
    part = new_part;
    redraw();
}

void Image::draw(Item& item, Vec2 size) {
    // A picture that is still being read has no proportions yet.
    if (picture.state() == Texture::State::LOADING && reading.done()) reading = redraw_when_read();
    if (!picture || size.x <= 0 || size.y <= 0) return;

    Rect rect{0, 0, size.x, size.y}, shown = part.value_or(Rect{0, 0, picture.size().x, picture.size().y});
    const Vec2 whole{shown.width(), shown.height()};
    const double across = size.x / whole.x, down = size.y / whole.y;
    if (fit == Fit::INSIDE) {
        const Vec2 free = (size - whole * std::min(across, down)) / 2;
        rect = {free.x, free.y, size.x - free.x, size.y - free.y};
    } else if (fit == Fit::COVER) {
        const Vec2 cut = (whole - size / std::max(across, down)) / 2;
        shown = {shown.left + cut.x, shown.top + cut.y, shown.right - cut.x, shown.bottom - cut.y};
    }
    item.draw_texture_part(picture, rect, shown);
}

Task<> Image::redraw_when_read() {
    while (picture.state() == Texture::State::LOADING) co_await frames::next();
    redraw();
}
