#include <gtest/gtest.h>

#include "content/data.h"
#include "game/dispatch.h"
#include "game/new_game.h"
#include "game/save.h"
#include "kingdom/kingdom.h"
#include "kingdom/offline_world.h"
#include "nav/nav_grid.h"
#include "players/wishes.h"
#include "staging/time.h"

namespace {

/// Hands a client's calls to its kingdom, and brings back how he stands there.
struct Line : CallLink {
    Line(GameState& client, GameState& server) : client(client), server(server) { client.net = this; }

    int send_call(std::string_view method, std::string arguments) override {
        const auto result = dispatch(server, method, arguments);
        if (!result || !result->ok) refused.push_back(std::string(method) + arguments);
        return ++calls;
    }
    void on_ack(int, Answer, std::string) override {}
    void answer() {
        ASSERT_EQ(apply_state(client, state_text(server, Form::wire), Form::wire), std::nullopt);
    }

    GameState& client;
    GameState& server;
    int calls = 0;
    std::vector<std::string> refused;
};

}  // namespace

/// Simulated players never ask for what a client knows to be impossible, and do all of it through the
/// kingdom.
TEST(Wishes, come_true_in_a_kingdom) {
    use_data(Data::load("data"));
    Kingdom land(7, Kingdom::BASE, 1);
    offline_world::generate(land, Race::elves);
    NavGrid grid(land);
    GameClock clock;
    clock.freeze(GAMES_BEGIN);
    GameState server(clock, GameState::Mode::deciding), client(clock, GameState::Mode::predicting);
    for (GameState* const end : {&server, &client}) end->settle_on(land, grid);
    new_game(server, Race::elves);
    Line line(client, server);
    line.answer();
    for (int tap = 0; tap < 700; ++tap) {
        clock.freeze(clock.now() + 5);
        rules::tick(server);
        line.answer();
        const int calls = line.calls;
        const auto done =
            std::ranges::find_if(wishes(), [&](const Wish& wish) { return wish.come_true(client); });
        ASSERT_EQ(line.calls > calls, done != wishes().end());
    }
    EXPECT_GT(line.calls, 100);
    EXPECT_EQ(line.refused, std::vector<std::string>());
    EXPECT_GE(server.buildings.get("town_hall"), 3);
}
