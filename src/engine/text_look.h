#pragma once

#include <optional>
#include <string_view>

#include "engine/item.h"

/// How letters look. An outline of width 0 is none.
struct TextLook {
    Font font;
    double size = 16;
    Colour colour = WHITE;
    Colour outline = BLACK;
    double outline_width = 0;

    bool operator==(const TextLook&) const = default;

    double width(std::string_view text) const { return font.width(text, size); }
    double line_height() const { return font.line_height(size); }
    /// One line into a rectangle: centred from top to bottom, and cut off at the right if `clipped`.
    void draw(Item& item, const Rect& rect, std::string_view text, Item::Align align = Item::Align::LEFT,
              bool clipped = false) const;
};

/// What a control says about its letters itself; the rest follows the theme.
struct OwnTextLook {
    std::optional<Font> font;
    std::optional<double> size;
    std::optional<Colour> colour, outline;
    std::optional<double> outline_width;

    TextLook over(const TextLook& theme) const;
};
