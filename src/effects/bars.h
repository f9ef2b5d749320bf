#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/item.h"

/// How many soldiers a squad or an army has left, with the hero who leads it. It hangs from the middle of its
/// upper edge, and is as large on the screen at every zoom.
struct BattleBar {
    static constexpr double BAR_W = 104, BAR_LINE = 14;
    static constexpr double BAR_H = 54;  ///< with the name above and the rage below

    Vec2 home;     ///< where it belongs
    double k = 1;  ///< its scale: map pixels for one of the screen
    double width = BAR_W;
    double n = 0, n0 = 0;
    Colour colour;
    Texture face;  ///< absent: none
    int level = 0;
    std::optional<double> rage;  ///< of the hero, from 0 to 1

    struct Name {
        std::string text;
        double size = 16, width = 0;
    };
    Name name;

    // Where it has found room.

    Vec2 at;
    bool is_under_hud = false;
    std::vector<Vec2> link;  ///< leads home when that is far
    double alpha = 1;        ///< it fades once nobody is left

    bool has_face() const { return face.state() != Texture::State::ABSENT; }
    /// What it covers when it hangs from `p`, without and with a name that is longer.
    static Rect box(Vec2 p, double k, double width = BAR_W);
    Rect box_at(Vec2 p) const;
    /// Its line, where the count stands.
    Rect line_at(Vec2 p) const;
};

/// A name as it fits over a bar; without a face the level follows it.
BattleBar::Name bar_name(std::string_view name, int level, double bar_width, bool has_face);

/// `t` is a clock, by which full rage flashes.
void draw_bar(Item& item, const BattleBar& bar, double t);
void draw_bar_link(Item& item, const BattleBar& bar);
