#include "engine/gpu_time.h"

#include <GLES3/gl3.h>
// After it:
#include <GLES2/gl2ext.h>
#include <SDL_video.h>

namespace {

GLuint query = 0;
bool is_asked = false;

/// Whether the answer to the last question is known, and another one can be asked.
bool take_answer() {
    static const bool can_tell = SDL_GL_ExtensionSupported("GL_EXT_disjoint_timer_query") == SDL_TRUE;
    if (!can_tell) return false;
    if (query == 0) glGenQueries(1, &query);
    if (!is_asked) return true;
    GLuint is_known = 0, nanoseconds = 0;
    glGetQueryObjectuiv(query, GL_QUERY_RESULT_AVAILABLE, &is_known);
    if (is_known == 0) return false;
    glGetQueryObjectuiv(query, GL_QUERY_RESULT, &nanoseconds);
    gpu_time::last = nanoseconds * 1e-9;
    return true;
}

}  // namespace

gpu_time::Lap::Lap() : measures_(on && take_answer()) {
    if (measures_) glBeginQuery(GL_TIME_ELAPSED_EXT, query);
}

gpu_time::Lap::~Lap() {
    if (!measures_) return;
    glEndQuery(GL_TIME_ELAPSED_EXT);
    is_asked = true;
}
