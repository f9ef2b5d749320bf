/*
 * Plays four hours of an alliance of fifty and checks that no limit on requests or messages gets
 * in its way. In each round the next of five leaders starts a rally from his phone, the other
 * members join it on the server, and one more phone counts the announcements. At the end all
 * rallies must have been heard of and nobody may be refused another one.
 */
#include <gtest/gtest.h>

#include <list>

#include "base/log.h"
#include "content/heroes.h"
#include "game/march/marches.h"
#include "server/services/meetings.h"
#include "server/services/rallies.h"
#include "tests/kingdom/tables.h"
#include "tests/server/phone.h"

// An alliance that does a lot together meets none of the limits that keep others from noise.

TEST(Evening, of_fifty_allies_has_a_rally_every_three_minutes) {
    constexpr int MEMBERS = 50, LEADERS = 5, RALLIES = 80, PAUSE = 180;
    logs::set_level(logs::Level::error);
    OpenKingdom kingdom({.pace = 0}, let_players_meet, 400);
    for (int i = 0; i < MEMBERS; ++i) {
        GameState& player = kingdom.join(("u" + std::to_string(i)).c_str());
        player.buildings["town_hall"] = 12;
        // Looking the hero up is enough to create him.
        for (const Hero* const hero : data().race_heroes(player.race)) player.heroes[hero->id];
        player.alliance = "lions";
        player.touch();
    }
    kingdom.play(1);
    // A list, because splice() below reorders the phones without moving or copying any of them.
    std::list<Phone> leaders;
    for (int i = 0; i < LEADERS; ++i) leaders.emplace_back(kingdom, "u" + std::to_string(i));
    Phone ally(kingdom, "u9");
    const Army army{{{TroopType::infantry, 1}, 1}};
    // Gives the first hero that is on none of the player's marches.
    const auto one_at_home = [](const GameState& player) {
        for (const auto& [id, hero] : player.heroes)
            if (std::ranges::count(player.marches, id, &March::hero) == 0) return id;
        throw std::runtime_error("all heroes are out");
    };
    int heard = 0;
    for (int i = 0; i < RALLIES; ++i) {
        // Troops are filled up in each round, so losses and absent armies never stop a rally.
        for (GameState* const player : kingdom.realm.players()) player->troops = army;
        // The front phone goes to the back and asks: u0 in round 0, u4 in round 4, u0 again in
        // round 5, in step with i % LEADERS.
        leaders.splice(leaders.end(), leaders, leaders.begin());
        const GameState& leader = *kingdom.realm.player(Id("u" + std::to_string(i % LEADERS)));
        const auto gates = kingdom.realm.home.kingdom.objects.of(ObjectKind::gate);
        const MapObject* const nearest = *std::ranges::min_element(
            gates, {}, [&](const MapObject* gate) { return gate->at().distance(leader.home_pos()); });
        const RallyAnswer rally = leaders.back().ask(request::rally_start, nearest->id,
                                                     OrNone<HeroId>(one_at_home(leader)), army, 300.0);
        ASSERT_TRUE(rally.ok) << i << ": " << rally.text;
        // Skips the five leaders, which holds as long as players() keeps the order of joining.
        for (GameState* const player : kingdom.realm.players().subspan(LEADERS)) {
            const Realm::Deed deed(kingdom.realm, *player);
            if (rules::armies_out(*player) < rules::march_slots(*player))
                kingdom.realm.service<Rallies>()->join(*player, rally.id, one_at_home(*player), army);
        }
        kingdom.play(PAUSE);
        // The ping follows the pause, so the announcements of this round are read on the way to
        // its pong.
        ally.send(PingMessage{});
        ally.next<PongMessage>([&](const std::string&, const std::string& text) {
            heard += text.find("присоединяйтесь") != text.npos;
        });
        // Nobody reads what the leaders are told, so it is taken out and dropped in each round.
        for (Phone& phone : leaders)
            while (phone.socket.take()) {
            }
    }
    EXPECT_EQ(heard, RALLIES);
    // This includes the leaders, who have each asked 16 times.
    for (const GameState* const player : kingdom.realm.players())
        EXPECT_FALSE(
            kingdom.realm.purse.refuses(player->uid, request::rally_start.name, kingdom.realm.now()));
    logs::set_level(logs::Level::info);
}
