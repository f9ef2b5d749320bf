#pragma once

#include <span>
#include <vector>

#include "content/kinds.h"
#include "engine/item.h"

/// One of the few soldiers who stand for a whole army. `i` tells him from the others: by it he moves in his
/// own time.
struct BattleFigure {
    enum class Lane : std::uint8_t { melee, back, fly };

    Vec2 p;       ///< where his picture stands: above the ground when he flies
    Vec2 ground;  ///< below him
    TroopType type = TroopType::infantry;
    int i = 0;
    Vec2 fwd{1, 0};  ///< where he looks
    Lane lane = Lane::melee;
    Race race = Race::humans;
    Colour tint;
    Vec2 tgt;  ///< whom he strikes
    double sc = 1;
    bool behind = false;  ///< a wall hides him

    static constexpr double FIG = 65;     ///< size of his picture
    static constexpr double HEAD = 0.72;  ///< part of it above `p`

    Rect box() const { return Rect::sized(p.x - FIG / 2, p.y - HEAD * FIG, FIG, FIG); }
};

/// Soldiers of one kind for whom figures stand.
struct FigureGroup {
    TroopType type = TroopType::infantry;
    double n = 0, n0 = 0;
};

struct Cluster {
    Vec2 c;        ///< its middle
    Vec2 fwd;      ///< where it looks
    int seed = 0;  ///< of its figures' numbers
    int cap = 14;  ///< most figures
    double spread = 1;
    bool exact = false;  ///< as many as `cap`; else fewer, the more soldiers have fallen
    int per_row = 5;
    bool fit = false;  ///< shorter rows for few figures
};
/// Those who fight hand to hand stand in front, then who shoots, and who flies above them. Adds them to
/// `figures`.
void add_cluster(std::vector<BattleFigure>& figures, std::span<const FigureGroup> groups,
                 const Cluster& cluster);

enum FigurePart : std::uint8_t { FIGURE_SHADOW = 1, FIGURE_PICTURE = 2, FIGURE_STROKES = 4, FIGURE_ALL = 7 };

/// `t` is the clock by which he moves.
void draw_figure(Item& item, const BattleFigure& figure, double t, bool fighting, int parts = FIGURE_ALL);

/// Arrows, spells and stones on their way.
void draw_shots(Item& item, std::span<const BattleFigure> figures, double t);

/// Reads and prepares what figures are drawn with: one picture for each call. False when there is no more.
bool prepare_figures();
