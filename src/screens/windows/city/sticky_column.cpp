#include "screens/windows/city/sticky_column.h"

#include <algorithm>

void StickyColumn::entered() {
    for (Control* above = parent(); above && !area_; above = above->parent())
        area_ = dynamic_cast<ScrollArea*>(above);
    if (area_) hear(area_->scrolled, [this] { resized(); });
}

void StickyColumn::arrange(Vec2 size) {
    const double height = column_.needed_height(size.x);
    const double hidden = area_ ? area_->on_canvas().top - on_canvas().top : 0;
    put(column_, Rect::sized(0, std::clamp(hidden, 0.0, std::max(0.0, size.y - height)), size.x, height));
}
