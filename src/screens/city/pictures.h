#pragma once

#include <string>

#include "content/kinds.h"
#include "engine/texture.h"

namespace city {

/// A picture of `assets/sprites/city/`, and one of `assets/sprites/bg/`; absent when there is none.
Texture picture(const std::string& name, Texture::When when = Texture::When::NOW);
Texture ground_picture(const std::string& name, Texture::When when = Texture::When::NOW);

/// Begins to read all pictures of that race's city, so that it opens at once when none is still
/// `Texture::any_loading`.
void read_ahead(Race race);

/// A round spot that fades out towards its edge: for patches, shadows, dust and smoke.
const Texture& soft_spot();

}  // namespace city
