/*
 * Places one line of text in a rectangle and draws it, outline first so that the letters lie on
 * top. A control's own settings are laid over the theme's one by one.
 */
#include "engine/text_look.h"

void TextLook::draw(Item& item, const Rect& rect, std::string_view text, Item::Align align,
                    bool clipped) const {
    const double ascent = font.ascent(size), descent = font.descent(size);
    // With the centre at 10, an ascent of 12 and a descent of 4, the baseline is 14 and the
    // letters reach from 2 to 18.
    const double baseline = rect.center().y + (ascent - descent) / 2;
    double left = rect.left, width = rect.width();
    if (!clipped) {
        // Without a width a text is never cut, and aligned by ourselves.
        const double spare = width - this->width(text);
        left += align == Item::Align::LEFT ? 0 : align == Item::Align::CENTER ? spare / 2 : spare;
        width = -1;
        align = Item::Align::LEFT;
    }
    if (outline_width > 0)
        item.draw_string_outline(font, {left, baseline}, text, align, width, size, outline_width, outline);
    item.draw_string(font, {left, baseline}, text, align, width, size, colour);
}

TextLook OwnTextLook::over(const TextLook& theme) const {
    return {font.value_or(theme.font), size.value_or(theme.size), colour.value_or(theme.colour),
            outline.value_or(theme.outline), outline_width.value_or(theme.outline_width)};
}
