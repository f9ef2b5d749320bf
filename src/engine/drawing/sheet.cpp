/*
 * Manages textures on the graphics chip: their storage, their pixels and their smaller copies.
 * Storage is fixed on construction, and pixels come later by write(), write_cell(), copy() or,
 * piece by piece, write_some(). Smaller copies come about in three ways: write_cell() computes
 * them itself, packed pictures bring their own, and after write() or copy() the sheet is marked
 * stale until refresh() lets the chip make them. Nearly all of these methods bind the texture to
 * whichever unit is active and leave it there. Each sheet is listed in a common set for as long as
 * it lives.
 */
#include "engine/drawing/sheet.h"

#include <algorithm>

#include "base/clock.h"
#include "engine/work_time.h"

namespace {

// Counts how often the longest side can be halved. A single picture goes down to one pixel: 300
// gives 150, 75, 37, 18, 9, 4, 2, 1, so 8 copies. A shared sheet of 1024 stops at 1024 / 8 = 128
// after 3, where a border of 8 pixels is just one wide; with more copies neighbours would run into
// each other.
int smaller_copies(Sheet::Kind kind, int longest) {
    if (kind != Sheet::Kind::ALONE && kind != Sheet::Kind::SHARED) return 0;
    int copies = 0;
    const int end = kind == Sheet::Kind::SHARED ? longest / Sheet::BORDER : 1;
    for (int side = longest; side > end; side /= 2) ++copies;
    return copies;
}

// The screen copy has no alpha because GL ES refuses to copy from a framebuffer into a format with
// parts which that framebuffer lacks.
GLenum format_of(Sheet::Kind kind) {
    return kind == Sheet::Kind::GLYPHS ? GL_R8 : kind == Sheet::Kind::SCREEN ? GL_RGB8 : GL_RGBA8;
}

/// Never destroyed: the last sheets go when the program ends.
std::unordered_set<const Sheet*>& sheets() {
    static auto* const all = new std::unordered_set<const Sheet*>;
    return *all;
}

/// Half as large: every pixel is the mean of four. Their colours are multiplied by their alpha.
Picture halved(const Picture& picture) {
    // An odd last row or column is dropped, and a side of 1 would become 0, so both sides should
    // be at least 2.
    Picture half(picture.width() / 2, picture.height() / 2);
    Pixel* to = half.data();
    for (int y = 0; y < half.height(); ++y) {
        const Pixel* const upper = &picture.at(0, 2 * y);
        const Pixel* const lower = upper + picture.width();
        for (int x = 0; x < half.width(); ++x) {
            const Pixel &a = upper[2 * x], &b = upper[2 * x + 1], &c = lower[2 * x], &d = lower[2 * x + 1];
            const auto mean = [&](std::uint8_t Pixel::*part) {
                // Adding 2 rounds to the nearest: 1, 2, 2, 2 give (7 + 2) / 4 = 2. The sum is an
                // int and can't overflow.
                return static_cast<std::uint8_t>((a.*part + b.*part + c.*part + d.*part + 2) / 4);
            };
            *to++ = {mean(&Pixel::r), mean(&Pixel::g), mean(&Pixel::b), mean(&Pixel::a)};
        }
    }
    return half;
}

}  // namespace

