#include "witness/resident.h"

#include <fmt/format.h>

#include "base/clock.h"
#include "players/wishes.h"
#include "witness/whims.h"

namespace {

// Every so many players share a trouble or a habit, each another one.
bool is_far_away(int number) { return number % 5 == 4; }
bool sets_his_clock(int number) { return number % 4 == 2; }
bool lets_phone_sleep(int number) { return number % 3 == 1; }
bool has_thin_line(int number) { return number % 2 == 1; }
bool is_restless(int number) { return number % 10 == 4; }

/// Every sixth device is the second one of the player before.
int account_of(int device) { return device % 6 == 5 ? device - 1 : device; }

}  // namespace

Resident::Resident(int number, Race race, const std::string& folder, Findings& findings,
                   std::function<void(WebSocket)> accept)
    : number(number),
      name(fmt::format("Игрок {}", account_of(number) + 1)),
      luck_(number),
      weather_(-1 - number),
      line_(wire_,
            {.accept = std::move(accept),
             .delay = [this] { return delay(); },
             .heard = [this](bool to_kingdom, const std::string& text) { witness.hear(to_kingdom, text); },
             .width = has_thin_line(number) ? 100'000.0 : 0}),
      session_(wire_, {.host = {},
                       .folder = fmt::format("{}/{}_", folder, number),
                       .stand_port = 1,
                       .stand_key = "a key",
                       .comes_as = race,
                       .name = name}),
      witness(number, game, session_, findings) {
    session_.attach(game, clock_);
    game.net = &witness;
    comes_at_ = clocks::steady() + luck_.real(1, 600);
    called_ = game.toast.connect(
        [this](const Toast& toast) { is_called_ |= toast.text.ends_with("присоединяйтесь"); });
}

/// Some lines are slower than others, and each of them now and then.
double Resident::delay() {
    const double usual = is_far_away(number) ? 1 : 0.05 + 0.03 * (number % 8);
    return weather_.chance(0.03) ? usual + 0.5 : usual * weather_.real(0.8, 1.4);
}

void Resident::lose_line() {
    if (is_here_) witness.note("the kingdom is gone");
    line_.cut(false);
    witness.excuse();
    witness.watch(nullptr);
}

void Resident::break_line(bool silent) {
    witness.note(silent ? "the line falls silent" : "the line breaks");
    line_.cut(silent);
    witness.excuse();
}

void Resident::come() {
    is_here_ = true;
    leaves_at_ = clocks::steady() + luck_.real(240, 1200);
    witness.note("comes");
    session_.enter();
}

void Resident::leave() {
    if (lets_phone_sleep(number) && witness.has_entered() && luck_.chance(0.5)) return fall_asleep();
    witness.note("leaves");
    witness.excuse();
    witness.forget_orders();
    deeds_.clear();
    again_.reset();
    session_.leave();
    is_here_ = false;
    const bool is_short = luck_.chance(0.5);
    comes_at_ = clocks::steady() + (is_short ? luck_.real(60, 900) : luck_.real(1800, 4 * 3600));
}

void Resident::fall_asleep() {
    witness.note("his phone falls asleep");
    witness.excuse();
    is_here_ = false;
    is_asleep_ = true;
    // After a while the kingdom no longer waits for him.
    const bool is_short = luck_.chance(0.6);
    comes_at_ = clocks::steady() + (is_short ? luck_.real(5, 200) : luck_.real(600, 3 * 3600));
    if (!is_short) line_.cut(false);
}

void Resident::wake_up() {
    witness.note("his phone wakes up");
    is_here_ = true;
    is_asleep_ = false;
    leaves_at_ = clocks::steady() + luck_.real(120, 900);
    if (session_.state() == Net::State::open) witness.go_on();
    pulse_.resume();
}

void Resident::pass(double seconds) {
    constexpr double BREAKS_EVERY = 1200, SETS_CLOCK_EVERY = 600, TAKES_BACK_AFTER = 20;
    const double now = clocks::steady();
    wire_.poll();
    if (!is_here_ && now >= comes_at_) is_asleep_ ? wake_up() : come();
    if (!is_here_) return;
    if (sets_his_clock(number) && weather_.chance(seconds / SETS_CLOCK_EVERY))
        clock_.set_offset(clock_.offset() + weather_.real(-900, 900));
    session_.pass();
    if (session_.state() == Net::State::kicked && weather_.chance(seconds / TAKES_BACK_AFTER))
        session_.stay_here();
    if (session_.state() != Net::State::kicked) pulse_.update(seconds);
    if (now > leaves_at_) return leave();
    if (!witness.has_entered()) {
        acts_at_ = now + 4;  // first he looks
        return;
    }
    witness.look();
    if (weather_.chance(seconds / BREAKS_EVERY)) return break_line(weather_.chance(0.4));
    if (now >= acts_at_) act();
}

void Resident::act() {
    const bool hesitates = luck_.chance(0.1), hurries = luck_.chance(0.2);
    acts_at_ = clocks::steady() + (hesitates ? luck_.real(15, 40) : hurries ? 0.2 : luck_.real(1, 6));
    if (is_restless(number)) {
        acts_at_ = std::min(acts_at_, clocks::steady() + 1.5);
        save_preset(game, luck_);
    }
    if (std::exchange(is_called_, false)) {
        come_to(feud_named("rallies"));
    } else if (luck_.chance(0.25) && flee(game, luck_)) {
        return;  // fights are short: there is no time to think
    } else if (luck_.chance(0.25) && back_up(game, luck_)) {
        return;
    } else if (again_) {
        Random luck = *std::exchange(again_, std::nullopt);
        follow_whim(game, luck);
    } else if (luck_.chance(0.5)) {
        for (const Wish& wish : wishes()) {
            const bool is_wanted = luck_.chance(wish.name == "scouts" ? 0.1 : 0.85);
            if (is_wanted && wish.come_true(game)) return;
        }
    } else if (luck_.chance(0.5)) {
        // Whoever is impatient taps twice.
        const Random luck = luck_;
        if (follow_whim(game, luck_) && luck_.chance(0.15)) again_ = luck;
    } else {
        const std::span<const Feud> all = feuds();
        // Who has gone to war is there for the shrines.
        if (game.map_id == MapName::war && luck_.chance(0.7))
            return come_to(feud_named(luck_.chance(0.5) ? "storms shrines" : "holds shrines"));
        // Of rallies only those come to anything for which several are there.
        come_to(luck_.chance(0.2)   ? feud_named("rallies")
                : luck_.chance(0.1) ? feud_named("raids")
                                    : all[luck_.bits() % all.size()]);
    }
}

void Resident::come_to(const Feud& feud) {
    deeds_.add([](Task<bool> deed) -> Task<> { co_await std::move(deed); }(feud.come(game, session_, luck_)));
}
