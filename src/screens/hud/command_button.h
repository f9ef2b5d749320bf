#pragma once

#include <memory>
#include <string>

#include "engine/button.h"

/// The sign on a round button that gives an order to armies.
enum class CommandSign : std::uint8_t { home, stop, retreat, info };

/// Drawn around a point, in white.
void draw_command_sign(Item& item, Vec2 centre, CommandSign sign);

/// A round button of that size, with its caption as name and tooltip.
std::unique_ptr<Button> command_button(const std::string& caption, const Colour& colour, CommandSign sign,
                                       double size, Callback<void()> action);
