/*
 * Chooses between a calm and a fast frame rate from the time of the last touch. touched() notes
 * that time, and update(), called again and again, acts when the wanted pace differs from the last
 * one.
 */
#include "screens/shell/pacing.h"

#include "base/format.h"
#include "base/log.h"
#include "engine/device.h"
#include "engine/frames.h"

namespace {

constexpr double STAYS_FAST = 3;
constexpr int CALM = 30, FAST = 60, NO_CAP = 0;

}  // namespace

void Pacing::touched() { touched_at_ = frames::now(); }

void Pacing::update(bool fluent) {
    if (device().system != "Android" && !trial_.on_desktop) return;
    const bool is_fast = trial_.always_fast || (fluent && frames::now() - touched_at_ < STAYS_FAST);
    const int wanted = is_fast ? FAST : CALM;
    // try_out() sets pace_ to 0, which equals neither pace, so new trial values take effect at the
    // next update.
    if (std::exchange(pace_, wanted) == wanted) return;
    // A display that has refused once is never asked again.
    asks_display_ = asks_display_ && device().set_refresh_rate && device().set_refresh_rate(wanted);
    const int cap = wanted == FAST ? NO_CAP : trial_.calm;
    app_.set_frame_cap(cap);
    logs::info("{}", text::filled("Z-003: экран %d Гц, предел %d к/с (%s)", wanted, cap,
                                  asks_display_ ? "режим экрана" : "max_fps"));
}
