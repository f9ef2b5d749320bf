#pragma once

#include <variant>

#include "engine/item.h"

/// What lies behind a control: a flat box, a picture that stretches between its outer margins, or nothing.
/// The padding keeps the content away from the edge.
struct Style {
    struct Patch {
        Texture texture;
        Sides margins;  ///< in the texture's pixels
        Colour tint;

        bool operator==(const Patch&) const = default;
    };

    std::variant<std::monostate, Box, Patch> look;
    Sides padding;

    bool operator==(const Style&) const = default;

    void draw(Item& item, const Rect& rect) const;
};
