/*
 * Converts between PNG bytes and rows of RGBA pixels, cuts out and fills rectangles, and blends
 * one pixel over another. Rectangles are clipped to the picture first, so they may stick out or
 * miss it altogether. What libpng reports as a failure becomes a std::runtime_error, to which
 * `load_png` adds the path by throwing a files::Error instead.
 */
#include "base/picture.h"

#include <png.h>

#include <algorithm>
#include <cassert>
#include <new>
#include <stdexcept>

#include "base/files.h"

namespace {

/// The part of an area of another size that lies inside of a picture.
struct Area {
    // The order matters: members are initialised as declared, and `right` and `bottom` are
    // computed from `left` and `top`.
    int left, top, right, bottom;

    Area(const Picture& picture, int x, int y, int width, int height)
        : left(std::clamp(x, 0, picture.width())),
          top(std::clamp(y, 0, picture.height())),
          right(end(x, width, left, picture.width())),
          bottom(end(y, height, top, picture.height())) {}

  private:
    // Adds in long long, where two ints cannot overflow. In a picture 10 wide, x = -3 with width 5
    // gives 0 to 2, and x = 12 gives 10 to 10, which is empty. A negative size is empty too, as
    // the end never falls below the start.
    static int end(int from, int size, int least, int most) {
        return static_cast<int>(std::clamp<long long>(static_cast<long long>(from) + size, least, most));
    }
};

/// One picture in the hands of libpng, which reports its reasons in it.
struct PngImage : png_image {
    PngImage() : png_image{} { version = PNG_IMAGE_VERSION; }
    ~PngImage() { png_image_free(this); }
    // A copy would share libpng's state, and both destructors would free it.
    PngImage(const PngImage&) = delete;
    PngImage& operator=(const PngImage&) = delete;

    void require(int success) const {
        if (!success) throw std::runtime_error(std::string("no valid PNG picture: ") + message);
    }
};

}  // namespace

Picture::Picture(int width, int height, Pixel colour)
    : columns_(width),
      rows_(height),
      pixels_(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), colour) {
    assert(width >= 0 && height >= 0);
}

Picture Picture::from_png(std::string_view bytes) {
    PngImage png;
    png.require(png_image_begin_read_from_memory(&png, bytes.data(), bytes.size()));
    // So far only the header has been read, so a huge size is refused before memory is taken for
    // its pixels.
    if (png.width > MAX_SIDE || png.height > MAX_SIDE || std::size_t{png.width} * png.height > MAX_PIXELS) {
        throw std::runtime_error("a picture of " + std::to_string(png.width) + " × " +
                                 std::to_string(png.height) + " is too large");
    }
    png.format = PNG_FORMAT_RGBA;
    // 16-bit files that say nothing about their gamma are read as sRGB rather than as linear
    // light.
    png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    Picture picture(static_cast<int>(png.width), static_cast<int>(png.height));
    png.require(png_image_finish_read(&png, nullptr, picture.data(), 0, nullptr));
    return picture;
}

Picture Picture::load_png(const std::string& path) {
    // Stands outside of the try block, so an error in reading the file passes on unchanged.
    const std::string bytes = files::read(path);
    try {
        return from_png(bytes);
    } catch (const std::runtime_error& reason) {
        throw files::Error(path, reason.what());
    }
}

std::string Picture::to_png() const {
    PngImage png;
    png.width = static_cast<png_uint_32>(columns_);
    png.height = static_cast<png_uint_32>(rows_);
    png.format = PNG_FORMAT_RGBA;
    // An upper bound at first; writing replaces it by the true length, to which the bytes are then
    // cut.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string bytes(size, '\0');
    png.require(png_image_write_to_memory(&png, bytes.data(), &size, 0, data(), 0, nullptr));
    bytes.resize(size);
    return bytes;
}

// The picture is encoded before `replace` is called, so a failure there leaves the file alone.
void Picture::save_png(const std::string& path) const { files::replace(path, to_png()); }

std::size_t Picture::index(int x, int y) const {
    assert(x >= 0 && x < columns_ && y >= 0 && y < rows_);
    return static_cast<std::size_t>(y) * static_cast<std::size_t>(columns_) + static_cast<std::size_t>(x);
}

// The result is smaller than asked for where the area sticks out, and its (0, 0) is then the first
// pixel inside the picture.
Picture Picture::part(int x, int y, int width, int height) const {
    const Area area(*this, x, y, width, height);
    Picture result(area.right - area.left, area.bottom - area.top);
    if (result.empty()) return result;
    for (int row = 0; row < result.rows_; ++row) {
        std::copy_n(&at(area.left, area.top + row), result.columns_, &result.at(0, row));
    }
    return result;
}

void Picture::fill(int x, int y, int width, int height, Pixel colour) {
    const Area area(*this, x, y, width, height);
    // Without columns `area.left` may equal the picture's width, which is no valid place for a
    // pixel.
    if (area.left == area.right) return;
    for (int row = area.top; row < area.bottom; ++row) {
        std::fill_n(&at(area.left, row), area.right - area.left, colour);
    }
}

Pixel Pixel::over(Pixel bottom) const {
    // These shortcuts also keep `all` above 0 for the division below, since both alphas are at
    // least 1 after them.
    if (a == 255 || bottom.a == 0) return *this;
    if (a == 0) return bottom;
    // Weights in 1/255²; both together are the alpha of the result.
    const int upper = a * 255, lower = bottom.a * (255 - a), all = upper + lower;
    // Half of the divisor is added to round to the nearest. White with alpha 128 over opaque
    // black: `upper` is 32640, `all` 65025, and the channel becomes 128 with alpha 255.
    const auto mix = [&](int top, int under) {
        return static_cast<std::uint8_t>((top * upper + under * lower + all / 2) / all);
    };
    return {mix(r, bottom.r), mix(g, bottom.g), mix(b, bottom.b),
            static_cast<std::uint8_t>((all + 127) / 255)};
}
