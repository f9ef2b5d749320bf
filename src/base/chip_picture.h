#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// A picture as graphics chips read it, with its smaller copies. Its files end in ".ctex".
struct ChipPicture {
    enum class Kind : std::uint8_t {
        blocks = 1,    ///< ETC2: 8 bytes for 4 × 4 pixels
        clear_blocks,  ///< ETC2 with opacity, by which colours are multiplied: 16 bytes
        grey,          ///< a byte for a pixel
        plain,         ///< four bytes, which need not be a colour
    };
    static constexpr int MAX_SIDE = 8192;

    Kind kind = Kind::blocks;
    int width = 0, height = 0;
    int sizes = 1;      ///< the picture itself and its copies, each half as wide as the one before
    std::string bytes;  ///< of all of them, the largest first

    /// One of the sizes.
    struct Size {
        int width = 0, height = 0;
        std::string_view bytes;
    };
    Size size(int number) const;
    /// How many bytes all sizes have, which is what the picture takes on the chip.
    std::size_t weight() const;
    /// As many sizes as there are, down to a single pixel.
    static int all_sizes(int width, int height);

    /// Whether a file begins like one of these.
    static bool is_one(std::string_view file);
    std::string pack() const;
    /// Nothing when the file is damaged.
    static std::optional<ChipPicture> unpack(std::string_view file);

  private:
    std::size_t weight_of(int number) const;
};
