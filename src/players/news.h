#pragma once

#include <string>
#include <vector>

#include "game/state.h"

/// What screens show a player of his armies and fights, in short plain lines.
namespace news {

std::vector<std::string> report_lines(const Report& report);

/// "m3, 300: в бою — Лагерь гоблинов".
std::string army_line(const GameState& state, const March& march);

}  // namespace news
