#pragma once

#include <string_view>

#include "engine/item.h"

/// The sign of a hero's deed: his face in a ring, and what he does on a plate above.
struct SkillCallout {
    Vec2 p;  ///< the middle of the face
    Texture face;
    std::string text;
    Colour colour;
    double age = 0;  ///< seconds since it began
    float alpha = 1;
    double sc = 1;
};
void draw_callout(Item& item, const SkillCallout& callout);

/// What it covers once it has settled.
Rect callout_area(Vec2 p, std::string_view text, double sc);
