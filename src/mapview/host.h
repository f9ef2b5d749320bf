#pragma once

#include <vector>

#include "base/geometry.h"

/// What the map asks of the screen around it. These answers are those of a screen that shows nothing else.
class MapHost {
  public:
    virtual ~MapHost() = default;

    /// A window lies over the map, or has only just closed: touches are not meant for it.
    virtual bool covered() const { return false; }
};
