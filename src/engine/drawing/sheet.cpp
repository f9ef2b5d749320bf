#include "engine/drawing/sheet.h"

#include <algorithm>

namespace {

int smaller_copies(Sheet::Kind kind, int longest) {
    if (kind == Sheet::Kind::GLYPHS) return 0;
    int copies = 0;
    const int end = kind == Sheet::Kind::SHARED ? longest / Sheet::BORDER : 1;
    for (int side = longest; side > end; side /= 2) ++copies;
    return copies;
}

}  // namespace

Sheet::Sheet(Kind kind, int width, int height)
    : kind(kind), width(width), height(height), shelves(kind == Kind::ALONE ? 0 : width) {
    const bool glyphs = kind == Kind::GLYPHS;
    const int copies = smaller_copies(kind, std::max(width, height));
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexStorage2D(GL_TEXTURE_2D, copies + 1, glyphs ? GL_R8 : GL_RGBA8, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, copies);
    if (glyphs)
        for (const GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
}

Sheet::~Sheet() { glDeleteTextures(1, &name); }

void Sheet::write(int x, int y, int part_width, int part_height, const void* pixels) {
    const bool glyphs = kind == Kind::GLYPHS;
    glBindTexture(GL_TEXTURE_2D, name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, glyphs ? 1 : 4);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, part_width, part_height, glyphs ? GL_RED : GL_RGBA,
                    GL_UNSIGNED_BYTE, pixels);
    stale = !glyphs;
}

void Sheet::copy(const Sheet& from, int x, int y) {
    GLint before = 0;
    GLuint frame = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, from.name, 0);
    glBindTexture(GL_TEXTURE_2D, name);
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, x, y, width, height);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<GLuint>(before));
    glDeleteFramebuffers(1, &frame);
    stale = true;
}

void Sheet::refresh() {
    if (!stale) return;
    stale = false;
    glBindTexture(GL_TEXTURE_2D, name);
    glGenerateMipmap(GL_TEXTURE_2D);
}
