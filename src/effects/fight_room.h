#pragma once

#include <limits>

#include "effects/bars.h"
#include "effects/frame_places.h"

/// Where the bar of a target belongs that would hang at `top`, over a picture of that size: beside the bars
/// of the squads around it. `px` is a pixel of the screen.
Vec2 top_clear(Vec2 top, std::span<const Vec2> bars, double px, double size);

/// Finds room for what is written over battles: off the levels on the map, out from under the HUD, and off
/// what earlier battles of the frame have written. What it finds is the same in every frame as long as
/// the camera stands still and nothing comes or goes.
class FightRoom {
  public:
    FightRoom(FramePlaces& places, double zoom);

    const double px;  ///< map pixels for one of the screen

    /// Gives a bar its place, which then is taken, and the line that leads home from there.
    void place(BattleBar& bar);
    /// Lowers two bars together until the HUD covers neither.
    void lower(BattleBar& a, BattleBar& b) const;

    /// Moves a number that belongs to something at the height `anchor`: up, or down where the HUD is, until
    /// it covers no bar and no other number.
    Rect clear_text(Rect text, double anchor) const;
    /// The same for numbers beside a bar, which move away from it: to the left with `way` -1.
    Rect clear_column(Rect column, double way, double anchor) const;
    /// The same for what a hero does; it also moves off all numbers.
    Rect clear_skill(Rect skill, double gap, double anchor) const;

    /// The same for a battle's result, which moves up, off the results of others, bars, and the map's names.
    Rect clear_plate(Rect plate) const;

    std::span<const FramePlaces::Taken> fights() const { return places_.fights(); }
    void take(const Rect& area, FramePlaces::Kind kind) { places_.take(area, kind); }

  private:
    static constexpr double NONE = std::numeric_limits<double>::infinity();

    struct Search;
    Vec2 clear_of_badges(const BattleBar& bar, Vec2 p, double min_top = -NONE) const;
    Vec2 stacked(const BattleBar& bar, Vec2 p, bool upward) const;
    Vec2 under_hud(const BattleBar& bar, Vec2 p) const;
    bool side_free(Rect box, double k) const;
    std::vector<Vec2> link(const BattleBar& bar) const;
    const Rect* hit(std::span<const Vec2> path) const;
    bool is_below_hud(double y) const { return y >= hud_lim_; }
    /// A bar or number that an area covers.
    const FramePlaces::Taken* covered(const Rect& area, int kinds) const;

    FramePlaces& places_;
    std::vector<Rect> badges_, bars_;
    double hud_y_ = -NONE;    ///< lower edge of the HUD
    double hud_lim_ = -NONE;  ///< what lies above it is not seen, and left alone
    double left_ = -NONE, right_ = NONE;
};
