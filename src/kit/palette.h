#pragma once

#include "engine/colour.h"

/// The colours of the client. One that stands nowhere here is written where it is used.
namespace UI {

inline constexpr Colour CREAM = Colour::hex("f3e6c8");  ///< texts
inline constexpr Colour GOLD = Colour::hex("e0b85a");   ///< titles
inline constexpr Colour DIM = Colour::hex("b9a98a");    ///< what matters less
inline constexpr Colour RED = Colour::hex("ff7a6a");    ///< what is missing: explains a disabled button
inline constexpr Colour GREEN = Colour::hex("8fe08a");  ///< ready, allowed, gained
inline constexpr Colour MANA = Colour::hex("7fd8ff");   ///< mana, other players' names, notes
inline constexpr Colour NAVY_CARD{0.06F, 0.1F, 0.2F, 0.86F};
inline constexpr Colour EDGE = Colour::hex("c9a04e");  ///< of panels

}  // namespace UI
