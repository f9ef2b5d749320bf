#pragma once

#include <optional>
#include <vector>

#include "engine/controls.h"
#include "engine/window.h"

union SDL_Event;
struct SDL_TouchFingerEvent;

/// Brings what the device reports to the controls, and shows its keyboard while one of them has the focus.
class DeviceInput {
  public:
    DeviceInput(Controls& controls, const Window& window);

    /// What is no input is left to others.
    void take(const SDL_Event& event);
    /// Whatever is pressed counts as let go without having been pressed: nobody tells how it ends while the
    /// program is in the background.
    void let_go();
    /// Once a frame: notices how much of the screen the keyboard takes (`Device::keyboard_height`).
    void watch_keyboard() const;

  private:
    struct Finger {
        std::int64_t id;
        Vec2 position;
    };

    void touch(const SDL_TouchFingerEvent& event);
    std::optional<double> spread() const;
    Vec2 on_canvas(int x, int y) const;

    Controls& controls_;
    const Window& window_;
    std::vector<std::optional<Finger>>
        fingers_;  ///< by their numbers, which last until they leave the screen
    Connection focus_changed_;
};
