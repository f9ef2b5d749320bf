#include "screens/shell/pacing.h"

#include "base/format.h"
#include "base/log.h"
#include "engine/device.h"
#include "engine/frames.h"

namespace {

constexpr double STAYS_FAST = 3;
constexpr int CALM = 30, FAST = 60, NO_CAP = 0;

}  // namespace

void Pacing::touched() { touched_at = frames::now(); }

void Pacing::update(bool fluent) {
    if (device().system != "Android" && !trial.on_desktop) return;
    const bool is_fast = trial.always_fast || (fluent && frames::now() - touched_at < STAYS_FAST);
    const int wanted = is_fast ? FAST : CALM;
    if (std::exchange(pace, wanted) == wanted) return;
    // A display that has refused once is never asked again.
    asks_display = asks_display && device().set_refresh_rate && device().set_refresh_rate(wanted);
    const int cap = wanted == FAST ? NO_CAP : trial.calm;
    app.set_frame_cap(cap);
    logs::info("{}", text::filled("Z-003: экран %d Гц, предел %d к/с (%s)", wanted, cap,
                                  asks_display ? "режим экрана" : "max_fps"));
}
