#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "engine/texture.h"

/// What pictures take on the graphics chip, with their smaller copies: on a phone it is a part of its memory.
namespace graphics_memory {

struct Use {
    std::string what;  ///< the asset, or one of the names below
    std::size_t bytes = 0;
};

inline constexpr const char* PAINTED = "painted by the program";
inline constexpr const char* LETTERS = "letters";
inline constexpr const char* SCREENS = "copies of the screen";
inline constexpr const char* FREE = "free room on shared sheets";

/// All that is there now; names can come more than once.
std::vector<Use> uses();
std::size_t total();

/// The most that may be there, in bytes; 0 for any number. Assets that nobody has seen for longest make room,
/// and are read again when they are drawn.
void set_limit(std::size_t bytes);

/// Who will need a picture soon, but doesn't draw it yet, says so in each frame: then it makes no room for
/// others. False when it has already; drawn now, it would be read at once.
bool keep(const Texture& texture);

/// `Texture::load` for a picture of which the chip gets only a share of the rows and columns. Whoever draws
/// it sees it in its own size.
Texture load(const std::string& path, Texture::When when, double detail);

}  // namespace graphics_memory
