#pragma once

#include "base/geometry.h"
#include "content/ids.h"
#include "content/kinds.h"

// What a running fight, its report and others' view of it have in common.

/// Where a squad stands around the enemy.
struct FightSlot {
    int squad = 0;
    Id march;  ///< none for the second and later squads of one march
    Vec2 dir;  ///< of length 1, from the centre

    static constexpr Fields fields{field("sq", &FightSlot::squad),
                                   field("mid", &FightSlot::march, omit_empty),
                                   field("dir", &FightSlot::dir)};
};

/// Whether a camp or band is one of the undead. Its name tells: reports and others' fights have nothing else.
bool is_undead(std::string_view name);

/// Whom the player fights.
struct EnemyInfo {
    ObjectKind kind = ObjectKind::camp;
    Id sub;
    std::string name;
    int level = 0;
    Race race = Race::none;
    std::string commander;  ///< what its leader is called
    Id alliance;
    std::string tag;

    static constexpr Fields fields{field("kind", &EnemyInfo::kind),
                                   field("sub", &EnemyInfo::sub, omit_empty),
                                   field("name", &EnemyInfo::name),
                                   field("level", &EnemyInfo::level, omit_empty),
                                   field("race", &EnemyInfo::race, omit_empty),
                                   field("commander", &EnemyInfo::commander, omit_empty),
                                   field("aid", &EnemyInfo::alliance, omit_empty),
                                   field("tag", &EnemyInfo::tag, omit_empty)};
};
