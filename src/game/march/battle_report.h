/*
 * Describes a finished battle as plain data that can be saved, sent as JSON and shown later.
 * `BattleReport` is the root and holds rows for troops, commanders and allies, along with
 * statistics, the replay and the place of the fight. Each type carries its own list of members for
 * JSON beside its data, so a new member has to be added in both places to be kept. Sides are told
 * from the player's view: `me` is his side, `enemy` the other, also when he was the one attacked.
 */
#pragma once

#include "battle/replay.h"
#include "game/march/report.h"
#include "game/march/sides.h"

// What a report tells of a battle. "Own" is the player's side, whichever he fought on.

/// How soldiers of one kind fared.
struct TroopRow {
    // Kind of soldier, also used to look up the player's lightly wounded in `Report::light`, which
    // has no place in his rows.
    Troop key;
    // Number at the start of the battle. Shares of survivors and the strength of the whole army
    // are worked out from it.
    int initial = 0;
    int light = 0;  ///< of the enemy only; the player's own stand in `Report::light`
    int wounded = 0, dead = 0;
    // Still in the ranks at the end. The lightly wounded are not in it: the advice on a defeat
    // adds them on top to get the number shown as remaining.
    int left = 0;

    // The quoted names are the ones in the JSON and may differ from the members, as "n0" does. A
    // member can be renamed freely, but a changed quoted name no longer matches reports already
    // saved.
    static constexpr Fields fields{field("key", &TroopRow::key),
                                   field("n0", &TroopRow::initial),
                                   field("light", &TroopRow::light, omit_empty),
                                   field("wounded", &TroopRow::wounded, omit_empty),
                                   field("dead", &TroopRow::dead, omit_empty),
                                   field("left", &TroopRow::left, omit_empty)};
};

// A hero as he was in the battle, with the level gained there beside what `HeroStats` holds.
struct CommanderRow : HeroStats {
    int level_to = 0;  ///< the level that this fight brought; 0: none

    // Inherited members are named here one by one, so something added to `HeroStats` does not get
    // into a report until it is listed too.
    static constexpr Fields fields{field("id", &CommanderRow::id, omit_empty),
                                   field("name", &CommanderRow::name),
                                   field("level", &CommanderRow::level),
                                   field("second", &CommanderRow::second, omit_empty),
                                   field("squad", &CommanderRow::squad, omit_empty),
                                   field("level_to", &CommanderRow::level_to, omit_empty)};
};

// Health of a behemoth around one fight. It may have been hurt before: with `max` 1000, `hp0` 900
// and `hp1` 650, this fight took 250 and earlier ones 100.
struct BossHealth {
    BehemothId sub;
    double hp0 = 0, hp1 = 0, max = 0;  ///< before and after the fight, and when it is unhurt

    static constexpr Fields fields{field("sub", &BossHealth::sub), field("hp0", &BossHealth::hp0),
                                   field("hp1", &BossHealth::hp1), field("max", &BossHealth::max)};
};

/// An ally who helped to defend the player's city.
struct AllyRow {
    std::string name;
    Race race = Race::none;
    // Soldiers he had in the defence at the start, under the same JSON name "n0" as in the troop
    // rows.
    int initial = 0;
    int lost = 0, wounded = 0;

    static constexpr Fields fields{field("name", &AllyRow::name), field("race", &AllyRow::race),
                                   field("n0", &AllyRow::initial), field("lost", &AllyRow::lost),
                                   field("wounded", &AllyRow::wounded)};
};

/// A member of an army of several players.
struct RallyRow {
    std::string name;
    // All whole numbers for one member; `n0` is again the number of soldiers at the start.
    int n0 = 0, share = 0, lost = 0, loot = 0, exp = 0, medals = 0;

    // Unlike the lists with names above, this one has only an order. Swapping two members or
    // putting one in the middle would give the numbers of saved rows another meaning.
    static constexpr auto row = std::tuple{&RallyRow::name, &RallyRow::n0,  &RallyRow::share, &RallyRow::lost,
                                           &RallyRow::loot, &RallyRow::exp, &RallyRow::medals};
};

