#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "game/march/others.h"

/// What the map asks of the screen around it. These answers are those of a screen that shows nothing else, to
/// a player who is alone.
class MapHost {
  public:
    virtual ~MapHost() = default;

    /// A window lies over the map, or has only just closed: touches are not meant for it.
    virtual bool covered() const { return false; }
    /// Where a part of the HUD is seen on the canvas, by its name.
    virtual std::optional<Rect> hud_part(std::string_view /*name*/) const { return {}; }

    /// The armies of others.
    virtual std::span<const OtherMarch> others() const { return {}; }
};
