#pragma once

#include "base/chip_picture.h"
#include "base/picture.h"

/// What a graphics chip makes of ETC2 blocks.
Picture chip_pixels(const ChipPicture& picture);
