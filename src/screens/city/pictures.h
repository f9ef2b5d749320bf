#pragma once

#include <string>

#include "engine/texture.h"

namespace city {

/// A texture of `assets/sprites/city/` or `assets/sprites/bg/`; absent when there is no such file.
Texture picture(const std::string& name);
Texture ground_picture(const std::string& name);

/// A round spot that fades out towards its edge: for patches, shadows, dust and smoke.
const Texture& soft_spot();

}  // namespace city
