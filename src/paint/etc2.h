#pragma once

#include <array>
#include <string>

#include "base/echo.h"
#include "base/picture.h"

/// Packs pictures into ETC2, the form that every chip with OpenGL ES 3 reads: blocks of 4 by 4 pixels, 8
/// bytes for their colours and 8 more for their opacity. The same picture gives the same bytes on every
/// machine.
namespace paint::etc2 {

constexpr int SIDE = 4;                        ///< of a block, in pixels
using Block = std::array<Pixel, SIDE * SIDE>;  ///< column by column, as the chip counts them

/// Packs all blocks of a file. There words that came before take a byte (`Echo`), so this repeats them
/// wherever that is hardly seen.
class Packer {
  public:
    /// All blocks of a picture, row by row. Where a side is no multiple of 4, the last pixels are repeated.
    std::string pack(const Picture& picture, bool has_opacity);

  private:
    using Bytes = std::array<std::uint8_t, SIDE * SIDE>;  ///< one for each pixel
    /// The colours of both halves, as far as a word tells them.
    struct Halves {
        std::array<int, 6> channels{};
        bool is_upper = false;  ///< they lie above each other, not side by side
        bool is_usable = false;
    };
    std::uint64_t pack_colours(const Block& block);
    std::uint64_t pack_opacity(const Block& block);
    std::array<std::size_t, 4> similar(const Block& block) const;
    void remember(std::uint64_t colours);

    Echo<std::uint64_t> opacities_;
    std::array<Bytes, 255> opacity_pixels_{};
    Echo<std::uint32_t> heads_, picks_;  ///< the two words of colours
    std::array<Halves, 255> halves_{};
    std::array<Bytes, 255> pixel_picks_{};
    Block last_block_{};
    std::uint64_t last_bits_ = 0xffff0000;  ///< black: a little less than nothing
};

}  // namespace paint::etc2
