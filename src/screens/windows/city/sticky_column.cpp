#include "screens/windows/city/sticky_column.h"

#include <algorithm>

void StickyColumn::entered() {
    for (Control* above = parent(); above && !area; above = above->parent())
        area = dynamic_cast<ScrollArea*>(above);
    if (area) hear(area->scrolled, [this] { resized(); });
}

void StickyColumn::arrange(Vec2 size) {
    const double height = column.needed_height(size.x);
    const double hidden = area ? area->on_canvas().top - on_canvas().top : 0;
    put(column, Rect::sized(0, std::clamp(hidden, 0.0, std::max(0.0, size.y - height)), size.x, height));
}
