#pragma once

#include "effects/battle_text.h"
#include "effects/fight_room.h"
#include "effects/skill_callout.h"
#include "effects/squads.h"

inline constexpr Colour HEAL_GREEN = Colour::hex("8dff9a");

/// What is written over one battle. It is told from the battle alone; then all battles of a frame find places
/// for it together: first their bars, then numbers, then what their heroes do.
struct BattleSigns {
    /// A point that may go along with a bar.
    struct Anchor {
        int bar = -1;
        Vec2 p;  ///< from that bar, or without one on the map
    };
    /// What a second has cost a side, or brought back.
    struct Loss {
        int bar = 0;
        double dx = 0;  ///< beside the bar's middle, in pixels
        double v = 0;   ///< below 0: soldiers came back
        double age = 0;
        bool own = false;  ///< the player's
    };
    struct Crit {
        int bar = 0;
        int kills = 0;  ///< without any it is only named
        double age = 0;
        bool own = false;
    };
    /// What was held off, and what fire has cost.
    struct Column {
        Anchor from;
        double way = -1;  ///< beside which it may move: left or right
        double shield = 0, burn = 0;
        double age = 0;
    };
    /// A hero's deed, with his face.
    struct Skill {
        Anchor from;
        double up = 0;  ///< above it, in pixels
        Texture face;
        std::string text, number;
        Colour colour;
        bool heals = false;
        double age = 0;
    };
    /// What an area skill has done to one unit.
    struct Hit {
        Vec2 p;
        double age = 0;
        std::string number;
        Colour colour;
    };
    struct Plate {
        Anchor from;
        std::string text;
        bool won = false;
    };

    std::vector<BattleBar> bars;
    /// The last bar hangs over a target with a picture of that size, and keeps beside the others.
    std::optional<double> target_size;
    bool in_field = false;  ///< two bars, which keep beside each other
    std::vector<Loss> losses;
    std::vector<Crit> crits;
    std::vector<Column> columns;
    std::vector<Skill> skills;
    std::vector<Hit> hits;
    std::optional<Plate> plate;
};

// The colours of the two sides around a target.
Colour outer_colour(const BattleView& view);
Colour centre_colour(const BattleView& view);
Colour field_colour(const BattleView& view, SideKey side);
/// Of what a hero does for the player or against him.
Colour deed_colour(const BattleEvent& event, bool own);

/// Around a target at `T`, whose squads already stand.
BattleSigns signs_of(const BattleView& view, const BattleMoment& moment, Vec2 T,
                     std::span<const BattleSquad> squads, double px);
/// Between two armies in the field, which stand around `centres`.
BattleSigns field_signs_of(const BattleView& view, const BattleMoment& moment, std::array<Vec2, 2> centres,
                           double px);

/// The written things of a frame in their places.
struct PlacedSigns {
    struct Text {
        std::string text;
        Vec2 at;  ///< the middle of its baseline
        double size = 0;
        Colour colour;
        double k = 1;  ///< of its outline
        Rect area() const { return TextSize(text, size).at(at); }
    };
    struct Glow {
        Rect area;
        Colour colour;
    };
    struct Flame {
        Vec2 c;
        double height = 0;
        float alpha = 1;
    };
    struct Plate {
        Rect area;
        std::string text;
        double size = 0;
        bool won = false;
    };
    std::vector<BattleBar> bars;
    std::vector<Glow> glows;
    std::vector<Flame> flames;
    std::vector<Text> texts;
    std::vector<SkillCallout> callouts;
    std::vector<Plate> plates;
};
PlacedSigns place_signs(std::span<const BattleSigns> battles, FightRoom& room, bool fx_low);

void draw_signs(Item& item, const PlacedSigns& signs, double t, double px);
