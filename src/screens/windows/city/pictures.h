#pragma once

#include <memory>
#include <string>

#include "engine/control.h"
#include "engine/texture.h"

struct GameState;
class Reward;

namespace UI {

/// A window opens at once, and shows its pictures as soon as they are read.
inline constexpr auto LATER = Texture::When::LATER;

/// A picture on a round medal, which shines while it is `lit`.
std::unique_ptr<Control> medal(Texture picture, bool lit, double size = 84, double fill = 0.62);

/// A picture before a soft light; one that is still closed stands in the dark.
std::unique_ptr<Control> shining(Texture picture, Vec2 size, bool is_open = true);

/// The star that stands for a point of the day's activity.
std::unique_ptr<Control> points_star(double size);
std::unique_ptr<Control> hourglass(double size);

/// A reward in words, whose numbers stay with what they count.
std::string reward_line(const GameState& game, const Reward& reward);

}  // namespace UI
