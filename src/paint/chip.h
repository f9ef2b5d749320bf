#pragma once

#include "base/chip_picture.h"
#include "base/picture.h"

namespace paint {

/// Packs a picture for graphics chips, with all its smaller copies if it is ever seen from afar. Of a grey
/// one the first channel is taken. Clear pictures come with their colours multiplied by their opacity.
ChipPicture for_chip(const Picture& picture, ChipPicture::Kind kind, bool has_copies = true);

}  // namespace paint
