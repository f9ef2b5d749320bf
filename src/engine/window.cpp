/*
 * Opens an SDL window with an OpenGL ES 3 context, or an offscreen one drawn in software, and
 * shows finished frames. The constructor's steps depend on their order: hints and the environment
 * variable come before the video subsystem starts, and the context's attributes before the window
 * is created. The destructor takes down the context, then the window, then the subsystem.
 */
#include "engine/window.h"

#include <SDL.h>

#include <cstdlib>
#include <stdexcept>
#include <string_view>

namespace {

[[noreturn]] void fail(const char* what) {
    throw std::runtime_error(std::string(what) + ": " + SDL_GetError());
}

}  // namespace

Window::Window(const Options& options) {
    if (!options.display) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        // Nobody sees a window to close: the program ends at once when it is told to.
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
    }
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) fail("no screen");
    // SDL falls back on drivers that nobody can see.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    // An offscreen driver is an error only if a display was asked for. No destructor runs when a
    // constructor throws, so the subsystem is shut down by hand.
    if (options.display && (driver == "offscreen" || driver == "dummy")) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("no screen on which a window could open");
    }

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                         (options.fullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    window_ = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                               options.width, options.height, flags);
    // Without a window `context_` stays null, so the next check catches both failures.
    if (window_) context_ = SDL_GL_CreateContext(window_);
    if (!context_) {
        if (window_) SDL_DestroyWindow(window_);
        fail("no OpenGL ES 3");
    }
    // 1 makes `present` wait for the screen's refresh; without a display there is none to wait
    // for.
    SDL_GL_SetSwapInterval(options.display ? 1 : 0);
}

Window::~Window() {
    SDL_GL_DeleteContext(context_);
    SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

int Window::width() const {
    int width = 0;
    SDL_GL_GetDrawableSize(window_, &width, nullptr);
    return width;
}

int Window::height() const {
    int height = 0;
    SDL_GL_GetDrawableSize(window_, nullptr, &height);
    return height;
}

// Takes SDL's window units, while `width` and `height` answer pixels: on a screen with two pixels
// to a unit, 800 here becomes 1600 there.
void Window::resize(int width, int height) { SDL_SetWindowSize(window_, width, height); }

void Window::present() { SDL_GL_SwapWindow(window_); }
