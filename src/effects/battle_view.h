#pragma once

#include <cmath>
#include <string>

#include "battle/replay.h"
#include "engine/colour.h"
#include "engine/texture.h"
#include "game/march/sides.h"

/// A battle as it is drawn: some squads stand around a target, and fight it. The same record serves a fight
/// that still runs, the replay of a report, and what the kingdom tells of others.
///
/// It refers to the battle's frames, events and names and copies none of them: they must live until it is
/// drawn. Whoever keeps it from frame to frame sets only `sec`, and the frames when they have grown.
struct BattleView {
    struct Group {
        std::optional<TroopType> type;  ///< none: a boss
        double n0 = 0;                  ///< when it came
        int squad = 0;
    };
    struct Leader {
        HeroId id;
        std::string_view name;
        int level = 0;
        int squad = 0;
        bool second = false;
    };

    std::span<const BattleFrame> frames;
    std::span<const BattleEvent> events;
    /// The side of these frames and events that stands outside: "a" attacks what lies in the middle, "b" when
    /// the reader's own city is there. It is all that has to be said to exchange the sides.
    SideKey outer = SideKey::a;
    double sec = 0;  ///< of the battle, between its frames

    // Below, "a" is the outer side and "b" the one in the middle, whoever they are in the frames.

    std::vector<Group> ga, gb;
    std::vector<Leader> heroes_a, heroes_b;
    EnemyInfo enemy;
    std::vector<Vec2> units;  ///< places of the battle's units, in cells from its centre

    bool over = false;
    bool win = false;  ///< the player has won
    BattleEnd why = BattleEnd::none;

    bool mine_outer = true;
    std::optional<Colour> col_out, col_in;  ///< by default those of the player and his enemy
    Race race_outer = Race::humans, race_center = Race::orcs;
    Colour tint_center;
    std::string name_a;  ///< over every bar outside; by default each squad has its hero's
    std::string name_b;
    int lv_b = 0;
    Texture face_b;

    std::span<const FightSlot> slots;  ///< on which sides the squads stand
    double ring = 2.7;                 ///< how far from the centre, in cells
    double tile = 48;                  ///< map pixels for a cell
    double size = 150;                 ///< of the target's picture
    bool compact = false;              ///< a city is near
    int cap_out = 14;                  ///< most figures of an outer squad

    Texture wall_tex;  ///< of the city under attack; the squads stand at its wall
    Rect wall_rect;    ///< what it covers around the centre

    // Only for fights between armies in the field, which have no centre.

    Race race_a = Race::humans, race_b = Race::orcs;
    std::optional<Colour> col_a, col_b;

    /// Of any list of a battle's groups. An army of several players stands together `as_one` squad.
    template <class List>
    static void take_groups(std::vector<Group>& to, const List& groups, bool as_one = false) {
        to.clear();
        for (const auto& group : groups)
            to.push_back({group.key ? std::optional(group.key->type) : std::nullopt,
                          static_cast<double>(group.initial), as_one ? 0 : group.squad});
    }
    template <class List>
    static void take_heroes(std::vector<Leader>& to, const List& heroes) {
        to.clear();
        for (const auto& hero : heroes)
            to.push_back({hero.id, hero.name, hero.level, hero.squad, hero.second});
    }
    template <class List>
    void take_units(const List& all) {
        units.clear();
        for (const auto& unit : all) units.push_back(unit.pos);
    }
};