// Most members are marked `omit_empty`, and their defaults are the same empty values, so leaving
// them out loses nothing. What only some battles have, such as a boss or a role in the field, is
// optional or an empty list.
struct BattleReport {
    int seconds = 0;
    // Decides whether a lost attack gets advice at all: only a rout, the end of time and
    // `retreat_a` do.
    BattleEnd why = BattleEnd::none;
    std::string key_moment;
    Race my_race = Race::none;
    // Its kind also tells whether a beaten attacker is warned that the guard has recovered.
    EnemyInfo enemy;
    // One row for each kind of soldier. If the player's list is empty, no advice on a defeat is
    // given.
    std::vector<TroopRow> troops_me, troops_enemy;
    std::vector<CommanderRow> commanders_me, commanders_enemy;
    // Totals for the whole battle. `taken` is the measure for the enemy's counters: below a tenth
    // of it, their bonus is not worth a tip.
    double dealt = 0, taken = 0, healed = 0;
    std::vector<SkillStats> skills_me, skills_enemy;
    // What strong pairs of troop types added to the damage. The advice reads only the first entry
    // of `counters_enemy`, so the order of that list matters.
    std::vector<CounterStats> counters_me, counters_enemy;
    std::vector<BriefUnit> units;
    Replay replay;  ///< empty once the report is old

    // Where it was fought, for the replay.
    std::vector<FightSlot> slots;
    // Its default is not zero, and it is listed below without `omit_empty`, so its value is
    // written even when it is the usual one.
    double ring = 2.7;
    std::optional<SideKey> outer;  ///< "b": the enemy stands around a defended city
    Id march;                      ///< the player's
    bool live = false;  ///< decided in an instant: others see the fight begin when the report is made

    // Set only for a fight with a behemoth, so its presence can be tested instead of a health of
    // 0, which is a valid result.
    std::optional<BossHealth> boss;
    int foe_dead = 0, foe_wounded = 0;
    std::vector<AllyRow> allies;

    std::optional<FieldRole> role;
    std::vector<RallyRow> rally_table;      ///< of an army of several players
    int rally_me = 0;                       ///< the player's own row
    std::vector<std::string> army_marches;  ///< of that army: "u77:m5"

    // Several JSON names are shorter than their members: "mid" is `march`, "rally_tab" is
    // `rally_table` and "umids" is `army_marches`. Search for both when following a value.
    static constexpr Fields fields{field("seconds", &BattleReport::seconds),
                                   field("why", &BattleReport::why),
                                   field("key_moment", &BattleReport::key_moment),
                                   field("my_race", &BattleReport::my_race),
                                   field("enemy", &BattleReport::enemy),
                                   field("troops_me", &BattleReport::troops_me, omit_empty),
                                   field("troops_enemy", &BattleReport::troops_enemy, omit_empty),
                                   field("commanders_me", &BattleReport::commanders_me, omit_empty),
                                   field("commanders_enemy", &BattleReport::commanders_enemy, omit_empty),
                                   field("dealt", &BattleReport::dealt, omit_empty),
                                   field("taken", &BattleReport::taken, omit_empty),
                                   field("healed", &BattleReport::healed, omit_empty),
                                   field("skills_me", &BattleReport::skills_me, omit_empty),
                                   field("skills_enemy", &BattleReport::skills_enemy, omit_empty),
                                   field("counters_me", &BattleReport::counters_me, omit_empty),
                                   field("counters_enemy", &BattleReport::counters_enemy, omit_empty),
                                   field("units", &BattleReport::units, omit_empty, all_or_nothing),
                                   field("replay", &BattleReport::replay, omit_empty),
                                   field("slots", &BattleReport::slots, omit_empty),
                                   field("ring", &BattleReport::ring),
                                   field("outer", &BattleReport::outer),
                                   field("mid", &BattleReport::march, omit_empty),
                                   field("live", &BattleReport::live, omit_empty),
                                   field("boss", &BattleReport::boss),
                                   field("foe_dead", &BattleReport::foe_dead, omit_empty),
                                   field("foe_wnd", &BattleReport::foe_wounded, omit_empty),
                                   field("allies", &BattleReport::allies, omit_empty),
                                   field("role", &BattleReport::role),
                                   field("rally_tab", &BattleReport::rally_table, omit_empty),
                                   field("rally_me", &BattleReport::rally_me, omit_empty),
                                   field("umids", &BattleReport::army_marches, omit_empty)};
};

// Keeps each file that includes this header from compiling the long reader and writer again. The
// single copies are in `battle_report.cpp`; without them the program would not link.
extern template bool json::read(json::Reader&, BattleReport&);
extern template void json::write(json::Writer&, const BattleReport&);
