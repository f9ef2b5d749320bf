#include "engine/app.h"

#include <SDL.h>

#include <algorithm>

#include "base/clock.h"
#include "base/log.h"
#include "engine/frames.h"

namespace {

/// After a stop in the background or a long pause, the game's own clocks catch up; what moves on the screen
/// just goes on.
constexpr double LONGEST_FRAME = 0.25;
/// How often a screen looks for changes when the display itself sets no pace.
constexpr int USUAL_RATE = 60;

}  // namespace

App::App(const Window::Options& options) : window(options) {}

void App::run() {
    double last = clocks::steady(), due = last;
    while (running_) {
        const double now = clocks::steady();
        const bool drew = frame(std::min(now - last, LONGEST_FRAME));
        last = now;
        // A frame that drew has waited for the display; one that had nothing to draw must not spin.
        const int rate = frame_cap_ > 0 ? frame_cap_ : drew ? 0 : USUAL_RATE;
        if (rate == 0) continue;
        // Counted from when this one should have begun, so that a frame which came late delays no others.
        due = std::max(due, now - 1.0 / rate) + 1.0 / rate;
        const double rest = due - clocks::steady();
        if (rest > 0) SDL_Delay(static_cast<Uint32>(rest * 1000));
    }
}

bool App::frame(double seconds) {
    take_events();
    input_.watch_keyboard();
    frames::pass(seconds);
    controls.update();
    const bool drew = canvas.draw(frames::now());
    frames::frame_drawn.come();
    frames::frame_end.come();
    return drew;
}

void App::take_events() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
            case SDL_QUIT:
                closing();
                quit();
                break;
            case SDL_APP_WILLENTERBACKGROUND:
                input_.let_go();
                paused();
                break;
            case SDL_APP_DIDENTERFOREGROUND:
                canvas.refresh();  // the phone has given the window a new, empty surface
                resumed();
                break;
            case SDL_RENDER_DEVICE_RESET:
                // All pictures are gone from the graphics chip: only a new start brings them back.
                logs::error("the graphics context was lost");
                closing();
                quit();
                break;
            case SDL_WINDOWEVENT:
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) paused();
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) resumed();
                if (event.window.event == SDL_WINDOWEVENT_EXPOSED) canvas.refresh();
                break;
            default:
                input_.take(event);
        }
    }
}
