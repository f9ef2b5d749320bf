#pragma once

#include <GLES3/gl3.h>

#include <cstddef>
#include <optional>

#include "engine/drawing/frame.h"

/// Hands frames to the graphics chip.
class Renderer {
  public:
    Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;
    ~Renderer();

    /// Where a frame goes: the window, or a texture, whose first row is the top one.
    struct Target {
        GLuint frame = 0;
        int width = 0, height = 0;
        bool top_first = false;
    };

    struct Surroundings {
        Colour background;
        double time = 0;
        Matrix to_world;  ///< from pixels
    };

    void draw(const Frame& frame, const Target& target, const Surroundings& around);

  private:
    void upload(std::span<const Corner> corners);
    void use_own(const Frame::Batch& batch, const Target& target, const Surroundings& around);
    void keep_screen(const Target& target);
    void set_target(Program& program, const Target& target);

    static constexpr int BUFFERS = 3;  ///< so that none is written while the chip still reads it
    struct Buffer {
        GLuint arrays = 0, corners = 0;
        std::size_t size = 0;
    };
    Buffer buffers_[BUFFERS];
    int turn_ = 0;
    GLuint quads_ = 0;  ///< the order of corners, the same for every quad
    std::size_t quad_count_ = 0;
    GLuint samplers_[Sheet::READINGS] = {};
    Program plain_;
    std::optional<Sheet> screen_;  ///< a copy of what is already drawn
};
