#pragma once

#include <GLES3/gl3.h>

#include <string>
#include <vector>

/// A program for the graphics chip, made when it is first used, or ahead in an earlier frame.
class Program {
  public:
    /// The one that draws nearly everything.
    Program();
    /// That of a material.
    Program(std::string fragment, std::string vertex);
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;
    ~Program();

    /// False when it does not compile; the log has the reason.
    bool use();
    /// Makes one of those that nobody has used yet, so that no frame has to wait for many at once.
    static void make_next();
    GLint uniform(const char* name);

    const bool moves_corners = false;
    const bool sees_time = false;
    const bool sees_screen = false;

  private:
    void make();

    std::string fragment_, vertex_;
    GLuint name_ = 0;
    bool broken_ = false;
    std::vector<std::pair<std::string, GLint>> uniforms_;
};

/// Numbers of textures in every program: the pictures of a batch, what is already drawn, a material's own.
namespace texture_unit {
inline constexpr int PICTURES = 8;
inline constexpr int SCREEN = 8;
inline constexpr int OWN = 9;
}  // namespace texture_unit

/// How many pictures of one sheet a material's program draws at once.
inline constexpr int AREAS = 16;
