#pragma once

#include "effects/figures.h"
#include "mapview/tree_cover.h"

/// After a fight in the open an army goes on as the soldiers who were seen there. They close their ranks, and
/// grow fewer with what is left of it.
class FieldSoldiers {
  public:
    FieldSoldiers() = default;
    /// As they stand around their middle in a moment of the fight.
    FieldSoldiers(std::vector<BattleFigure> figures, Vec2 middle, double n0, double n, double t);

    /// Around the origin. `walks_to` is -1 for the left, 1 for the right and 0 for who stands.
    void draw(Item& item, double n, int walks_to, const Colour& tint, double t);

    /// What the last drawing covers of each of them, and where he stands.
    const std::vector<TreeCover::Body>& bodies() const { return drawn_; }

    /// The number over them, which runs from the one on their bar in the fight to the army's own.
    double shown_number(double n, double t) const;
    /// How many a new fight shows of them; 0 for as many as usual.
    int count() const { return seen_ < 0 ? 0 : math::clamp(math::to_int(math::round(seen_)), 3, 14); }

  private:
    std::vector<BattleFigure> figures_;  ///< the middle ones first
    std::vector<TreeCover::Body> drawn_;
    double n0_ = 1, on_bar_ = 0, since_ = 0;
    double seen_ = -1, seen_at_ = 0;  ///< how many of them, and when
};
