#include "game/tick.h"

#include "game/city/buildings.h"
#include "game/city/hospital.h"
#include "game/city/research.h"
#include "game/city/troops.h"
#include "game/defence/raids.h"
#include "game/defence/wall.h"
#include "game/land.h"
#include "game/march/arrivals.h"
#include "game/march/chase.h"
#include "game/march/encounters.h"
#include "game/march/gate_stops.h"
#include "game/march/marches.h"
#include "game/march/repath.h"
#include "game/march/reports.h"
#include "game/progress/activity.h"

namespace {

constexpr int MOST_EVENTS = 500;

using Offer = void (*)(const GameState&, NextEvent&);

/// All to whom something happens by itself. Of several events in the same second that of the first one here
/// is played first.
constexpr Offer SUBJECTS[] = {
    rules::offer_day,      rules::offer_returns, rules::offer_city_zone,    rules::offer_builds,
    rules::offer_training, rules::offer_healing, rules::offer_research,     rules::offer_marches,
    rules::offer_raids,    rules::offer_wall,    rules::offer_held_reports,
};

/// By `QueueKind`.
constexpr Offer CITY_WORK[] = {rules::offer_builds, rules::offer_training, rules::offer_healing,
                               rules::offer_research};

NextEvent next_event(const GameState& state, std::span<const Offer> subjects = SUBJECTS) {
    NextEvent next;
    for (const Offer offer : subjects) offer(state, next);
    return next;
}

struct Played {
    int events = 0;
    bool in_time = true;     ///< the budget lasted
    std::int64_t until = 0;  ///< the second of the next event
};

/// Each happens at its own second, in their order. What is too much for one time waits for the next.
Played play_events(GameState& state, std::int64_t now, EventBudget* budget) {
    Played played;
    for (;;) {
        const NextEvent next = next_event(state);
        played.until = next.t();
        if (next.t() > now || played.events == MOST_EVENTS) return played;
        played.in_time = !budget || budget->allows();
        if (!played.in_time) return played;
        const double start = budget ? clocks::steady() : 0;
        state.last_seen = state.happened_at = std::max(state.last_seen, next.t());
        state.playing = next.t();
        next.run(state);
        if (budget) budget->spent(clocks::steady() - start);
        ++played.events;
    }
}

/// What follows from where marches are at this moment.
void watch_marches(GameState& state, std::int64_t since, std::int64_t now) {
    if (state.marches.empty()) return;
    rules::chase(state, now);
    rules::home_if_inside(state, now);
    rules::check_encounters(state, since, now);
    // Whatever has changed just now has set `due` to 0.
    state.due = std::min({state.due, rules::next_chase(state, now), rules::next_encounter(state, now)});
}

}  // namespace

bool EventBudget::allows() {
    if (std::exchange(first_, false) || clocks::steady() + estimate_ <= deadline_) return true;
    estimate_ /= 2;
    return false;
}

void EventBudget::spent(double seconds) { estimate_ = std::min(MOST, std::max(seconds, estimate_ * 7 / 8)); }

bool rules::tick(GameState& state, std::int64_t now, EventBudget* budget) {
    now = std::max(now, state.last_seen);
    if (now < state.due) {
        state.last_seen = now;
        return true;
    }
    if (!state.has_game() || state.ticking) return true;
    state.ticking = true;
    const std::int64_t since = state.last_seen;
    state.playing = now;
    if (state.mode == GameState::Mode::deciding) gate_shut_check(state, now);
    const Played played = play_events(state, now, budget);
    state.playing = now;
    if (played.until > now) {
        state.last_seen = now;
        state.due = played.until;
        watch_marches(state, since, now);
    }
    state.playing = 0;
    state.ticking = false;
    if (played.events > 0) state.commit();
    return played.in_time;
}

void rules::end_city_work(GameState& state, QueueKind kind) {
    const std::span work(&CITY_WORK[static_cast<std::size_t>(kind)], 1);
    state.due = 0;
    if (state.ticking) return;
    const std::int64_t now = state.now(), playing = state.playing;
    for (NextEvent next = next_event(state, work); next.t() <= now; next = next_event(state, work)) {
        state.playing = next.t();
        next.run(state);
    }
    state.playing = playing;
}
