#pragma once

#include <memory>
#include <string>

#include "engine/button.h"
#include "engine/text_field.h"
#include "kit/live.h"

/// How players choose large numbers without a keyboard, and with one.
namespace UI {

/// Takes whole numbers; anything else counts as 0. While nobody types, it shows what `number` answers.
std::unique_ptr<TextField> number_field(Ask<double> number, Callback<void(double)> typed, double w = 110);

/// Steps once when it is pressed, and on and on while it is held, by more and more.
std::unique_ptr<Button> hold_button(std::string text, Callback<void(int by)> step);

}  // namespace UI
