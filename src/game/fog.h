#pragma once

#include "base/geometry.h"
#include "base/json_reader.h"

/// Which chunks of a map a player has seen: rows of square chunks, a bit for each.
class Fog {
  public:
    Fog() = default;
    /// All hidden: `side` chunks in a row, each `chunk` cells wide.
    Fog(int side, int chunk);

    int size() const { return size_; }  ///< number of chunks
    int side() const;                   ///< chunks in a row; 0 when the grid is no square
    int chunk() const { return chunk_; }
    bool empty() const { return size_ == 0; }

    /// The chunk that holds a point, in cells; beyond the edge the nearest one.
    int place_of(Vec2 point) const;
    bool is_open(int place) const { return bits_[byte_of(place)] >> place % 8 & 1; }
    /// Tells whether it was hidden before.
    bool open(int place);
    /// Opens the chunks around a point, in cells. Tells whether any of them was hidden.
    bool reveal(Vec2 point, double radius);

    /// Makes this the grid of another map or chunk size, and keeps what was seen. False when nobody can tell
    /// what land it showed; then all is hidden.
    bool fit(int side, int chunk);

    /// The chunks as bits in Base64, the lowest bit first.
    std::string pack() const;
    /// Chunks beyond the text stay hidden. Without a count there are eight to a byte.
    static Fog unpack(std::string_view packed, int size = -1, int chunk = 0);

    /// Some places keep a plain list of 0 and 1. Reading takes any list, and a text that holds one; all else
    /// is an empty grid.
    void write_json(json::Writer& out) const;
    bool read_json(json::Reader& in);

    /// Takes "fogb", "fogn", "fogc" or "fog" of a save, in whatever order they come: the packed chunks, their
    /// number and their side, and the list that older versions kept, which only serves where there is nothing
    /// else.
    bool read_key(json::Reader& in, std::string_view key);

    friend bool operator==(const Fog&, const Fog&) = default;

  private:
    static std::size_t byte_of(int place) { return static_cast<std::size_t>(place) / 8; }
    void resize(int size);

    std::vector<std::uint8_t> bits_;
    int size_ = 0;
    int chunk_ = 0;
};

/// What a kingdom's server tells of a player's fog: all of it, or what has opened since it told last.
struct FogNews {
    int version = 0;
    int size = 0;   ///< of the server's grid, in chunks,
    int chunk = 0;  ///< and their side in cells; 0: like the player's own
    std::optional<std::string> packed;
    std::vector<int> opened;

    static constexpr Fields fields{field("v", &FogNews::version), field("n", &FogNews::size),
                                   field("c", &FogNews::chunk), field("b", &FogNews::packed),
                                   field("add", &FogNews::opened, omit_empty)};
};
