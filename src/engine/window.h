#pragma once

#include <string>

struct SDL_Window;

/// The window that shows the canvas. Without a display it is only a place to draw, with the same pixels.
class Window {
  public:
    struct Options {
        std::string title;
        int width = 1600, height = 900;
        bool display = true;  ///< false: none is needed, and none is opened
        bool fullscreen = false;
    };

    /// Throws `std::runtime_error` when neither a window nor OpenGL ES 3 is to be had.
    explicit Window(const Options& options);
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;
    ~Window();

    /// In pixels, as they are now.
    int width() const;
    int height() const;
    void resize(int width, int height);

    void present();

    SDL_Window* handle() const { return window_; }

  private:
    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
};
