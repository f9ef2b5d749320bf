#pragma once

#include <optional>
#include <string_view>

#include "screens/city/taps.h"

/// What the city asks of the screen around it. These answers are those of a screen that shows nothing else.
class CityHost {
  public:
    virtual ~CityHost() = default;

    virtual void open_building(BuildingId) {}

    /// A window lies over the city, or has only just closed: touches are not meant for it.
    virtual bool covered() const { return false; }
    /// Weak devices get less fire and smoke.
    virtual bool low_effects() const { return false; }

    virtual std::optional<CityGuide> guide() const { return {}; }
    /// Where a part of the HUD is seen on the canvas, by its name.
    virtual std::optional<Rect> hud_part(std::string_view /*name*/) const { return {}; }
};
