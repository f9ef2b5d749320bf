/*
 * Starts games with new_game and holds the outcome against the content tables, then plays a
 * predicting client and a deciding server through the same week and asks for equal states. The
 * client reaches the server through Line, which runs a call on the spot, while play_a_turn
 * supplies the actions. A state must be settled on its kingdom before new_game, which looks for
 * the neighbouring cities among that kingdom's objects.
 */
#include "game/new_game.h"

#include <gtest/gtest.h>

#include "city.h"
#include "game/actions.h"
#include "kingdom/kingdom.h"
#include "nav/nav_grid.h"

namespace {

/// Hands a client's calls to its kingdom, which has them at once.
struct Line : CallLink {
    explicit Line(GameState& server) : server(server) {}

    // Brings the server up to the present first, so that it judges the call at the moment at which
    // the client made it. A call that the rules refuse is just not counted in accepted; one that
    // dispatch cannot handle at all fails the test.
    int send_call(std::string_view method, std::string arguments) override {
        rules::tick(server);
        const auto result = dispatch(server, method, arguments);
        EXPECT_TRUE(result) << method << arguments;
        accepted += result && result->ok;
        return ++calls;
    }
    // Drops the answer, so whatever the client files to be done on an acknowledgement does not
    // happen here.
    void on_ack(int, Answer, std::string) override {}

    GameState& server;
    int calls = 0, accepted = 0;
};

/// An eager player does whatever he can.
void play_a_turn(GameState& player) {
    action::collect_all(player);
    for (const Building& building : data().buildings)
        if (rules::upgrade_block(player, building.id).empty()) action::start_upgrade(player, building.id);
    // Walks a copy, since finishing an entry may take it out of the queue during the loop.
    for (const BuildEntry& entry : std::vector(player.build_queue)) {
        action::use_speedup(player, QueueKind::build, entry.key, Speedup::min_15);
        if (rules::can_finish_free(player, entry.key)) action::free_finish(player, entry.key);
    }
    for (const TroopType type : TROOP_TYPES) action::start_train(player, type, 1, 10);
    for (const ResearchItem& item : data().research.list)
        if (rules::research_block(player, item.id).empty()) action::start_research(player, item.id);
    action::start_heal(player);
}

}  // namespace

TEST(NewGame, every_race_starts_with_its_hero_and_what_the_tables_give) {
    for (const Race race : RACE_KEYS) {
        City city(race);
        const GameState& state = city.state;
        const StartTable& start = data().game.start;
        ASSERT_EQ(state.heroes.size(), 1U);
        EXPECT_EQ(state.heroes.begin()->first, data().races[race].start_hero);
        EXPECT_EQ(state.heroes.begin()->second, (HeroRecord{.stars = 1}));
        EXPECT_EQ(state.buildings.size(), data().buildings.size());
        for (const auto& [key, level] : start.buildings) EXPECT_EQ(state.buildings.at(key), level);
        EXPECT_EQ(state.troops, start.troops);
        EXPECT_EQ(state.created_at, City::START);
        EXPECT_FALSE(state.kingdom->objects.empty());
        ASSERT_EQ(state.ai.size(), data().world.ai_cities.size());
        for (const auto& [id, city_state] : state.ai) {
            EXPECT_NE(state.kingdom->objects.find(city_state.obj), nullptr);
            // Of the neighbours, the raider alone starts with a time set for its next raid.
            EXPECT_EQ(city_state.next_raid > 0, id == "raider"_id);
        }
    }
}

TEST(NewGame, another_one_begins_from_nothing_but_keeps_the_name) {
    City city;
    city.state.pname = "Ёж";
    city.state.gems = 5;
    city.state.reports = {{.id = "r1"}};
    new_game(city.state, Race::elves);
    EXPECT_EQ(city.state.pname, "Ёж");
    EXPECT_EQ(city.state.gems, 0);
    EXPECT_TRUE(city.state.reports.empty());
}

TEST(NewGame, a_city_that_left_the_tables_is_nobodys_neighbour) {
    City city;
    Kingdom kingdom(5, Kingdom::SIZE, 1);
    kingdom.objects.put({.id = "a1", .kind = ObjectKind::ai, .sub = "raider"});
    // No table knows this sub, so new_game makes a record for a1 and passes this object by.
    kingdom.objects.put({.id = "a2", .kind = ObjectKind::ai, .sub = "a city of last year"});
    NavGrid grid(kingdom);
    GameState player(city.clock, GameState::Mode::deciding);
    player.home_cell = {100, 100};
    player.settle_on(kingdom, grid);
    new_game(player, Race::elves);
    ASSERT_EQ(player.ai.size(), 1U);
    EXPECT_EQ(player.ai.at("raider").obj, "a1"_id);
}

TEST(NewGame, a_week_on_a_client_and_on_its_server_comes_to_the_same) {
    City city;
    Kingdom kingdom(5, Kingdom::SIZE, 1);
    NavGrid grid(kingdom);
    GameState server(city.clock, GameState::Mode::deciding), client(city.clock, GameState::Mode::predicting);
    server.home_cell = {100, 100};
    // Both ends stand on the same Kingdom object, so the map cannot differ between them; the
    // comparison is about the two player states.
    for (GameState* const end : {&server, &client}) end->settle_on(kingdom, grid);
    new_game(server, Race::dwarves);
    for (const Resource res : RES_KEYS) server.resources[res] = 1e7;
    // The client never runs new_game: its state comes from the server's wire text, and nullopt
    // means that the text was taken without an error.
    ASSERT_EQ(apply_state(client, state_text(server, Form::wire), Form::wire), std::nullopt);
    Line line(server);
    client.net = &line;

    for (int hour = 0; hour < 7 * 24; ++hour) {
        city.wait(3600);
        rules::tick(client);
        play_a_turn(client);
        // A turn without any call would leave the server an hour behind, so it is ticked once more
        // before the two are compared.
        rules::tick(server);
        ASSERT_EQ(state_text(client, Form::wire), state_text(server, Form::wire)) << "hour " << hour;
    }
    // Two idle states would be equal as well, so these bounds prove that the week was really
    // played.
    EXPECT_GT(line.accepted, 300);
    EXPECT_GT(rules::building_level(server, rules::TOWN_HALL), 3);
    EXPECT_GT(server.troops.size(), 2U);
    EXPECT_GT(server.stats.get(Counter::research), 3);
}
