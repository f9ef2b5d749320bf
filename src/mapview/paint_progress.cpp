#include "mapview/paint_progress.h"

#include "base/format.h"
#include "kit/sprites.h"

std::string PaintProgress::text(const PaintCache::Progress& progress) {
    if (progress.have >= progress.wanted) return "";
    return text::filled("Земля карты: %d из %d", progress.have, progress.wanted) +
           (progress.lacks_room ? " · мало места на телефоне — освободите память" : "");
}

void PaintProgress::tell(const PaintCache::Progress& progress, const std::optional<Rect>& bar) {
    constexpr double SIZE = 18, ABOVE = 14;
    const std::string text = PaintProgress::text(progress);
    if (!text.empty()) {
        const double bottom = bar && !bar->empty() ? bar->top : canvas_.size().y;
        item_.set_position({canvas_.size().x / 2, bottom - ABOVE});
    }
    if (std::exchange(shown_, text) == text) return;
    item_.clear();
    const Vec2 left{-UI::font_body.width(text, SIZE) / 2, 0};
    item_.draw_string_outline(UI::font_body, left, text, Item::Align::LEFT, -1, SIZE, 6,
                              {0.08F, 0.06F, 0.04F, 0.9F});
    item_.draw_string(UI::font_body, left, text, Item::Align::LEFT, -1, SIZE);
}
