#pragma once

#include "battle/state.h"
#include "game/march/march.h"
#include "game/march/sides.h"

// The fight of a march on the map. It runs on with the game's seconds, and is kept with the march.

/// What follows when the march wins.
enum class AfterFight : std::uint8_t { camp, home, gather, encounter, field };
template <>
inline constexpr auto names_of<AfterFight> = std::array{"camp", "return", "gather", "encounter", "field"};

/// The order that an encounter on the way has interrupted.
struct InterruptedOrder {
    MarchTarget target;
    MarchKind kind{};
    Vec2 to;

    static constexpr Fields fields{field("target", &InterruptedOrder::target),
                                   field("kind", &InterruptedOrder::kind),
                                   field("to", &InterruptedOrder::to)};
};

/// An ally's march that helps in a battle between two marches.
struct FieldHelper {
    Id uid, march;
    SideKey side{};
    int squad = 0;
    Vec2 dir;

    static constexpr Fields fields{field("uid", &FieldHelper::uid), field("mid", &FieldHelper::march),
                                   field("side", &FieldHelper::side), field("sq", &FieldHelper::squad),
                                   field("dir", &FieldHelper::dir)};
};

/// What ties the two leaders of a battle in the field to each other. The attacker's march keeps the battle
/// and its helpers.
struct FieldBattle {
    Id id;
    SideKey side{};
    Id uid, march;  ///< the other leader
    std::vector<FieldHelper> joined;

    static constexpr Fields fields{field("id", &FieldBattle::id), field("side", &FieldBattle::side),
                                   field("uid", &FieldBattle::uid), field("mid", &FieldBattle::march),
                                   field("joined", &FieldBattle::joined, omit_empty)};
};

struct Fight {
    BattleState state;  ///< side "a" is the player's march with all that joined it; played when somebody asks
    std::int64_t start = 0;
    std::int64_t end = 0;  ///< when it will be over, unless somebody joins or leaves
    MarchTarget target;
    AfterFight after = AfterFight::home;
    EnemyInfo enemy;
    Vec2 pos;  ///< its centre, where the enemy stands
    std::vector<FightSlot> slots;
    double ring = 2.7;       ///< how far from the centre the squads stand
    bool compact = false;    ///< they stand closer, since a city is near
    std::vector<Id> joined;  ///< the player's marches that came to help, in their order
    std::optional<InterruptedOrder> resume;
    double hp0 = 0;  ///< a behemoth's health when the fight began
    std::optional<FieldBattle> field_battle;

    /// A stored battle that cannot be played on is left out, and only it.
    bool read_json(json::Reader& in);

    static constexpr Fields fields{field("st", &Fight::state),
                                   field("start", &Fight::start),
                                   field("end", &Fight::end),
                                   field("target", &Fight::target),
                                   field("after", &Fight::after),
                                   field("enemy", &Fight::enemy),
                                   field("pos", &Fight::pos),
                                   field("slots", &Fight::slots),
                                   field("ring", &Fight::ring),
                                   field("compact", &Fight::compact, omit_empty),
                                   field("joined", &Fight::joined, omit_empty),
                                   field("resume", &Fight::resume),
                                   field("hp0", &Fight::hp0, omit_empty),
                                   field("field", &Fight::field_battle)};
};

extern template void json::write(json::Writer&, const Fight&);
