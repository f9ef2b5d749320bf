#pragma once

#include <array>
#include <cstdint>

#include "engine/style.h"
#include "engine/text_look.h"

/// The four looks of a button.
enum class ButtonState : std::uint8_t { NORMAL, HOVERED, PRESSED, DISABLED };

/// How each kind of control looks unless it says otherwise itself. A control follows the theme of the nearest
/// control above it that has one.
struct Theme {
    template <class T>
    using PerState = std::array<T, 4>;  ///< by `ButtonState`

    TextLook text;  ///< of labels, and where nothing else is said

    struct {
        PerState<Style> styles;
        PerState<Colour> text{WHITE, WHITE, WHITE, WHITE};
        Colour outline = BLACK;
        double outline_width = 0;
    } button;

    Style panel;

    struct {
        Style track, fill;
    } progress_bar;

    struct {
        Style track, fill, fill_hovered;  ///< the padding above and below the middle makes the track's height
        Texture knob, knob_hovered;
    } slider;

    struct {
        Style track, thumb, thumb_hovered;  ///< the padding left and right of the middle makes the width
    } scroll_bar;

    struct {
        Style style;
        Colour text = WHITE, hint{1, 1, 1, 0.5F}, caret = WHITE;
    } text_field;

    struct {
        Style style;
        Colour text = WHITE;
    } tooltip;

    double row_gap = 10, column_gap = 8;
};
