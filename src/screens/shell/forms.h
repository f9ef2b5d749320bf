#pragma once

#include <memory>

#include "engine/button.h"
#include "engine/label.h"
#include "engine/text_field.h"
#include "kit/containers.h"

/// What the screens before the game are made of.
namespace forms {

/// A picture over the whole screen, darkened. It is read meanwhile, and freed with its screen.
std::unique_ptr<Control> backdrop(const std::string& picture, const Colour& tint);

/// A panel in the middle of a screen that it darkens. `content` is what stands in it.
struct Card {
    std::unique_ptr<Control> screen;
    Column* content;
};
Card card(double dim, const Style& panel, double min_width, double gap);

/// A line for typing, on parchment.
std::unique_ptr<TextField> field(const std::string& hint, int limit);
/// A line for a password, with an eye that shows what was typed.
std::unique_ptr<Row> password(std::unique_ptr<TextField> field, double eye_size, Vec2 eye);

/// Words that lead elsewhere.
std::unique_ptr<Button> link(const std::string& text, Callback<void()> cb);

std::unique_ptr<Label> centred(std::unique_ptr<Label> label);

}  // namespace forms
