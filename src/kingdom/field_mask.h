#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/geometry.h"
#include "base/record.h"

/// A forest on its way from the server to a client.
struct FieldMaskPack {
    int width = 0, cells = 0;
    std::string digest;
    double share = 0;
    int forest = 0, rocks = 0, swamp = 0, cuts = 0;
    std::string reach_digest, kinds, reach;  ///< digest of the reach; then both grids, packed

    static constexpr Fields fields{field("w", &FieldMaskPack::width, required),
                                   field("n", &FieldMaskPack::cells, required),
                                   field("digest", &FieldMaskPack::digest),
                                   field("share", &FieldMaskPack::share),
                                   field("forest", &FieldMaskPack::forest),
                                   field("rocks", &FieldMaskPack::rocks),
                                   field("swamp", &FieldMaskPack::swamp),
                                   field("cuts", &FieldMaskPack::cuts),
                                   field("rd", &FieldMaskPack::reach_digest, required),
                                   field("d", &FieldMaskPack::kinds, required),
                                   field("r", &FieldMaskPack::reach, required)};
};

/// Where a ring map is open land: a kind for each cell, row by row. Beyond its edges all land is open.
struct FieldMask {
    enum Kind : std::uint8_t { FIELD, FOREST, ROCKS, SWAMP };

    int width = 0;                    ///< cells in a row, one more than the map's side
    std::vector<std::uint8_t> decor;  ///< the kinds
    std::vector<std::uint8_t> reach;  ///< 1 where armies can get to
    double keep = 0;                  ///< how much wider than usual the banks of rivers stay free of objects

    std::string digest, reach_digest;  ///< of the kinds and of the reach
    double share = 0;                  ///< of open field among all land
    int cuts = 0;                      ///< ways that were cut through it

    int count(Kind kind) const;
    Kind kind_at(Vec2 p) const { return holds(p) ? static_cast<Kind>(decor[place(p)]) : FIELD; }
    bool is_field(Vec2 p) const { return kind_at(p) == FIELD; }
    bool in_reach(Vec2 p) const { return !holds(p) || reach[place(p)] != 0; }
    /// Whether all cells that the area touches are open, and those beside its lower and right edges.
    bool rect_field(const Rect& area) const;

    /// Tells two forests apart; empty when it was never signed.
    std::string sig() const { return digest.empty() ? "" : digest + ':' + reach_digest; }
    /// Fills in both digests.
    void sign();

    FieldMaskPack pack() const;
    /// Nothing when the pack is damaged or made for a map of another side.
    static std::optional<FieldMask> unpack(const FieldMaskPack& pack, int side);

  private:
    bool holds(Vec2 p) const { return p.x >= 0 && p.y >= 0 && p.x < width && p.y < width; }
    std::size_t place(Vec2 p) const {
        return static_cast<std::size_t>(p.y) * static_cast<std::size_t>(width) +
               static_cast<std::size_t>(p.x);
    }
};

namespace field_mask {

/// As many cells as a text holds in Base64 and packed, or nothing when it holds another number.
std::optional<std::vector<std::uint8_t>> unpack_cells(std::string_view text, std::size_t count);

}  // namespace field_mask
