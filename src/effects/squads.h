#pragma once

#include "effects/battle_view.h"
#include "effects/figures.h"

/// Where a squad stands around its target.
struct BattleSquad {
    int sq = 0;
    Vec2 dir;  ///< from the target towards it
    Vec2 place;
    Vec2 blow;                    ///< where it strikes
    Vec2 middle;                  ///< between the two
    std::optional<Vec2> at_wall;  ///< where it touches the wall of a city
    std::vector<int> groups;      ///< their places in the view
    Vec2 bar_shift;               ///< from where its bar would hang to where it hangs at a wall

    /// Where its bar hangs; `px` is a pixel of the screen.
    Vec2 top(double px) const { return place + bar_shift - Vec2{0, 1.15 * BattleFigure::FIG + 30 * px}; }
};

/// Those of the outer side, in the order of their groups. They stand around the target's centre `T`, or at
/// its wall; `px` is a pixel of the screen.
std::vector<BattleSquad> squads_of(const BattleView& view, Vec2 T, double px);

/// Bands and armies show soldiers of their own, others a picture.
constexpr bool foe_figs(ObjectKind kind) { return kind == ObjectKind::roam || kind == ObjectKind::march; }

/// The squad that a hero leads: the one of that name or id; without him the first. Null without squads.
const BattleSquad* squad_of(std::span<const BattleSquad> squads, std::span<const BattleView::Leader> heroes,
                            std::string_view who, Id hid);

/// Two frames of a battle, and how far it has come from one to the next: all counts lie between them.
class BattleMoment {
  public:
    /// The view has frames.
    explicit BattleMoment(const BattleView& view);

    double total(SideKey side) const;
    double count(SideKey side, int group) const;
    /// From 0 to 1; nothing where frames don't tell it.
    std::optional<double> rage(SideKey side, int hero) const;

    int second() const { return first_; }

  private:
    const BattleView& view_;
    int first_;
    double passed_;
    const BattleFrame &now_, &next_;
};

// A frame's lists by the sides of the view.

double total_of(const BattleView& view, const BattleFrame& frame, SideKey side);
double count_of(const BattleView& view, const BattleFrame& frame, SideKey side, int group);
const BattleExtras& extras_of(const BattleView& view, const BattleFrame& frame, SideKey side);
constexpr SideKey side_of(const BattleView& view, const BattleEvent& event) {
    return view.outer == SideKey::a ? event.side : other(event.side);
}
