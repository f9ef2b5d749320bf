#pragma once

#include "game/state.h"

/// How much time the kingdom's server has in one of its seconds for all that happens to its players. It is
/// shared by all of them and learns from each event what the next one may cost.
class EventBudget {
  public:
    /// Begins a new second; `deadline` is a time of the steady clock. The first event always fits, so that
    /// nobody waits for ever.
    void start(double deadline) {
        deadline_ = deadline;
        first_ = true;
    }

    /// Whether one more event fits.
    bool allows();
    void spent(double seconds);

  private:
    static constexpr double MOST = 0.01;  ///< the estimate never exceeds it

    double deadline_ = 0;
    double estimate_ = 0;
    bool first_ = true;
};

namespace rules {

/// Brings the player up to a second: what has become due since happens in its order, each at its own second.
/// While nothing is due this costs next to nothing. A tick that is already under way is left alone. Answers
/// false when the budget did not last.
bool tick(GameState& state, std::int64_t now, EventBudget* budget = nullptr);
inline bool tick(GameState& state) { return tick(state, state.now()); }

/// Ends at once what is ready of one kind of work in the city, for an order that has hurried it. All else
/// waits for its tick: what a client only foresees while it tries an order is not told.
void end_city_work(GameState& state, QueueKind kind);

}  // namespace rules
