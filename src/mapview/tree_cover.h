#pragma once

#include <optional>
#include <span>
#include <vector>

#include "effects/figures.h"
#include "engine/item.h"
#include "mapview/land_paint.h"

/// Trees and rocks of the painted ground belong to it, and so they lie below everything. What of them stands
/// before somebody is drawn once more above him.
class TreeCover {
  public:
    /// What may be seen of somebody, and where he stands. All is in map pixels.
    struct Body {
        Rect area;
        double foot = 0;
        bool operator==(const Body&) const = default;
    };

    TreeCover(const MapLand& land, const LandPaint& paint, MapTrials& trials)
        : tile_(land.tile), paint_(paint), trials_(trials) {}

    /// From afar the ground has no single trees.
    bool is_seen() const { return paint_.set() && !paint_.window().empty() && trials_.has_tree_cover; }

    struct Drawn {
        int pieces = 0;
        bool is_whole = true;  ///< nothing of it has still to come
    };
    /// Draws what covers them into an item that lies in map pixels, too, and has nothing else in it.
    Drawn draw(Item& item, std::span<const Body> bodies) const;
    /// So many pieces are seen in this frame.
    void count(int pieces) const { trials_.cover_pieces += pieces; }

    /// That of the ground's own trees.
    void set_look(const Material& material) { current_ = material; }
    const Material& look() const { return current_; }

  private:
    const double tile_;
    const LandPaint& paint_;
    MapTrials& trials_;
    Material current_;
};

/// The soldiers of one side of a fight in the open. They stand as one, where their first row does: what is
/// among them covers none.
void add_bodies(std::vector<TreeCover::Body>& bodies, std::span<const BattleFigure> soldiers);

/// The trees before those who stand together in a layer that is sorted by y.
class TreesBefore {
  public:
    /// `foot` is where they stand among the others of that layer.
    void draw(const TreeCover& trees, Item& layer, double foot, std::vector<TreeCover::Body> bodies);
    void clear();

  private:
    Item item_, cover_{&item_};
    Item* layer_ = nullptr;
    std::vector<TreeCover::Body> drawn_;  ///< for whom; nobody while some pictures have to come
    int pieces_ = 0;
};
