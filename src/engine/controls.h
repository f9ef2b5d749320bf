#pragma once

#include <memory>

#include "base/signal.h"
#include "engine/canvas.h"
#include "engine/control.h"

class Button;

/// All controls of the canvas, in layers above the world. Once a frame, before the canvas is drawn, `update`
/// lays out what has changed and lets go of what was removed.
class Controls {
  public:
    explicit Controls(Canvas& canvas);
    ~Controls();

    /// An empty control over the whole canvas; `Canvas::add_layer` explains the depth. It is there until it
    /// is removed.
    Control& add_layer(int depth);
    /// All of them, the lowest first.
    std::vector<Control*> layers() const;

    /// For every control that has no other theme on itself or above it.
    void set_theme(std::shared_ptr<const Theme> theme);
    const Theme& theme() const;

    /// What happened, from the device or from a script. First the hook sees it, then the controls from the
    /// top layer down, last the world; whoever uses it up ends its way.
    void handle(const InputEvent& event);
    Callback<bool(const InputEvent&)> hook;
    /// Every press that it sees also ends there: by a RELEASE, or by a CANCEL when that was meant for others.
    Callback<void(const InputEvent&)> world;

    /// Whether a finger or the mouse holds any control: no time to change what lies under it.
    bool touched() const;
    /// The control that a press at this point meets, or nothing where it meets the world.
    Control* at(Vec2 on_canvas) const;
    /// How large controls with a halo are to a finger, in units.
    double halo = 0;

    /// Typing goes to one control at a time, or to none. A press elsewhere takes the focus away.
    void focus(Control* control);
    Control* focused() const;
    /// Somebody else has the focus: the device shows or hides its keyboard.
    Signal<> focus_changed;

    void update();

    /// What they lie on.
    Canvas& canvas() const;
    /// Of the canvas, as the layers fill it.
    Vec2 size() const;
    Signal<> resized;

    /// Every button that comes onto a layer.
    Signal<Button&> button_added;
    /// Every button, just before it does what it is for.
    Signal<Button&> button_pressed;

  private:
    friend class Control;
    struct Parts;

    std::unique_ptr<Control> take_layer(Control& layer);

    std::unique_ptr<Parts> parts_;
};
