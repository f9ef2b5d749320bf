#pragma once

#include <memory>
#include <string>

#include "game/state.h"
#include "players/wishes.h"

/// A simulated player from his first minute on. He plays by the real rules, as people do: a tap every few
/// seconds while he looks, and nothing in between. What he does stands in `players/wishes.cpp`, where his
/// armies go in `players/errands.cpp`; `tools/play_weeks` prints how fast he gets on.
class Newcomer {
  public:
    /// Something that he has reached, "town hall 4", and how many seconds after he began.
    struct Milestone {
        std::string what;
        std::int64_t age = 0;
    };

    /// `unwanted`: names of wishes that he does not have.
    Newcomer(Race race, std::int64_t seed, std::vector<std::string_view> unwanted = {});
    ~Newcomer();

    const GameState& state() const { return *state_; }
    std::int64_t age() const;
    /// Nothing when he has not reached it yet.
    std::optional<std::int64_t> age_of(std::string_view milestone) const;

    /// Looks at the game for so long. Tells whether that brought a reward.
    bool visit(double seconds);
    /// An hour at first, then so many visits a day of ten minutes. The first of each day comes so many hours
    /// after the one at which he began.
    void live(int days, int visits_a_day, double later = 0);

    std::vector<Milestone> milestones;
    double longest_idle = 0;              ///< seconds without anything to do, in the first 20 minutes
    int visits = 0, rewarded = 0;         ///< in the first week, and how many of them brought a reward
    int raids_held = 0, raids_lost = 0;   ///< of computers, on his city
    OrderedMap<Id, Resources> paid;       ///< by the wish that brought it
    OrderedMap<Id, int> speedup_minutes;  ///< the same

  private:
    /// Lets time pass.
    void wait(double seconds);
    /// Does the dearest thing that can be done. Null when there is none.
    const Wish* tap();
    /// Does something, and notes what it has brought.
    template <class Deed>
    bool noting(std::string_view source, Deed deed);
    void note_milestones();

    GameClock clock_;
    std::unique_ptr<GameState> state_;
    Connection fighting_;
    std::vector<std::string_view> unwanted_;
    std::array<int, 4> reached_{};
    int begun_ = 0;  ///< the highest town hall that was ever under construction
    std::size_t claimed_ = 0;
};
