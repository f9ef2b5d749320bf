#include <algorithm>

#include "engine/button.h"
#include "engine/controls_parts.h"
#include "engine/keyboard.h"
#include "engine/text_field.h"

/// Nothing moves under a finger: a press takes the focus and so the keyboard away, and would miss its button.
void Controls::Parts::make_room_for_keyboard() {
    if (owner.touched()) return;
    const double keyboard = keyboard_height(canvas);
    bool moves = false;
    for (Layer& layer : layers) {
        const double rise = keyboard > 0 ? rise_for_focus(layer, keyboard) : 0;
        moves |= std::exchange(layer.rise, rise) != rise;
    }
    if (moves) lay_out();
}

/// Who types sees the field, and close below it what he will press next.
double Controls::Parts::rise_for_focus(const Layer& layer, double keyboard) const {
    constexpr double CLOSE = 250, ABOVE = 20;
    const Control* const field = owner.focused();
    if (!field || !field->inside(*layer.control)) return 0;
    const Rect area = field->on_canvas();
    double lowest = area.bottom;
    const auto see = [&](const auto& controls) {
        for (const Control* const next : controls)
            if (const double bottom = next->on_canvas().bottom;
                next->shown() && bottom <= area.bottom + CLOSE)
                lowest = std::max(lowest, bottom);
    };
    see(layer.control->all<Button>());
    see(layer.control->all<TextField>());
    const double covered = lowest + layer.rise - (size.y - keyboard);
    return std::clamp(std::min(covered, area.top + layer.rise - ABOVE), 0.0, keyboard);
}
