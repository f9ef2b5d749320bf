#include "base/log.h"
#include "engine/frames.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"

// The screen that tells of a lost connection.

namespace {

constexpr const char* RETRY = "nonet_retry";

}  // namespace

Task<> dev::retry_while_waiting(Player& player, Said said) {
    constexpr double LONGER = 0.5;
    const double patience = said.real("worldwait", SessionRules().world_wait) + LONGER;
    const Net& net = player.screen.parts().net;
    for (double asked_at = frames::now();; co_await frames::after(0.1)) {
        if (net.state() != Net::State::open) asked_at = frames::now();
        const double waited = frames::now() - asked_at;
        Button* const retry = player.seen<Button>(RETRY);
        if (!retry || waited < patience) continue;
        asked_at = frames::now();
        retry->press();
        logs::info("NONET нажато «Повторить»: world ждём {:.1f} с", waited);
    }
}

Task<> dev::show_lost_line(Player& player, Said said) {
    constexpr double APPEARS = 0.6;
    while (!player.seen(RETRY)) co_await frames::next();
    co_await frames::after(APPEARS);
    co_await frames::drawn();
    keep_picture(player, said.text());
}
