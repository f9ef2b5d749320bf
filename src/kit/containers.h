#pragma once

#include <initializer_list>
#include <memory>
#include <string>

#include "engine/containers.h"
#include "engine/image.h"
#include "engine/slider.h"
#include "kit/palette.h"

namespace UI {

/// A control on its way into a row or column; an empty one is left out.
class Child {
  public:
    template <std::derived_from<Control> C>
    Child(std::unique_ptr<C> made) : control_(std::move(made)) {}  // NOLINT(google-explicit-constructor)
    Child(std::nullptr_t) {}                                       // NOLINT(google-explicit-constructor)
    std::unique_ptr<Control> take() const { return std::move(control_); }

  private:
    mutable std::unique_ptr<Control> control_;  // a list in braces hands out nothing but constants
};

/// Side by side: `hbox({res_chip(Resource::food, "300"), expand(bar(3, 10))}, 6)`.
std::unique_ptr<Row> hbox(std::initializer_list<Child> children = {}, double sep = 10);
/// One below the other.
std::unique_ptr<Column> vbox(std::initializer_list<Child> children = {}, double sep = 8);
std::unique_ptr<Control> spacer(double w = 0, double h = 0);
/// Lets a control take the free width of its row.
template <std::derived_from<Control> C>
std::unique_ptr<C> expand(std::unique_ptr<C> c) {
    c->expand_width();
    return c;
}

/// The whole picture inside that size, or with `cover` as much of it as covers all of it.
std::unique_ptr<Image> image(Texture t, Vec2 size, bool cover = false);

std::unique_ptr<Panel> card(std::unique_ptr<Control> content, const Colour& bg = NAVY_CARD,
                            const Colour& border = {0.79F, 0.63F, 0.31F, 0.75F});
std::unique_ptr<Panel> plaque(std::unique_ptr<Control> content, double min_w = 170);

std::unique_ptr<ProgressBar> bar(double value, double max_value, double w = 300, double h = 22,
                                 const Colour& color = Colour::hex("6fbf4a"));

/// A rule of the game in small letters, and a button that tells more about it.
std::unique_ptr<Row> rule(std::string text, Callback<void()> more);

}  // namespace UI
