#pragma once

#include <optional>

#include "base/record.h"

/// The most that bonuses reach in a battle.
struct BattleCaps {
    double rage_start = 1e9;
    std::optional<double> crit;  ///< 0.5 for troops and 1 for skills when absent
    double atk_buff = 9;
    double dmg_reduce = 0.8;
    double rage_steal = 1e9;
    double revive = 1e9;  ///< share of the side's first strength

    static constexpr Fields fields{
        field("rage_start", &BattleCaps::rage_start), field("crit", &BattleCaps::crit),
        field("atk_buff", &BattleCaps::atk_buff),     field("dmg_reduce", &BattleCaps::dmg_reduce),
        field("rage_steal", &BattleCaps::rage_steal), field("revive", &BattleCaps::revive)};
};
