#pragma once

#include "kingdom/field_mask.h"
#include "kingdom/objects.h"
#include "kingdom/terrain.h"

/// One map with all that stands on it: the home of the players, the battlefield of the war between kingdoms,
/// or the small land of the offline game. Players point at it, so it stays where it is.
///
///     Kingdom home(seed, 1200, 2), war(war_seed, Kingdom::WAR_SIZE, 1);
class Kingdom {
  public:
    static constexpr int SIZE = 240;  ///< side of a map where nothing else is said
    static constexpr int WAR_SIZE = 240;
    static constexpr int BASE = 120;  ///< side of the offline map, and the smallest there is

    /// Version 2 is the map of three rings. Version 1 is the old map of rivers and ridges, which has a side
    /// of `BASE` or `SIZE`. Version 0 stands for the one in the tables, a side below `BASE` for `SIZE`. The
    /// first offline games had no ridges.
    Kingdom(std::int64_t seed, int size, int map_v, bool has_ridges = true);
    /// A land made by hand.
    explicit Kingdom(Terrain terrain);
    Kingdom(const Kingdom&) = delete;
    Kingdom& operator=(const Kingdom&) = delete;

    std::int64_t seed() const { return seed_; }
    int size() const { return terrain_.size(); }  ///< its side in cells
    int map_v() const { return map_v_; }
    Vec2 center() const { return Vec2{0.5, 0.5} * size(); }
    int fog_chunk() const;  ///< side of a piece of fog, in cells

    const Terrain& terrain() const { return terrain_; }

    /// Where the land is open. It is made when first asked for, which takes a while. Null where no forest
    /// grows, and while the server's copy is on its way.
    const FieldMask* forest() const;
    /// From now on the server's copy is on its way, unless there is a forest already.
    void await_forest();
    /// Takes the server's copy. One that is damaged or belongs to another map is refused; what was there
    /// stays, and what is still missing will be made here.
    bool adopt_forest(const FieldMaskPack& pack);
    /// Grows whenever `forest` will answer something else.
    std::uint64_t forest_version() const { return forest_version_; }

    MapObjects objects;
    bool test_open = false;  ///< every gate lets everybody through, to try things out

  private:
    const std::int64_t seed_;
    const int map_v_;
    const Terrain terrain_;
    mutable std::optional<FieldMask> forest_;
    mutable bool is_forest_known_ = false;  ///< also that there is none
    std::uint64_t forest_version_ = 0;
};
