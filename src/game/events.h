#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>

struct GameState;

/// What happens to the player next by itself. Each subject offers what it has coming, in a function of its
/// own, and says beside it how that ends; `game/tick.cpp` lists the subjects and plays what is due.
///
///     void rules::offer_builds(const GameState& state, NextEvent& next) {
///         for (std::size_t i = 0; i < state.build_queue.size(); ++i)
///             next.offer(state.build_queue[i].end, end_build, i);
///     }
class NextEvent {
  public:
    static constexpr std::int64_t NEVER = std::numeric_limits<std::int64_t>::max();

    /// Does what happens at the second `t` to the entry at that place of its list.
    using Run = void (*)(GameState& state, std::size_t place, std::int64_t t);

    /// Of several in the same second the one offered first is played first.
    void offer(std::int64_t t, Run run, std::size_t place = 0) {
        if (t >= t_) return;
        t_ = t;
        run_ = run;
        place_ = place;
    }

    std::int64_t t() const { return t_; }
    void run(GameState& state) const { run_(state, place_, t_); }

  private:
    std::int64_t t_ = NEVER;
    Run run_ = nullptr;
    std::size_t place_ = 0;
};
