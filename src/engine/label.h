#pragma once

#include <string>
#include <vector>

#include "engine/control.h"

/// A text. What is not set follows the theme.
class Label : public Control {
  public:
    Label() = default;
    explicit Label(std::string text) : own_text_(std::move(text)) {}

    void set_text(std::string text);
    const std::string& text() const { return own_text_; }

    void set_font(Font font);
    void set_font_size(double size);
    void set_colour(const Colour& colour);
    void set_outline(const Colour& colour, double width);
    TextLook look() const { return own_look_.over(theme().text); }

    /// Where the text stands in a label that is larger.
    void set_text_align(Align across, Align down);

    enum class Fit : std::uint8_t {
        ONE_LINE,     ///< as wide as the text
        CUT,          ///< ends with "…" where the room ends, and asks for none
        CUT_AT_WORD,  ///< as CUT, after a whole word
        CLIPPED,      ///< just stops where the room ends, and asks for none
        WRAPPED       ///< breaks lines between words, and takes the width that others leave
    };
    /// With a limit, the last line that may stay ends with "…" when there was more.
    void set_fit(Fit fit, int line_limit = 0);

  protected:
    double content_width() const override;
    double content_height(double width) const override;
    Vec2 content_shares() const override { return {fit_ == Fit::WRAPPED ? 1.0 : 0.0, 0}; }
    void draw(Item& item, Vec2 size) override;

  private:
    std::vector<std::string> lines(double width) const;

    std::string own_text_;
    OwnTextLook own_look_;
    Align text_align_[2] = {Align::BEGIN, Align::BEGIN};
    Fit fit_ = Fit::ONE_LINE;
    int line_limit_ = 0;
};
