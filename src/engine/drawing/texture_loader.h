#pragma once

#include <string>

#include "engine/texture.h"

/// Reads pictures, from an asset or from the bytes of a file: at once, or on a thread of its own.
namespace texture_loader {

Texture load(std::string path, Texture::When when);
Texture decode(std::string bytes, Texture::When when);

/// Hands over what was read in the background meanwhile.
void collect();

}  // namespace texture_loader
