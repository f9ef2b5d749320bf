#pragma once

#include "content/data.h"
#include "kingdom/field_mask.h"
#include "kingdom/terrain.h"

/// What is counted in an area: four kinds of objects, and camps for rallies apart from the others.
enum class SpawnKey : std::uint8_t { camp, node, mana, ruins, rally };
template <>
inline constexpr auto names_of<SpawnKey> = std::array{"camp", "node", "mana", "ruins", "rally"};
inline constexpr std::array SPAWN_KEYS{SpawnKey::camp, SpawnKey::node, SpawnKey::mana, SpawnKey::ruins,
                                       SpawnKey::rally};

/// A part of a ring map in which a number of objects is kept up: the land of a race in ring I or II, such as
/// "1:elves", or a quarter of ring III, "3:q2".
struct SpawnArea {
    /// Open land in a square of the map. Each point stands for those around it.
    struct Square {
        Vec2 place;  ///< its column and row among the map's squares
        std::vector<Vec2> points;
    };

    Id id;
    Zone zone = RING_I;
    std::vector<Square> squares;  ///< row by row
    int points = 0;               ///< of all squares

    int quota(SpawnKey key) const;
};

/// All areas of a map. Without a forest all land is open.
class Areas {
  public:
    Areas(const Terrain& terrain, const FieldMask* forest);

    const std::vector<SpawnArea>& all() const { return areas_; }
    /// Places in `all`.
    std::optional<std::size_t> find(Id area) const;
    std::optional<std::size_t> area_of(Vec2 p) const;

    /// Places in the `squares` of an area: that of a square of the map, and that in which a point lies.
    std::optional<std::size_t> find_square(std::size_t area, Vec2 place) const;
    std::optional<std::size_t> square_of(std::size_t area, Vec2 p) const;

  private:
    void add_point(Vec2 p, const FieldMask* forest);

    const Terrain& terrain_;
    std::vector<SpawnArea> areas_;
};
