#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/json_reader.h"

/// Which chunks of a map a player has seen: rows of square chunks, a bit for each.
class Fog {
  public:
    Fog() = default;
    /// All hidden. `chunk` is the side of a chunk in cells.
    Fog(int side, int chunk);

    int size() const { return size_; }  ///< number of chunks
    int side() const;                   ///< chunks in a row; 0 when the grid is no square
    int chunk() const { return chunk_; }
    bool empty() const { return size_ == 0; }

    bool is_open(int place) const { return bits_[word(place)] >> (place % 8) & 1; }
    /// Tells whether it was hidden before.
    bool open(int place);

    /// Opens what lies at most `radius` cells from a point, by the chunks' centres. Tells whether that opened
    /// any.
    bool reveal(double x, double y, double radius);

    /// The same land in chunks of another size. Nothing when this grid doesn't tell what land it shows.
    std::optional<Fog> refitted(int side, int chunk) const;

    /// The chunks as bits in Base64, the lowest bit first.
    std::string pack() const;
    /// Takes packed chunks. Those beyond the text stay hidden; without a count there are eight to a byte.
    static Fog unpack(std::string_view packed, int size = -1, int chunk = 0);

    /// Also written as a plain list of 0 and 1.
    void write_json(json::Writer& out) const;
    /// Takes any list, and a text that holds one; all else is an empty grid.
    bool read_json(json::Reader& in);

    friend bool operator==(const Fog&, const Fog&) = default;

  private:
    friend struct SavedFog;

    static std::size_t word(int place) { return static_cast<std::size_t>(place / 8); }

    std::vector<std::uint8_t> bits_;
    int size_ = 0;
    int chunk_ = 0;
};
