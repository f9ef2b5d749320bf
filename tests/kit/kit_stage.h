#pragma once

#include "kit/theme.h"
#include "tests/engine/controls_stage.h"

/// Controls with the client's looks.
struct KitStage : ControlsStage {
    KitStage() { controls.set_theme(UI::make_theme()); }

    /// A control at the left upper corner, and the canvas around it.
    Picture seen(Control& control, int width, int height) {
        frame();
        canvas.draw(frames::now());
        return canvas.paint_picture(control.item(), width, height);
    }
    void tap_middle(const Control& control) { tap(control.on_canvas().center()); }
};
