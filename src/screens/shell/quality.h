#pragma once

#include <cstdint>
#include <string>

#include "engine/canvas.h"

/// How much the client draws. The player's choice is kept in the settings; weak devices choose by themselves.
class Quality {
  public:
    enum class Level : std::uint8_t { automatic, low, mid, high };

    explicit Quality(Canvas& canvas) : canvas_(canvas) {}

    /// What the player has chosen.
    static Level gfx_level();
    /// What follows from it on this device.
    Level gfx_eff() const { return effective_; }

    /// `save` keeps it as the player's choice.
    void set_gfx(Level level, bool save = true);

    /// Less fire and smoke.
    bool fx_low() const { return effective_ == Level::low; }

  private:
    Canvas& canvas_;
    Level effective_ = Level::mid;
};

/// For a device of that memory in bytes and that many cores; 0 where it doesn't tell.
Quality::Level gfx_auto(std::int64_t memory, int cores);

/// "Авто", "Низкая", …
std::string gfx_name(Quality::Level level);
