#pragma once

#include <array>
#include <vector>

#include "engine/controls.h"

struct Controls::Parts {
    struct Layer {
        int depth;
        std::unique_ptr<Control> control;
        double rise = 0;  ///< above its usual place, because of the keyboard
    };

    /// A control that met something, and all that hold it.
    using Way = std::vector<Handle<Control>>;

    /// What follows a press takes the same way, whatever lies under the finger by then.
    struct Press {
        bool down = false;
        Way way;
        InputEvent::Source source = InputEvent::Source::MOUSE;
        int finger = 0;
        bool spares_world = false;
    };

    static constexpr int FINGERS = 10;

    Controls& owner;
    Canvas& canvas;
    std::shared_ptr<const Theme> theme = std::make_shared<Theme>();
    std::vector<Layer> layers;  ///< the lowest first
    Vec2 size = canvas.size();
    std::vector<Handle<Control>> sized;  ///< those of whose size somebody hears
    std::vector<Handle<Control>> with_halo;

    std::array<Press, FINGERS + 1> presses;  ///< of the mouse, then of each finger
    Handle<Control> focus;
    bool has_focus = false;

    Handle<Control> under_mouse;  ///< while nothing is pressed
    Handle<Control> tooltip;
    Task<> telling;

    void lay_out();
    void make_room_for_keyboard();
    double rise_for_focus(const Layer& layer, double keyboard) const;
    /// Answers whether anybody heard of a new size, and may have changed something.
    bool tell_sizes();

    void route(const InputEvent& event);
    /// The nearest control whose halo the point meets, unless `met` takes the press from it.
    Control* by_halo(Vec2 point, Control* met);
    static Way way_up(Control* from);
    static bool offer(const Way& way, const InputEvent& event);
    static void watch(const Way& way, const InputEvent& event);

    void follow(const InputEvent& event, bool taken);
    void begin(Press& press, const InputEvent& event);
    void move(Press& press, const InputEvent& event);
    bool drag(Press& press, const InputEvent& event);
    static void lose(const Way& way, InputEvent::Source source);
    void end(Press& press, const InputEvent& event);
    void cancel(Press& press);

    void hover(const InputEvent& event);
    void point_at(Control* control, Vec2 position);
    /// Waits until the mouse has rested there for a while.
    Task<> tell(Vec2 position);
    void show_tooltip(const std::string& text, Vec2 position);
};
