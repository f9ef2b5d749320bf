#pragma once

#include "base/picture.h"

namespace city {

/// The bubble over a building that waits to be tapped, its pointer down.
Picture bubble_picture();
/// The red cross for the wounded.
Picture cross_picture();

}  // namespace city
