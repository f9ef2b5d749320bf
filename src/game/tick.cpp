#include "game/tick.h"

#include "game/city/buildings.h"
#include "game/city/hospital.h"
#include "game/city/research.h"
#include "game/city/troops.h"
#include "game/march/repath.h"

namespace {

constexpr int MOST_EVENTS = 500;

/// All to whom something happens by itself. Of several events in the same second that of the first one here
/// is played first.
constexpr void (*SUBJECTS[])(const GameState&, NextEvent&) = {
    rules::offer_builds,   rules::offer_training,  rules::offer_healing,
    rules::offer_research, rules::offer_city_zone,
};

NextEvent next_event(const GameState& state) {
    NextEvent next;
    for (const auto offer : SUBJECTS) offer(state, next);
    return next;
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
    bool in_time = true;
    int events = 0;
    NextEvent next = next_event(state);
    for (; next.t() <= now && events < MOST_EVENTS; next = next_event(state)) {
        in_time = !budget || budget->allows();
        if (!in_time) break;
        const double start = budget ? clocks::steady() : 0;
        next.run(state);
        if (budget) budget->spent(clocks::steady() - start);
        ++events;
    }
    state.ticking = false;
    state.last_seen = now;
    state.due = next.t();
    if (events > 0) state.commit();
    return in_time;
}
