#pragma once

#include <vector>

#include "engine/canvas.h"
#include "engine/controls.h"
#include "engine/image.h"

/// Puts a still picture in the place of the world while something covers it, so that reading a window warms
/// no phone. The HUD stays alive above the picture. Control layers that belong to the world have the tag
/// "world".
class WorldFreeze {
  public:
    /// `hud` is the layer under whose controls the picture lies.
    WorldFreeze(Canvas& canvas, Controls& controls, Control& hud);

    /// The world stands still as long as this is seen: a window, or a splash.
    void cover(Control& by);
    /// The same for what leaves nothing of the screen free, so that nobody would see the picture.
    void hide_behind(Control& by);
    bool on() const { return is_on_; }

    /// Hides the world, or shows it again.
    Callback<void(bool frozen)> on_freeze;

  private:
    void pass();
    void take_picture();
    void thaw();

    Canvas& canvas_;
    Controls& controls_;
    Image& still_;
    std::vector<Handle<Control>> covers_;
    Handle<Control> hides_all_;
    bool is_on_ = false;
    Connection passed_, resized_;
};
