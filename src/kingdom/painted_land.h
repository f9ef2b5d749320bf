#pragma once

#include "base/ordered_map.h"
#include "kingdom/geography.h"

class Kingdom;

/// The painted ground of one kingdom: a folder of files, and this record, which names them all, as its
/// "manifest.json". Its pictures are `ChipPicture`s.
///
/// "overview" shows the whole land from far. From near, "splat_macro" tints the ground, "splat_weights" and
/// "splat_dirt" tell what it is made of, "splat_detail" and "splat_var" repeat and give it its grain; over it
/// lie tiles with what stands there, "t_<x>_<y>". "occ.bin" tells what hides armies; see `LandCover`. On the
/// small map, "pad_kind.png" tells meadows from the steppe.
struct PaintedLand {
    static constexpr int TILE = 40;          ///< cells to the side of a tile
    static constexpr int TILE_PIXELS = 960;  ///< pixels to it
    /// Pixels of its neighbours around a newly painted tile. They make a whole block of a packed picture.
    static constexpr int RIM = 4;
    /// Grows when lands that were painted before have to be painted anew.
    static constexpr int PAINTER = 1;

    struct File {
        std::size_t bytes = 0;
        std::string md5;
        std::size_t chip = 0;  ///< bytes on the graphics chip

        static constexpr Fields fields{field("bytes", &File::bytes), field("md5", &File::md5),
                                       field("chip", &File::chip, omit_empty)};
    };

    std::string geo, geo_shape, geo_v;  ///< see `Geography`
    std::string fmask;                  ///< digest of the forest that was painted
    std::int64_t seed = 0;
    int size = 0;  ///< the kingdom's side
    int cells = TILE;
    std::string field = "splat";
    bool exact = false;                   ///< tiles fit edge to edge
    int rim = 0;                          ///< what `RIM` was then: enlarged, tiles go on without a line
    int painter = 0;                      ///< what `PAINTER` was then
    double splat_mid = 0, splat_far = 0;  ///< strength of wide patches, and of the grain seen from far
    std::vector<Vec2> gates_in_ground;    ///< doors of painted gates
    std::vector<Vec2> bridges_in_ground;  ///< middles of painted bridges
    OrderedMap<std::string, File> files;

    static constexpr Fields fields{::field("geo", &PaintedLand::geo),
                                   ::field("geo_shape", &PaintedLand::geo_shape),
                                   ::field("geo_v", &PaintedLand::geo_v),
                                   ::field("fmask", &PaintedLand::fmask),
                                   ::field("seed", &PaintedLand::seed),
                                   ::field("size", &PaintedLand::size),
                                   ::field("cells", &PaintedLand::cells),
                                   ::field("field", &PaintedLand::field),
                                   ::field("exact", &PaintedLand::exact),
                                   ::field("rim", &PaintedLand::rim, omit_empty),
                                   ::field("painter", &PaintedLand::painter, omit_empty),
                                   ::field("splat_mid", &PaintedLand::splat_mid),
                                   ::field("splat_far", &PaintedLand::splat_far),
                                   ::field("gates_in_ground", &PaintedLand::gates_in_ground),
                                   ::field("bridges_in_ground", &PaintedLand::bridges_in_ground),
                                   ::field("files", &PaintedLand::files, required)};

    /// Whether it was painted over this kingdom, with its present forest.
    bool fits(const Kingdom& kingdom) const;
    /// Whether the ground shows this bridge, and the gate on it.
    bool has(const Bridge& bridge) const;
    bool has_gate(const Bridge& gate) const;
    /// Whether a point of `gates_in_ground` means that one.
    static bool is_gate(const Bridge& gate, Vec2 p) { return p.distance(gate.p) < 1.5; }
};
