#pragma once

#include <GLES3/gl3.h>

#include <cstdint>
#include <memory>
#include <unordered_set>

#include "base/chip_picture.h"
#include "base/picture.h"
#include "engine/drawing/shelves.h"

/// A texture on the graphics chip, for one picture or shared by many. Colours are stored multiplied by their
/// alpha, so that smoothed edges keep their colour.
class Sheet {
  public:
    enum class Kind : std::uint8_t {
        ALONE,   ///< one picture, with all its smaller copies
        SHARED,  ///< many pictures, each with `BORDER` pixels of its own edge around it
        GLYPHS,  ///< opacity alone
        DRAWN,   ///< what the canvas drew, to be shown as large as it is
        SCREEN,  ///< a copy of the window, which has no alpha
        PACKED,  ///< a picture that was packed for the chip, with the smaller copies that came with it
    };
    static constexpr int SIDE = 1024;
    static constexpr int GLYPH_SIDE = 1024;
    /// As wide as a pixel of the smallest copy that a shared sheet has.
    static constexpr int BORDER = 8;

    /// How it is read; the numbers count the samplers.
    struct Reading {
        std::uint8_t filter = 2;  ///< nearest, linear, with smaller copies
        bool repeat = false;
        bool operator==(const Reading&) const = default;
        int number() const { return 2 * filter + (repeat ? 1 : 0); }
    };
    static constexpr int READINGS = 6;

    Sheet(Kind kind, int width, int height);
    /// One for a packed picture, still empty.
    explicit Sheet(const ChipPicture& picture);
    Sheet(const Sheet&) = delete;
    Sheet& operator=(const Sheet&) = delete;
    ~Sheet();

    /// Those that there are now.
    static const std::unordered_set<const Sheet*>& all();
    /// What it takes on the graphics chip, with its smaller copies.
    std::size_t bytes() const { return bytes_of(width, height); }
    /// The same for a part of it.
    std::size_t bytes_of(int part_width, int part_height) const;

    void write(int x, int y, int width, int height, const void* pixels);
    /// The same for a picture on a shared sheet, with its border, and for all smaller copies of it: nothing
    /// else there has to be made anew.
    void write_cell(int x, int y, Picture cell);
    /// Goes on with bringing a packed picture here until that time (`clocks::steady`), at least a piece of
    /// it. True once all is there.
    bool write_some(const ChipPicture& picture, double until);
    /// Fills it from another sheet's part.
    void copy(const Sheet& from, int x, int y);
    bool has_copies() const { return copies_ > 0; }
    /// Makes the smaller copies of a single picture anew if its pixels changed.
    void refresh();

    const Kind kind;
    const int width, height;
    GLuint name = 0;
    Shelves shelves;

    /// Where the frame that is being built has put it, for each reading.
    struct Slot {
        std::uint64_t batch = 0;
        std::uint8_t number = 0;
    };
    Slot slots[READINGS];
    /// The batch that read it last.
    std::uint64_t last_use() const;

  private:
    const int copies_;              ///< smaller and smaller ones
    const std::size_t packed_ = 0;  ///< bytes of a packed picture
    int next_copy_ = 0, next_row_ = 0;
    bool stale_ = false;
};
