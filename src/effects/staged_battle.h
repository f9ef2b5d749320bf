#pragma once

#include "battle/battle_sim.h"
#include "effects/battle_view.h"
#include "game/season/arena.h"

/// A battle between made-up armies. Whoever looks at, tests or measures how battles are drawn takes it from
/// here:
///
///     StagedBattle battle({.enemy = ObjectKind::boss, .squads = 5});
///     battle.view.sec = 12.5;
class StagedBattle {
  public:
    struct Plan {
        ObjectKind enemy = ObjectKind::camp;  ///< a player is attacked at his wall
        int squads = 1;
        Race race = Race::humans;  ///< of the outer side
        double soldiers = 900;     ///< in each squad
        double foes = 900;
        Vec2 dir{-1, 0};  ///< where the first squad stands
        std::uint32_t seed = 1;
        bool in_field = false;  ///< for `BattleFx::draw_field`
    };
    explicit StagedBattle(const Plan& plan);
    StagedBattle(const StagedBattle&) = delete;
    StagedBattle& operator=(const StagedBattle&) = delete;

    BattleView view;
    double last() const { return static_cast<double>(view.frames.size()) - 1; }

  private:
    BattleResult result_;
    Replay replay_;
    std::vector<FightSlot> slots_;
};

/// The same in the arena, with up to three squads on each side.
ArenaReplay staged_arena(int squads_a, int squads_b, std::uint32_t seed = 1);
