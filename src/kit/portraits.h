#pragma once

#include <memory>
#include <string_view>

#include "engine/control.h"

namespace UI {

/// A face in a ring, with a badge for a level above 0.
std::unique_ptr<Control> portrait(const Texture& t, double size = 120, int level = 0);

/// A player's portrait. `av` is a face, "h:" and a hero, or empty; `fr` the frame that he has won, or empty.
std::unique_ptr<Control> avatar(std::string_view av, std::string_view fr, double size = 120, int level = 0);

}  // namespace UI
