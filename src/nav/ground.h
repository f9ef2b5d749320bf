#pragma once

#include <unordered_map>

#include "kingdom/kingdom.h"
#include "kingdom/point_grid.h"
#include "nav/decks.h"

/// Something on the map that stands in the way of armies on foot.
struct Obstacle {
    Id id;
    ObjectKind kind = ObjectKind::camp;
    Cell cell;

    friend bool operator==(const Obstacle&, const Obstacle&) = default;
};

/// Which cells of a kingdom are closed: by water and rock, by forest, and by what stands there. They follow
/// from the map as it is, not from how it came to be so.
class Ground {
  public:
    explicit Ground(const Kingdom& kingdom);

    int side() const { return terrain_.side(); }
    const Water& water() const { return kingdom_.terrain().water(); }
    const Decks& decks() const { return decks_; }
    /// What is closed even if nothing stands on the map.
    const Cells& terrain() const { return terrain_; }

    bool has_forest() const { return has_forest_; }
    bool in_forest(Vec2 p) const {
        return has_forest_ && !kingdom_.forest()->is_field(p) &&
               !kingdom_.forest()->is_field(p + Vec2{0.5, 0.5});
    }
    /// Whether forest grows on the straight way, apart from its ends.
    bool forest_between(Vec2 a, Vec2 b) const;

    struct News {
        std::vector<Obstacle> obstacles;  ///< that have come to stand in the way
        std::vector<CellBox> changed;     ///< where cells may have closed or opened
        int cut_off = 0;                  ///< decks whose approaches had to be cleared
    };
    /// Takes in what has happened on the map up to that second of its clock. On a player's device his own
    /// city may be missing among the objects; it stands there all the same. The first look can be taken in
    /// parts, of so many objects each.
    News follow(std::int64_t now, std::optional<Vec2> home,
                std::size_t most = std::numeric_limits<std::size_t>::max());
    /// Whether all objects have been looked at once.
    bool is_complete() const { return is_complete_; }

    /// Obstacles at whose feet a point lies.
    std::vector<Id> ids_at(Vec2 p) const;
    /// Only those who close the cell there.
    std::vector<Id> ids_over(Vec2 p) const;
    /// Those whose radius, wider by `gap`, reaches a point.
    std::vector<Id> ids_near(Vec2 p, double gap) const;

    /// The obstacle of that id, or null.
    const Obstacle* find(Id id) const;
    /// All cells that it closes lie in here.
    CellBox area_of(const Obstacle& obstacle) const;
    /// Closes what obstacles cover in an area, apart from some of them, and opens the rest as far as
    /// `terrain` allows.
    void mark(Cells& cells, const Cells& terrain, const CellBox& area,
              std::span<const Id> without = {}) const;

  private:
    /// What an obstacle of one kind covers, around its cell.
    struct Footprint {
        struct Row {
            int y = 0, from = 0, to = 0;
        };
        std::vector<Row> rows;
        int reach = 0;
    };
    static Footprint footprint_of(ObjectKind kind);
    const Footprint& footprint(ObjectKind kind) const { return footprints_[static_cast<std::size_t>(kind)]; }
    bool closes(const Obstacle& obstacle, Cell cell) const;

    /// Learns which objects may have changed.
    void hear(std::int64_t now);
    std::optional<Obstacle> obstacle_now(Id id, std::optional<Vec2> home) const;
    void add_objects(Cells& cells, const CellBox& area, std::span<const Id> without) const;
    /// Objects may stand before a deck, but not cut it off: then its approach stays open.
    void clear_approaches(News& news);
    void tell_who_is_on(const Deck& deck) const;
    bool is_cut_off(const Deck& deck, const CellBox& window) const;

    const Kingdom& kingdom_;
    bool has_forest_ = false;
    Cells terrain_;
    Decks decks_;
    std::vector<Footprint> footprints_;  ///< by kind
    int widest_ = 0;

    std::unordered_map<Id, Obstacle> obstacles_;
    PointGrid<Obstacle> places_;
    std::vector<bool> kept_free_;  ///< for each deck, whether no object closes its approach
    std::uint64_t change_ = 0;     ///< place in the list of changes
    static constexpr std::int64_t NEVER = std::numeric_limits<std::int64_t>::min();
    std::int64_t now_ = NEVER;
    std::vector<Id> news_;  ///< objects still to be looked at
    bool is_complete_ = false;
};
