#pragma once

#include <string_view>

#include "engine/item.h"

// Texts and faces of battles. They stand over anything, so all texts have an outline. `p` is the middle of
// the baseline.

struct TextStroke {
    double width = 0;
    Colour colour = BLACK;
};
void ztext(Item& item, Vec2 p, std::string_view text, double size, const Colour& colour,
           const TextStroke& outline, bool title = false);

/// A number that floats over a battle; `k` is the size of a pixel of the screen.
void num_text(Item& item, Vec2 p, std::string_view text, double size, const Colour& colour, double k);

/// The outline of such numbers.
double num_outline(double k);

/// What stands inside a bar.
void bar_text(Item& item, Vec2 p, std::string_view text, double size, const Colour& colour,
              bool title = false);

/// A face, cut round. Without one it is a white disc.
void draw_face(Item& item, Vec2 c, double r, const Texture& face, float alpha = 1);

/// Width and height of such a text. Digits and capitals don't reach below their baseline.
struct TextSize {
    TextSize(std::string_view text, double size);

    /// What it covers when it stands on `p`.
    Rect at(Vec2 p) const { return {p.x - width / 2, p.y - height, p.x + width / 2, p.y}; }

    double width, height;
};
