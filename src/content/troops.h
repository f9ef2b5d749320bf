/*
 * Describes the troops as they are read from JSON. A unit holds what its soldiers share and a list
 * of tiers with cost and strength, while power by tier, names by race and damage factors between
 * types stand beside the units in `TroopTable`. Fields not marked `required` may be left out and
 * then keep the values given here.
 */
#pragma once

#include "content/ids.h"
#include "content/table.h"

/// One soldier of a type and tier.
struct TroopTier {
    Resources cost;
    double train_s = 0;
    double atk = 0, def = 0, hp = 0;

    static constexpr Fields fields{
        field("cost", &TroopTier::cost, required), field("train_s", &TroopTier::train_s, required),
        field("atk", &TroopTier::atk, required), field("def", &TroopTier::def, required),
        field("hp", &TroopTier::hp, required)};
};

// What holds for a type whatever the tier; the rest is in `tiers`.
struct TroopUnit {
    std::string name;
    BuildingId building;  ///< trains the type
    double speed = 0;
    double load = 0;
    bool ignores_terrain = false;
    ByLevel<TroopTier> tiers;

    static constexpr Fields fields{field("name", &TroopUnit::name, required),
                                   field("building", &TroopUnit::building, required),
                                   field("speed", &TroopUnit::speed, required),
                                   field("load", &TroopUnit::load, required),
                                   field("ignores_terrain", &TroopUnit::ignores_terrain),
                                   field("tiers", &TroopUnit::tiers, required)};
};

// Holds for a tier whatever the type, which is why it isn't part of `TroopTier`.
struct TierInfo {
    double power = 0;  ///< of one soldier

    static constexpr Fields fields{field("power", &TierInfo::power, required)};
};

/// Damage factors against the types that a row names, in the order in which they are told; 1 against others.
using CounterRow = OrderedMap<TroopType, double>;

struct TroopTable {
    EachKind<TroopType, TroopUnit> units;
    ByKind<Race, ByKind<TroopType, std::string>> race_names;
    ByLevel<TierInfo> tiers;
    ByKind<TroopType, CounterRow> counter;  ///< by the attacker's type
    double siege_vs_wall = 3;

    static constexpr Fields fields{
        field("units", &TroopTable::units, required), field("race_names", &TroopTable::race_names),
        field("tiers", &TroopTable::tiers, required), field("counter", &TroopTable::counter),
        field("siege_vs_wall", &TroopTable::siege_vs_wall)};
};

// Spares those who include this from compiling the reader; the definition is in troops.cpp.
extern template bool json::read(json::Reader&, TroopTable&);
