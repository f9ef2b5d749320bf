#pragma once

#include "battle/replay.h"
#include "game/map_name.h"
#include "game/march/march.h"
#include "game/march/sides.h"

struct GameState;

// What a player sees of others' armies. The kingdom's server tells it; offline there is none.

/// An army on the map that is not the player's own.
struct OtherMarch {
    MapName map = MapName::home;
    Id uid;    ///< its owner; "ai_" and a city for a computer's raid
    Id owner;  ///< the player whom a raid attacks
    bool ai = false;
    bool war_ai = false;  ///< marches for a kingdom of the war
    Id id;
    MarchKind kind = MarchKind::attack;
    MarchPhase phase = MarchPhase::out;
    Race race = Race::none;
    std::string name, hero;
    Id alliance;
    std::string tag;
    std::int64_t shield_until = 0;
    std::int64_t count = 0;  ///< its soldiers
    int squads = 0;          ///< of an army of several players
    MarchTarget target;
    Vec2 from, to;
    std::vector<Vec2> path;
    std::int64_t start = 0, arrive = 0;
    std::vector<Vec2> back_path;
    std::int64_t back_start = 0, back_end = 0;

    static constexpr Fields fields{field("map", &OtherMarch::map),
                                   field("uid", &OtherMarch::uid),
                                   field("owner", &OtherMarch::owner, omit_empty),
                                   field("ai", &OtherMarch::ai, omit_empty),
                                   field("war", &OtherMarch::war_ai, omit_empty),
                                   field("id", &OtherMarch::id),
                                   field("kind", &OtherMarch::kind),
                                   field("phase", &OtherMarch::phase),
                                   field("race", &OtherMarch::race),
                                   field("name", &OtherMarch::name),
                                   field("hero", &OtherMarch::hero, omit_empty),
                                   field("aid", &OtherMarch::alliance, omit_empty),
                                   field("tag", &OtherMarch::tag, omit_empty),
                                   field("shield_until", &OtherMarch::shield_until, omit_empty),
                                   field("n", &OtherMarch::count),
                                   field("rm", &OtherMarch::squads, omit_empty),
                                   field("target", &OtherMarch::target),
                                   field("from", &OtherMarch::from),
                                   field("to", &OtherMarch::to),
                                   field("path", &OtherMarch::path, omit_empty),
                                   field("start", &OtherMarch::start),
                                   field("arrive", &OtherMarch::arrive),
                                   field("back_path", &OtherMarch::back_path, omit_empty),
                                   field("back_start", &OtherMarch::back_start, omit_empty),
                                   field("back_end", &OtherMarch::back_end, omit_empty)};
};

/// Another player's march in the field, as a target.
struct FieldMarch {
    MarchTarget id;
    std::string name, tag;
    Id alliance;
    Race race = Race::humans;
    std::int64_t n = 0;
    std::string hero;
    MarchPhase phase = MarchPhase::out;
    Id works_at;  ///< the object that it gathers or searches
    Vec2 pos;
    std::int64_t shield_until = 0;
    bool alive = false;  ///< it can be fought
};

/// The way of another player's army on the leg that it walks, and how far along it is, in cells. The server
/// alone knows where that army walks faster.
struct OtherLeg {
    std::vector<Vec2> way;
    double walked = 0;
};

namespace rules {

OtherLeg leg_of(const OtherMarch& march, double at);
Vec2 place_of(const OtherMarch& march, double at);

/// A march of a player as others see it.
OtherMarch seen_by_others(const GameState& owner, const March& march);
/// The same as a target, where it is now.
FieldMarch field_view(const OtherMarch& march, Vec2 pos);

}  // namespace rules

/// A fight of others, to be drawn on the map. Side "a" marches, side "b" is its enemy.
struct FightView : Replay {
    Id uid;
    std::string name, tag;
    Id alliance;
    Race race = Race::none;
    EnemyInfo enemy;
    Vec2 pos;
    std::vector<FightSlot> slots;
    double ring = 2.7;
    std::vector<HeroStats> heroes_a, heroes_b;
    double start = 0;         ///< the server's time of frame 0
    bool live = false;        ///< its frames still grow
    std::vector<Id> marches;  ///< of side "a"
    MarchTarget target;
    bool in_field = false;                  ///< between marches
    bool army = false;                      ///< of several players
    std::vector<std::string> army_marches;  ///< all who take part: "u77:m5"
    std::optional<SideKey> outer;           ///< "b": the attacker stands around a city
    bool wall = false;
    bool win = false;  ///< the city held

    static constexpr Fields fields{field("uid", &FightView::uid),
                                   field("name", &FightView::name),
                                   field("tag", &FightView::tag, omit_empty),
                                   field("aid", &FightView::alliance, omit_empty),
                                   field("race", &FightView::race),
                                   field("enemy", &FightView::enemy),
                                   field("pos", &FightView::pos),
                                   field("slots", &FightView::slots),
                                   field("ring", &FightView::ring),
                                   field("ga", &FightView::groups_a, all_or_nothing),
                                   field("gb", &FightView::groups_b, all_or_nothing),
                                   field("frames", &FightView::frames),
                                   field("events", &FightView::events, omit_empty),
                                   field("ca", &FightView::heroes_a, omit_empty),
                                   field("cb", &FightView::heroes_b, omit_empty),
                                   field("t0", &FightView::start),
                                   field("live", &FightView::live, omit_empty),
                                   field("mids", &FightView::marches, omit_empty),
                                   field("target_id", &FightView::target),
                                   field("field", &FightView::in_field, omit_empty),
                                   field("army", &FightView::army, omit_empty),
                                   field("umids", &FightView::army_marches, omit_empty),
                                   field("outer", &FightView::outer),
                                   field("wall", &FightView::wall, omit_empty),
                                   field("win", &FightView::win, omit_empty)};
};
