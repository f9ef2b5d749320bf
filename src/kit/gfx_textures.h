#pragma once

#include "engine/texture.h"

/// Each is made when it is first asked for, and kept.
namespace Gfx {

Texture white();     ///< one pixel
Texture soft();      ///< a round blob that fades out: tinted, it is a glow, a halo or a soft shadow
Texture vignette();  ///< laid over the whole screen: warm light at the upper left, dark edges

/// Four frames of a flame across, in two kinds below each other.
Texture flame_atlas();
inline constexpr int FLAME_W = 64, FLAME_H = 96;  ///< of a frame
inline constexpr Rect EMBER{28, 58, 36, 66};      ///< a part of the atlas that makes a spark

Texture smoke_puff();

}  // namespace Gfx
