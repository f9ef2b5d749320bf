#pragma once

#include <functional>
#include <tuple>

#include "screens/shell/body.h"
#include "screens/shell/window_frame.h"

/// A window that others can open: its name, and the function that fills it.
template <class... Params>
struct WindowKind {
    using Fill = void (*)(Body&, Params...);

    std::string_view name;
    Fill fill;

    constexpr WindowKind(std::string_view name, Fill fill) : name(name), fill(fill) {}
};

/// Shows one window at a time. `screens/windows/list.h` names them all:
///
///     shell.windows.open(window::building, "farm");
class WindowLayer {
  public:
    WindowLayer(Controls& controls, Shell& shell);
    ~WindowLayer();

    /// Instead of the open one, if there is any.
    template <class... Params, class... Args>
    void open(const WindowKind<Params...>& kind, const Args&... args) {
        show(kind.name, filled(kind, args...), false);
    }
    /// Closing it leads back to the window that is open now, as that was.
    template <class... Params, class... Args>
    void open_above(const WindowKind<Params...>& kind, const Args&... args) {
        show(kind.name, filled(kind, args...), true);
    }

    /// Goes back to the window from which it was opened, if there is one.
    void close();
    void close_all();
    /// Somebody else may come: what the player has chosen in windows is no longer known.
    void forget_player();
    /// That window, if it is still the open one.
    void close(const Body& body);
    /// That one is a card over the map.
    bool shows_card() const { return is_open() && frame_.is_card(); }

    bool is_open() const { return !stack_.empty(); }
    /// It has been open for a moment.
    bool takes_fingers() const { return frame_.takes_fingers(); }
    template <class... Params>
    bool shows(const WindowKind<Params...>& kind) const {
        return is_open() && stack_.back().name == kind.name;
    }
    /// Of the open one.
    std::string title() const { return is_open() ? stack_.back().body->look_.title : std::string(); }
    /// When the last one closed, in seconds of `frames::now`.
    double closed_at() const { return since_; }

    /// A window has opened, closed, or given way to another.
    Signal<> switched;
    /// One opens while there was none but a card.
    Callback<void(WindowFrame&)> on_appear;
    /// A tap beside the window has closed it.
    Callback<void(Vec2)> on_beside;

    Control& screen() { return layer_; }
    /// The frame of the open one, or nothing.
    Control* window() const { return is_open() ? &frame_.panel() : nullptr; }
    /// What can be pressed in it, disabled or not.
    std::vector<Button*> buttons() const;

  private:
    friend class Body;

    using Fill = std::function<void(Body&)>;
    struct Open {
        std::string_view name;
        Fill fill;
        Body* body;
        double offset = 0;  ///< how far it was scrolled when another one opened above it
    };

    template <class... Params, class... Args>
    static Fill filled(const WindowKind<Params...>& kind, const Args&... args) {
        return [fill = kind.fill, values = std::tuple<std::decay_t<Params>...>(args...)](Body& body) {
            std::apply([&](const auto&... each) { fill(body, each...); }, values);
        };
    }

    void show(std::string_view name, Fill fill, bool above);
    void leave_all();
    void pass();
    bool is_moving() const;
    void refill(double offset);

    Shell& shell_;
    Control& layer_;
    WindowFrame& frame_;
    std::vector<Open> stack_;                     ///< the last one is seen, the others wait below it
    std::map<std::string, std::any> remembered_;  ///< what the player has chosen in windows, closed or not
    Handle<Body> pressed_card_;                   ///< one of its buttons was pressed
    bool state_changed_ = false;
    double since_ = -1e9;
    std::vector<Connection> connections_;
};
