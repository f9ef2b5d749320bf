#pragma once

#include <string_view>

/// Weak phones have small screens: most pictures have more pixels than these can show, and need not bring all
/// of them into the little memory.
namespace picture_detail {

/// So many pixels of the screen are a unit of the canvas. Holds for pictures that are read from now on; 0
/// leaves them as they are.
void set_screen(double pixels);

/// The share of an asset's rows and columns that is enough for this screen.
double of(std::string_view path);

}  // namespace picture_detail