Sheet::Sheet(Kind kind, int width, int height)
    : kind(kind),
      width(width),
      height(height),
      shelves(kind == Kind::SHARED || kind == Kind::GLYPHS ? width : 0),
      copies_(smaller_copies(kind, std::max(width, height))) {
    sheets().insert(this);
    const RendererWork counted;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    // This storage can't change its size or number of copies any more; another size needs another
    // sheet. The count includes the full size, hence the 1.
    glTexStorage2D(GL_TEXTURE_2D, copies_ + 1, format_of(kind), width, height);
    // The index of the last copy, not a count.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, copies_);
    // The one stored byte is read as red, green, blue and alpha alike, which is white multiplied
    // by its opacity, so glyphs blend like other pictures.
    if (kind == Kind::GLYPHS)
        for (const GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
}

namespace {

/// How the graphics chip calls a kind of packed picture, and what its bytes stand for.
struct PackedFormat {
    // The format of the storage, and the one in which pixels are handed over; 0 for the latter
    // makes write_some() take the way for compressed data.
    GLenum kept, given;  ///< the second one for what isn't made of blocks
    int rows;            ///< that lie in one row of bytes
};
PackedFormat format_of(ChipPicture::Kind kind) {
    switch (kind) {
        case ChipPicture::Kind::blocks:
            return {GL_COMPRESSED_RGB8_ETC2, 0, 4};
        case ChipPicture::Kind::clear_blocks:
            return {GL_COMPRESSED_RGBA8_ETC2_EAC, 0, 4};
        case ChipPicture::Kind::grey:
            return {GL_R8, GL_RED, 1};
        default:
            return {GL_RGBA8, GL_RGBA, 1};
    }
}

}  // namespace

// Only makes the storage; write_some() brings the pixels. The sizes include the full one, so there
// has to be at least one.
Sheet::Sheet(const ChipPicture& picture)
    : kind(Kind::PACKED),
      width(picture.width),
      height(picture.height),
      shelves(0),
      copies_(picture.sizes - 1),
      packed_(picture.weight()) {
    sheets().insert(this);
    const RendererWork counted;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexStorage2D(GL_TEXTURE_2D, picture.sizes, format_of(picture.kind).kept, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, copies_);
}

// Goes on at next_copy_ and next_row_, where the last call stopped, so each call needs the same
// picture. After it has returned true it must not be called again, as next_copy_ then lies past
// the last size.
bool Sheet::write_some(const ChipPicture& picture, double until) {
    constexpr std::size_t PIECE = 64 << 10;  // bytes: so much takes no time worth asking for it
    const PackedFormat format = format_of(picture.kind);
    const RendererWork counted;
    glBindTexture(GL_TEXTURE_2D, name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    do {
        const ChipPicture::Size size = picture.size(next_copy_);
        // Bytes of one row of blocks, or of pixels where there are no blocks. A last row of blocks
        // that is partly filled counts as whole: a height of 10 has (10 + 3) / 4 = 3.
        const std::size_t line =
            size.bytes.size() / static_cast<std::size_t>((size.height + format.rows - 1) / format.rows);
        // At least one row, even if it is larger than a piece. With 2048 bytes a row, 32 rows go
        // at once, which are 128 rows of pixels if they are blocks.
        const int most = static_cast<int>(std::max<std::size_t>(1, PIECE / line)) * format.rows;
        const int rows = std::min(most, size.height - next_row_);
        // The division is exact: pieces are whole rows of blocks, except for the last of a size,
        // after which next_row_ is 0 again. GL also demands that compressed parts begin at a
        // block.
        const char* const bytes =
            size.bytes.data() + static_cast<std::size_t>(next_row_ / format.rows) * line;
        if (format.given)
            glTexSubImage2D(GL_TEXTURE_2D, next_copy_, 0, next_row_, size.width, rows, format.given,
                            GL_UNSIGNED_BYTE, bytes);
        else
            glCompressedTexSubImage2D(
                GL_TEXTURE_2D, next_copy_, 0, next_row_, size.width, rows, format.kept,
                static_cast<GLsizei>(line * static_cast<std::size_t>((rows + format.rows - 1) / format.rows)),
                bytes);
        next_row_ += rows;
        // In a do loop this goes to the condition, so the time is checked here as well.
        if (next_row_ < size.height) continue;
        next_row_ = 0;
        if (++next_copy_ == picture.sizes) return true;
    } while (clocks::steady() < until);
    return false;
}

Sheet::~Sheet() {
    sheets().erase(this);
    glDeleteTextures(1, &name);
}

const std::unordered_set<const Sheet*>& Sheet::all() { return sheets(); }

// For a packed picture the part makes no difference: it is the whole weight.
std::size_t Sheet::bytes_of(int part_width, int part_height) const {
    if (kind == Kind::PACKED) return packed_;
    // Chips keep three bytes as four.
    std::size_t pixels = 0;
    // Each copy halves both sides, but not below 1. A part of 256 by 256 with 3 copies has 65536 +
    // 16384 + 4096 + 1024 = 87040 pixels.
    for (int copy = 0; copy <= copies_; ++copy)
        pixels +=
            static_cast<std::size_t>(std::max(part_width >> copy, 1)) * std::max(part_height >> copy, 1);
    return kind == Kind::GLYPHS ? pixels : 4 * pixels;
}

void Sheet::write(int x, int y, int part_width, int part_height, const void* pixels) {
    const RendererWork counted;
    const bool glyphs = kind == Kind::GLYPHS;
    glBindTexture(GL_TEXTURE_2D, name);
    // Glyph rows have one byte per pixel and may end anywhere; by default GL would expect each row
    // to begin at a multiple of 4.
    glPixelStorei(GL_UNPACK_ALIGNMENT, glyphs ? 1 : 4);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, part_width, part_height, glyphs ? GL_RED : GL_RGBA,
                    GL_UNSIGNED_BYTE, pixels);
    stale_ = copies_ > 0;
}

// Leaves stale_ alone, so that refresh() doesn't make the copies of the whole sheet again.
void Sheet::write_cell(int x, int y, Picture cell) {
    glBindTexture(GL_TEXTURE_2D, name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    for (int copy = 0; copy <= copies_; ++copy) {
        if (copy > 0) cell = halved(cell);
        const RendererWork counted;
        // Position and size have to be multiples of 8 for the shift to be exact on all 3 copies: x
        // = 40 becomes 20, 10 and 5.
        glTexSubImage2D(GL_TEXTURE_2D, copy, x >> copy, y >> copy, cell.width(), cell.height(), GL_RGBA,
                        GL_UNSIGNED_BYTE, cell.data());
    }
}

// Takes as much as this sheet is large, from x, y in the other one. GL ES 3.0 copies from a
// framebuffer, so the source is attached to a temporary one.
void Sheet::copy(const Sheet& from, int x, int y) {
    const RendererWork counted;
    GLint before = 0;
    GLuint frame = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, from.name, 0);
    glBindTexture(GL_TEXTURE_2D, name);
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, x, y, width, height);
    // This can happen in the middle of drawing a frame, and Renderer::keep_screen() later reads
    // from the framebuffer that was bound.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<GLuint>(before));
    glDeleteFramebuffers(1, &frame);
    stale_ = true;
}

std::uint64_t Sheet::last_use() const {
    std::uint64_t last = 0;
    for (const Slot& slot : slots) last = std::max(last, slot.batch);
    return last;
}

// Does the work once after any number of writes. Packed sheets aren't marked by write_some(), so
// the copies they came with stay.
void Sheet::refresh() {
    if (!stale_) return;
    stale_ = false;
    const RendererWork counted;
    glBindTexture(GL_TEXTURE_2D, name);
    glGenerateMipmap(GL_TEXTURE_2D);
}
