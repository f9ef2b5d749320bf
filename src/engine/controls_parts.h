#pragma once

#include <array>
#include <vector>

#include "engine/controls.h"

/// Who gets what follows a press.
struct Press {
    enum class Owner : std::uint8_t { NOBODY, CONTROL, WORLD };
    Owner owner = Owner::NOBODY;
    Handle<Control> control;
    InputEvent::Source source = InputEvent::Source::MOUSE;
};

struct Controls::Parts {
    struct Layer {
        int depth;
        std::unique_ptr<Control> control;
    };

    static constexpr int FINGERS = 10;

    Controls& owner;
    Canvas& canvas;
    std::shared_ptr<const Theme> theme = std::make_shared<Theme>();
    std::vector<Layer> layers;  ///< the lowest first
    Vec2 size = canvas.size();

    std::array<Press, FINGERS + 1> presses;  ///< of the mouse, then of each finger
    Handle<Control> focus;
    bool has_focus = false;

    Handle<Control> under_mouse;  ///< while nothing is pressed
    Handle<Control> tooltip;
    Task<> telling;

    void lay_out();

    void route(const InputEvent& event);
    Control* offer(const InputEvent& event);
    void tell_world(const InputEvent& event);

    void follow(const InputEvent& event, bool taken);
    void begin(Press& press, const InputEvent& event);
    void move(Press& press, const InputEvent& event);
    void end(Press& press, const InputEvent& event);
    void cancel(Press& press);
    static Control* watch(Control* from, const InputEvent& event);

    void point_at(Control* control, Vec2 position);
    /// Waits until the mouse has rested there for a while.
    Task<> tell(Vec2 position);
    void show_tooltip(const std::string& text, Vec2 position);
};
