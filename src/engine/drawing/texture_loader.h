#pragma once

#include <string>

#include "engine/texture.h"

/// Reads pictures, from an asset or from the bytes of a file: at once, or on a thread of its own.
namespace texture_loader {

Texture load(std::string path, Texture::When when, double detail);
Texture decode(std::string bytes, Texture::When when);

/// Hands over what was read in the background meanwhile.
void hand_over();
/// The same for whoever draws a frame: some of it also goes to the graphics chip.
void collect();
/// Returns when this one has been read.
void finish(const Texture& texture);
/// Whether anything was not handed over yet.
bool busy();
/// Whether anything of it is still to reach the graphics chip.
bool places();

}  // namespace texture_loader
