#pragma once

#include "tests/screens/player.h"
#include "tests/session/shore.h"

/// From the first screen to a new city of elves. Its ruler is called Anna.
template <class WaitUntil>
void found_city(dev::Player& player, WaitUntil wait_until) {
    player.press_text("Начать игру");
    player.type("login", "anna");
    player.type("password", "password");
    player.press_text("Создать аккаунт");
    wait_until([&] { return player.seen("choose_elves") != nullptr; });
    player.press("choose_elves");
    player.press_text("Играть за Эльфов");
    wait_until([&] { return player.game().has_game() && player.seen("items_btn"); });
}

/// Somebody with the whole client, led by touches, at a real backend and a real kingdom. Others may play from
/// their own devices.
struct Newcomer {
    /// `is_watched`: somebody sees the frames. Each takes time, and so do the pictures in them.
    explicit Newcomer(int side = Kingdom::SIZE, bool is_watched = false)
        : shore({}, side),
          player(
              session_app(),
              {.audio = Audio::Output::NONE, .net = &session, .watched = is_watched, .tells_story = false}),
          is_watched(is_watched) {}

    Shore shore;
    PlayerSession session{shore.wire, shore.rules_of("phone")};
    dev::Player player;
    const bool is_watched;
    std::vector<Shore::Device*> others;

    template <class Done>
    void wait_until(Done done) {
        for (const Deadline end; !done();) {
            if (end.is_over()) throw std::runtime_error("nothing came");
            shore.wire.wait(0.005);
            shore.gate->tell();
            session.pass();
            for (Shore::Device* const device : others) device->session.pass();
            player.wait(0.02, 0.02);
            if (is_watched) player.app.frame(0);
        }
    }
    void arrive() {
        found_city(player, [this](auto done) { wait_until(done); });
    }
    /// As the kingdom has it.
    GameState& city(const GameState& of) { return *shore.kingdom.realm.player(of.uid); }
};
