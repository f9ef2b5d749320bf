#pragma once

#include <boost/container/small_vector.hpp>
#include <cstdint>

#include "engine/drawing/recording.h"
#include "engine/drawing/texture_data.h"

/// A corner as the graphics chip gets it: the one form for everything that is drawn.
struct Corner {
    Point place;
    Point uv;
    std::uint8_t r = 0, g = 0, b = 0, a = 0;
    std::uint8_t gain = ONE;  ///< brightens the colour; in parts of `ONE`
    std::uint8_t additive = 0, grey = 0;
    std::uint8_t slot = 0;  ///< number of the texture; or one of the two below
    std::int16_t across = 0,
                 down = 0;  ///< place in the rectangle, from -MOST to MOST, for what cuts it round

    static constexpr std::uint8_t ONE = 32;
    static constexpr std::uint8_t NO_SLOT = 255;
    /// The corner of a disc or ring, which the graphics chip rounds off: `uv` is its place in parts of the
    /// radius, `across` the hole.
    static constexpr std::uint8_t DISC = 254;
    static constexpr std::int16_t MOST = 32767;
};
static_assert(sizeof(Corner) == 28);

/// What a recording looks like at a certain scale, in the item's coordinates. Everything is a quad of four
/// corners; a triangle repeats its last one.
struct Mesh {
    /// Quads with one texture.
    struct Run {
        TextureData* texture = nullptr;
        Sheet* glyphs = nullptr;
        std::uint32_t first = 0, count = 0;
        bool repeats = false;
        bool squeezed = false;  ///< perhaps far more in one direction than in the other
        bool discs = false;     ///< there are some among them
        bool snaps = false;     ///< text made for these very pixels, whose baseline begins at `anchor`
        Point anchor;
    };

    // A single picture, which most items are, needs no memory elsewhere.
    boost::container::small_vector<Corner, 4> corners;
    boost::container::small_vector<Run, 1> runs;
    /// Also around what is too small to be seen now, or still being read.
    Area bounds = Area::nowhere();

    float detail = 0;         ///< pixels for one unit, for which it was made
    int glyphs = 0;           ///< generation of its glyphs
    bool scalable = true;     ///< looks the same made for any scale
    bool incomplete = false;  ///< a texture was still being read

    /// Nothing is to be seen, and nothing will be at another scale or once a texture has been read.
    bool stays_empty() const { return corners.empty() && scalable && !incomplete; }
};

/// What the mesh is made for.
struct Detail {
    float scale = 1;     ///< pixels for one unit
    bool zooms = false;  ///< in the world, where text is made in few sizes, since each of many zooms needs it
};

void build_mesh(const Recording& recording, Detail detail, Mesh& mesh);
