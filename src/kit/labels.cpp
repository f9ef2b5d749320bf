/*
 * Builds text labels in layers: the plain one sets size, colour and alignment, and the outlined
 * and the title variants start from it and add a dark outline, the title also its own font.
 */
#include "kit/labels.h"

#include "kit/sprites.h"

std::unique_ptr<Label> UI::label(std::string text, double size, const Colour& color, bool wrap) {
    auto made = std::make_unique<Label>(std::move(text));
    made->set_font_size(size);
    made->set_colour(color);
    made->set_align(Align::FILL, Align::CENTER);
    if (wrap) made->set_fit(Label::Fit::WRAPPED);
    return made;
}

std::unique_ptr<Label> UI::outlined(std::string text, double size, const Colour& color) {
    auto made = label(std::move(text), size, color);
    made->set_outline(BLACK.with_alpha(0.9F), 6);
    return made;
}

std::unique_ptr<Label> UI::title(std::string text, double size, const Colour& color) {
    // The fonts are loaded on first use; without this `font_title` could still be unset below.
    fonts();
    auto made = label(std::move(text), size, color);
    made->set_font(font_title);
    made->set_outline(BLACK.with_alpha(0.9F), 5);
    return made;
}
