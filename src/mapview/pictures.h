#pragma once

#include <string_view>

#include "content/kinds.h"
#include "engine/texture.h"

/// The pictures of the map. They are read in the background, from the moment on in which the player enters
/// his city; until then nothing is drawn that needs them.
namespace map_pictures {

/// To be called once a frame: brings some of them to the graphics chip. True once all are there.
bool ready();

/// To see the map without its pictures, as it is when their files are missing.
inline bool hidden = false;

}  // namespace map_pictures

/// A whole city of that people, smaller than its town hall in the city.
Texture town_picture(Race race);

/// The one of that name; absent when there is no such file.
Texture map_picture(std::string_view name);
