#include "net/session_cut.h"

/// The kingdom tells sessions apart by the second in which they began. This one is still an old one where the
/// sign-in with the new password was lost, or came within the same second.
Task<> SessionCut::outlive_others() {
    for (int tries = 1; account_.owes_cut() && account_.has_session(); ++tries) {
        auto renewing = account_.renew();
        co_await std::move(renewing);
        if (account_.can_cut()) break;
        auto pause = wire_.pause(tries);
        co_await std::move(pause);
    }
    tell();
}

void SessionCut::tell() {
    if (!account_.can_cut() || line_.state() != Net::State::open) return;
    line_.send(message_text(SessionCutMessage{account_.token()}));
    ping_ = line_.ping();
}

void SessionCut::take(const PongMessage& message) {
    if (ping_ == 0 || message.count != ping_) return;
    ping_ = 0;
    account_.confirm_cut();
}
