#pragma once

#include <memory>
#include <string>

#include "engine/label.h"
#include "kit/palette.h"

namespace UI {

/// In a row it stands at half the height. With `wrap` it breaks its lines between words.
std::unique_ptr<Label> label(std::string text, double size = 24, const Colour& color = CREAM,
                             bool wrap = false);
/// Readable over any picture.
std::unique_ptr<Label> outlined(std::string text, double size = 22, const Colour& color = CREAM);
std::unique_ptr<Label> title(std::string text, double size = 30, const Colour& color = GOLD);

}  // namespace UI
