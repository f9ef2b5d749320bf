/*
 * Shows a text in one of several fits. The setters keep the label's own values, then call
 * resized() when the change can alter the room that the text needs, or redraw() when it alters
 * only the looks. content_height() and draw() both take their lines from lines(), so the height
 * asked for at a width fits the lines drawn at that width.
 */
#include "engine/label.h"

#include <algorithm>

#include "base/text.h"
#include "engine/text_layout.h"

void Label::set_text(std::string text) {
    if (own_text_ == text) return;
    own_text_ = std::move(text);
    resized();
}

void Label::set_font(Font font) {
    own_look_.font = font;
    resized();
}

void Label::set_font_size(double size) {
    own_look_.size = size;
    resized();
}

void Label::set_colour(const Colour& colour) {
    if (own_look_.colour == colour) return;
    own_look_.colour = colour;
    redraw();
}

void Label::set_outline(const Colour& colour, double width) {
    own_look_.outline = colour;
    own_look_.outline_width = width;
    redraw();
}

void Label::set_text_align(Align across, Align down) {
    text_align_[0] = across;
    text_align_[1] = down;
    redraw();
}

void Label::set_fit(Fit new_fit, int new_limit) {
    fit_ = new_fit;
    line_limit_ = new_limit;
    resized();
}

// ONE_LINE asks for the width of its longest line; the other fits ask for 0 and make do with what
// they get.
double Label::content_width() const {
    if (fit_ != Fit::ONE_LINE) return 0;
    const TextLook letters = look();
    double width = 0;
    for (const std::string& line : text::split(own_text_, "\n")) width = std::max(width, letters.width(line));
    return width;
}

double Label::content_height(double width) const {
    return static_cast<double>(lines(width).size()) * look().line_height();
}

void Label::draw(Item& item, Vec2 size) {
    const TextLook letters = look();
    const std::vector<std::string> texts = lines(size.x);
    // The spare room is negative when the text is taller than the label: three lines of 20 in a
    // height of 50 give -10, so centred text starts at -5 and sticks out evenly.
    const double height = letters.line_height(), spare = size.y - height * static_cast<double>(texts.size());
    double top = text_align_[1] == Align::CENTER ? spare / 2 : text_align_[1] == Align::END ? spare : 0;
    const auto align = text_align_[0] == Align::CENTER ? Item::Align::CENTER
                       : text_align_[0] == Align::END  ? Item::Align::RIGHT
                                                       : Item::Align::LEFT;
    for (const std::string& line : texts) {
        letters.draw(item, {0, top, size.x, top + height}, line, align, fit_ == Fit::CLIPPED);
        top += height;
    }
}

std::vector<std::string> Label::lines(double width) const {
    const TextLook letters = look();
    if (fit_ == Fit::WRAPPED)
        return text_layout::wrap(letters.font, own_text_, letters.size, width, line_limit_);
    // Line breaks in the text itself stay, and each line is cut by itself; line_limit_ counts for
    // WRAPPED alone.
    std::vector<std::string> texts = text::split(own_text_, "\n");
    if (fit_ == Fit::CUT || fit_ == Fit::CUT_AT_WORD)
        for (std::string& line : texts)
            line = text_layout::cut(letters.font, line, letters.size, width,
                                    fit_ == Fit::CUT ? text_layout::Cut::CHARACTER : text_layout::Cut::WORD);
    return texts;
}
