#pragma once

#include "battle/state.h"

// The units on the battlefield: who belongs to which, whom they face, and whom a skill over an area reaches.
namespace battle {

/// A battle with more figures puts further newcomers into their side's main unit.
inline constexpr std::size_t MAX_UNITS = 32;

constexpr UnitSet set_of(int unit) { return unit < 0 ? 0 : UnitSet{1} << unit; }

/// Units in the order in which they were found.
class UnitList {
  public:
    void push(int unit) { units_[size_++] = unit; }
    int size() const { return static_cast<int>(size_); }
    int last() const { return units_[size_ - 1]; }
    const int* begin() const { return units_.data(); }
    const int* end() const { return units_.data() + size_; }
    UnitSet set() const {
        UnitSet set = 0;
        for (const int unit : *this) set |= set_of(unit);
        return set;
    }

  private:
    std::array<int, MAX_UNITS> units_{};
    std::size_t size_ = 0;
};

void add_unit(BattleState& st, BattleUnit unit);

/// Gives the groups and heroes of a side that have no unit yet the unit of their squad.
void assign_units(BattleState& st, SideKey side);

/// The units of a side that still have a soldier.
UnitSet living_units(const BattleState& st, SideKey side);

/// At the beginning of a second: every unit turns to the nearest enemy.
void face_enemies(BattleState& st);

/// Whom a skill or card over an area reaches.
struct Reach {
    AreaShape shape{};
    Vec2 center;
    double r = 0;
    std::optional<Vec2> to;  ///< where a fan points
    UnitList enemies, allies;
    double falloff = 1;  ///< weakens the hit on each of several enemies
};

/// None for an aim at a single target.
std::optional<Reach> reach_of(const BattleState& st, SideKey side, int unit, const std::optional<Aim>& aim,
                              int max);

}  // namespace battle
