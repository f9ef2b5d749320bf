#include <gtest/gtest.h>

#include "base/text.h"
#include "game/actions.h"
#include "game/city/troops.h"
#include "game/march/marches.h"
#include "game/pulse.h"
#include "net/session.h"
#include "server/gate.h"
#include "staging/land.h"
#include "staging/town.h"
#include "tests/base/own_time.h"
#include "tests/base/temporary_folder.h"
#include "tests/kingdom/tables.h"
#include "tests/server/stand.h"
#include "wire/memory_line.h"

namespace {

/// A player at the end of a long line, whose time the test moves.
struct SlowLine {
    explicit SlowLine(double delay) : delay(delay) {
        kingdom.realm.begin();
        gate.open(kingdom.realm);
        session.attach(game, clock);
        session.enter();
        while (!game.has_game()) pass();
        staging::grow(city());
        city().touch();
        while (game.troops != city().troops) pass();
    }

    GameState& city() { return *kingdom.realm.player(game.uid); }
    double now() const { return *simulation::time - Stand::START; }

    /// A frame.
    void pass() {
        constexpr double FRAME = 0.05;
        if (now() > 600) throw std::runtime_error("nothing came");
        time.pass(FRAME);
        kingdom.realm.play(static_cast<std::int64_t>(*simulation::time));
        gate.tell();
        wire.poll();
        session.pass();
        pulse.update(FRAME);
        if (taps_every > 0 && now() >= next_tap) {
            next_tap = now() + taps_every;
            action::save_preset(game, 0, OrNone<HeroId>(), OrNone<HeroId>(), soldiers(1));
        }
    }
    /// The second at which that holds.
    template <class Condition>
    double when(Condition holds) {
        while (!holds()) pass();
        return now();
    }

    static Army soldiers(double n) { return {{{TroopType::infantry, 1}, n}}; }

    const double delay;
    double taps_every = 0, next_tap = 0;
    const OwnTime time{Stand::START};
    const TemporaryFolder folder;
    Stand kingdom;
    Wire wire;
    Gate gate{
        wire,
        {.port = 0, .status_port = 0, .pace = 0, .entrance = {.session_key = "a key", .is_stand = true}}};
    MemoryLine line{wire,
                    {.accept = [this](WebSocket socket) { gate.welcome(std::move(socket)); },
                     .delay = [this] { return delay; },
                     .heard = {}}};
    GameClock clock;
    GameState game{clock, GameState::Mode::predicting};
    PlayerSession session{wire,
                          {.host = {},
                           .folder = folder.path + "/",
                           .stand_port = 1,
                           .stand_key = "a key",
                           .comes_as = Race::humans,
                           .name = "Анна"}};
    Pulse pulse{game, SaveFile("")};
};

}  // namespace

/// A phone without a network still seems to be there.
TEST(SlowLine, loses_no_word_that_the_player_has_to_hear) {
    SlowLine player(0.05);
    std::vector<std::string> heard, missed;
    const Connection hears =
        player.game.toast.connect([&](const Toast& toast) { heard.push_back(toast.text); });
    const Connection misses =
        player.gate.missed.connect([&](const Alert& word) { missed.push_back(word.text); });
    player.kingdom.realm.alert(player.game.uid, "Первый приз");
    player.when([&] { return !heard.empty(); });
    player.pass();
    player.line.cut(true);
    player.kingdom.realm.alert(player.game.uid, "Второй приз");
    player.when([&] { return !missed.empty(); });
    EXPECT_EQ(heard, std::vector<std::string>{"Первый приз"});
    EXPECT_EQ(missed, std::vector<std::string>{"Второй приз"});
}

TEST(SlowLine, tells_a_phone_that_wakes_up_of_no_rally_that_has_left) {
    SlowLine player(0.05);
    std::vector<std::string> heard;
    const Connection hears =
        player.game.toast.connect([&](const Toast& toast) { heard.push_back(toast.text); });
    player.kingdom.realm.alert({player.game.uid, "Сбор", player.kingdom.realm.now() + 60});
    player.kingdom.realm.alert(player.game.uid, "Приз");
    player.gate.tell();
    player.time.pass(120);
    player.when([&] { return !heard.empty(); });
    EXPECT_EQ(heard, std::vector<std::string>{"Приз"});
}

TEST(SlowLine, shows_in_time_what_ends_to_a_player_who_keeps_tapping) {
    for (const double delay : {0.05, 0.3, 1.0})
        for (const double taps_every : {0.0, 1.5}) {
            SCOPED_TRACE(testing::Message() << delay << " s each way, a tap each " << taps_every << " s");
            SlowLine player(delay);
            player.taps_every = taps_every;
            std::vector<std::string> toasts;
            const Connection heard =
                player.game.toast.connect([&](const Toast& toast) { toasts.push_back(toast.text); });

            int count = 1;
            while (rules::train_time(player.game, TroopType::infantry, 1, count) < 5) ++count;
            const double begun = player.now();
            ASSERT_TRUE(action::start_train(player.game, TroopType::infantry, 1, count));
            const double trained = player.when([&] { return player.game.train_queue.empty(); });
            EXPECT_GT(trained - begun, 4) << "both count whole seconds";
            EXPECT_LT(trained - begun, 8);

            const MapObject* const camp = staging::nearest(player.game, ObjectKind::camp);
            ASSERT_TRUE(camp);
            ASSERT_TRUE(action::send_march(player.game, camp->id, SlowLine::soldiers(100),
                                           OrNone<HeroId>(player.game.heroes.begin()->first),
                                           MarchKind::attack));
            const auto fights = [](const GameState& game) {
                return !game.marches.empty() && game.marches.front().phase == MarchPhase::fight;
            };
            const double fought = player.when([&] { return fights(player.city()); });
            const double seen = player.when([&] { return fights(player.game); });
            EXPECT_LT(seen - fought, 3);
            EXPECT_EQ(toasts.size(), 1u) << text::join(toasts, "; ");
        }
}
