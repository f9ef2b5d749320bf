#pragma once

#include <string>

#include "content/kinds.h"

/// What the player reads of a type of troops.
namespace troops {

/// A value to the nearest tenth: "12", "1.5".
std::string tenth(double value);

/// Whom the type beats, and who beats it.
std::string counter_text(TroopType type);

}  // namespace troops
