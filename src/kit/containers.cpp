/*
 * Builds rows, columns and the small ready-made parts that fill windows. The braces of `hbox` and
 * `vbox` become a list of `Child`, from which one template moves the controls into a new
 * container. Each function hands its result to the caller as a unique pointer, so parts can be
 * nested directly in one another, as `rule` does with its words and its button.
 */
#include "kit/containers.h"

#include <algorithm>

#include "kit/buttons.h"
#include "kit/labels.h"
#include "kit/skin.h"
#include "kit/sprites.h"
#include "kit/styles.h"

namespace {

/// A panel over a baked card, whose shadow hangs below it.
class Card : public Panel {
  public:
    using Panel::Panel;

  protected:
    // Only the drawing is taller; the control keeps its size, so the layout does not count the
    // shadow.
    void draw(Item& item, Vec2 size) override { Panel::draw(item, {size.x, size.y + UI::GRAD_SHADOW}); }
};

// Taking a control empties its `Child`, so a list can fill only one container. The controls are
// added in the order of the list.
template <class Container>
std::unique_ptr<Container> filled(std::initializer_list<UI::Child> children, double sep) {
    auto made = std::make_unique<Container>(sep);
    for (const UI::Child& child : children)
        if (auto control = child.take()) made->add(std::move(control));
    return made;
}

}  // namespace

std::unique_ptr<Row> UI::hbox(std::initializer_list<Child> children, double sep) {
    return filled<Row>(children, sep);
}

std::unique_ptr<Column> UI::vbox(std::initializer_list<Child> children, double sep) {
    return filled<Column>(children, sep);
}

std::unique_ptr<Control> UI::spacer(double w, double h) {
    auto made = std::make_unique<Control>();
    made->set_min_size({w, h});
    return made;
}

std::unique_ptr<Image> UI::image(Texture t, Vec2 size, bool cover) {
    auto made = std::make_unique<Image>(std::move(t), cover ? Image::Fit::COVER : Image::Fit::INSIDE);
    made->set_min_size(size);
    return made;
}

std::unique_ptr<Panel> UI::card(std::unique_ptr<Control> content, const Colour& bg, const Colour& border) {
    auto made = std::make_unique<Card>(grad_style(bg, border));
    made->add(std::move(content));
    return made;
}

std::unique_ptr<Panel> UI::plaque(std::unique_ptr<Control> content, double min_w) {
    Style style = tex_box("plaque", WHITE, 30, 18);
    style.padding = {8, 2, 22, 2};
    auto made = std::make_unique<Panel>(std::move(style));
    made->set_min_size({min_w, 50});
    made->add(std::move(content));
    return made;
}

std::unique_ptr<ProgressBar> UI::bar(double value, double max_value, double w, double h,
                                     const Colour& color) {
    auto made = std::make_unique<ProgressBar>();
    // A maximum of 0 or less still gives a range of 0 to 1, never an empty or reversed one.
    made->set_range(0, std::max(1.0, max_value));
    made->set_value(value);
    made->set_min_size({w, h});
    made->set_styles(box(Colour::hex("0a0f1c"), Colour::hex("8a7048"), 7, 1, 0), box(color, color, 6, 0, 0));
    return made;
}

std::unique_ptr<Row> UI::rule(std::string text, Callback<void()> more) {
    auto words = expand(label(std::move(text), 18, DIM, true));
    // With the gap of 6 and the button's 48 the row asks for a width of at least 174.
    words->set_min_size({120, 0});
    auto info = button("i", std::move(more), 22);
    // Replaces the minimum height of 56 that `button` sets.
    info->set_min_size({48, 48});
    info->set_align(Align::FILL, Align::CENTER);
    return hbox({std::move(words), std::move(info)}, 6);
}
