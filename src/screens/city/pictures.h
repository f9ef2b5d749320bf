#pragma once

#include <string>

#include "engine/texture.h"

namespace city {

/// A picture of `assets/sprites/city/`, and one of `assets/sprites/bg/`; absent when there is none.
Texture picture(const std::string& name);
Texture ground_picture(const std::string& name);

/// A round spot that fades out towards its edge: for patches, shadows, dust and smoke.
const Texture& soft_spot();

}  // namespace city
