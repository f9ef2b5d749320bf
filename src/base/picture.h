#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// A colour of 8 bits a channel. Alpha is straight: it leaves the other channels alone.
struct Pixel {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;

    /// This colour seen over another.
    Pixel over(Pixel bottom) const;

    bool operator==(const Pixel&) const = default;
};

/// A picture in memory, row by row from the top; new ones are transparent. Areas and places may reach beyond
/// the edges: what lies outside is left out.
class Picture {
  public:
    static constexpr int MAX_SIDE = 16384;
    static constexpr std::size_t MAX_PIXELS = 64 << 20;

    Picture() = default;
    Picture(int width, int height, Pixel colour = {});

    /// Read PNG. A picture that is broken, cut off or larger than the limits throws `std::runtime_error` with
    /// the reason; one from a file names it.
    static Picture from_png(std::string_view bytes);
    static Picture load_png(const std::string& path);

    std::string to_png() const;
    void save_png(const std::string& path) const;

    int width() const { return columns_; }
    int height() const { return rows_; }
    bool empty() const { return pixels_.empty(); }

    Pixel& at(int x, int y) { return pixels_[index(x, y)]; }
    const Pixel& at(int x, int y) const { return pixels_[index(x, y)]; }

    /// All pixels, for a texture or a loop over every one.
    Pixel* data() { return pixels_.data(); }
    const Pixel* data() const { return pixels_.data(); }

    Picture part(int x, int y, int width, int height) const;
    void fill(int x, int y, int width, int height, Pixel colour);

    bool operator==(const Picture&) const = default;

  private:
    std::size_t index(int x, int y) const;

    int columns_ = 0, rows_ = 0;
    std::vector<Pixel> pixels_;
};
