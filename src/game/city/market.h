#pragma once

#include <array>
#include <string>

#include "content/kinds.h"

// What a market's cart takes to an ally, and what of it gets there.

namespace rules {

inline constexpr std::array CART_GOODS{Resource::food, Resource::wood, Resource::stone, Resource::gold};

/// All sacks of a load together.
double load_size(const Resources& load);
/// What is left of each good once the market has kept its share.
Resources after_tax(const Resources& load, double tax);
/// That share as players read it, in per cent: "18,5".
std::string tax_text(double tax);

}  // namespace rules
