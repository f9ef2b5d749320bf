#include "game/pulse.h"

#include "base/profile.h"
#include "game/march/routes.h"
#include "game/tick.h"

namespace {

constexpr double SAVE_EVERY_S = 10;
constexpr double PREP_MS =
    4;  ///< of a frame, until the map is known so well that orders find their way at once

/// A march is met in the very frame in which it arrives.
bool march_arrives(const GameState& state) {
    return std::ranges::any_of(state.marches, [now = state.sys_time()](const March& march) {
        return march.phase == MarchPhase::out && march.arrive <= now;
    });
}

}  // namespace

void Pulse::update(double seconds) {
    if (!state_.has_game()) return;
    const double start = clocks::steady();
    tick_frame = false;
    since_tick_ += seconds;
    since_save_ += seconds;
    if (since_tick_ >= 1 || march_arrives(state_)) {
        since_tick_ = 0;
        tick();
    }
    if (state_.kingdom) rules::prepare_nav(state_, PREP_MS);
    if ((state_.unsaved || since_save_ >= SAVE_EVERY_S) && !file_.is_saving()) {
        since_save_ = 0;
        file_.start_saving(state_);
    }
    profile::add("pulse.update", start);
}

/// What has happened while the program slept the kingdom knows. A client could only guess, and would tell of
/// victories that others have won.
bool Pulse::waits_for_kingdom() {
    constexpr std::int64_t LONG_SLEEP = 60;
    constexpr double PATIENCE = 120;  // its server may just be starting anew
    constexpr double READS_ON = 1;    // a frame reads only so much: the latest news may still be to come
    if (state_.mode != GameState::Mode::predicting) return false;
    const double now = clocks::steady();
    const bool just_woke = now - std::exchange(asked_at_, now) > LONG_SLEEP;
    if (just_woke || state_.now() - state_.last_seen > LONG_SLEEP) {
        if (just_woke || !woke_at_) woke_at_ = now;
        behind_at_ = now;
        return now - *woke_at_ < PATIENCE;
    }
    woke_at_.reset();
    return now - behind_at_ < READS_ON;
}

void Pulse::tick() {
    if (waits_for_kingdom()) return;
    const double start = clocks::steady();
    rules::tick(state_);
    if (!profile::on) return;
    tick_frame = true;
    tick_max = std::max(tick_max, (clocks::steady() - start) * 1e6);
}

void Pulse::pause() { file_.save(state_); }

bool Pulse::load() { return file_.load(state_); }

void Pulse::resume() {
    if (state_.mode != GameState::Mode::predicting) tick();
}
