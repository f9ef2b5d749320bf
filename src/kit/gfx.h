#pragma once

// The drawing kit: what the city, the map and the battles draw that is no widget.

#include "kit/gfx_fire.h"
#include "kit/gfx_materials.h"
#include "kit/gfx_shapes.h"
#include "kit/gfx_textures.h"
