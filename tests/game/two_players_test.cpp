/*
 * Lets two game states act on one kingdom through a shared World. Neighbours stands between them:
 * an arrival in one state ticks the other, rearranges both march lists and empties the garrison,
 * while the rules are still in the middle of the attacker's march. It also tells a chase where its
 * prey is or why it has gone. The tests check that marches, troops and messages come out right all
 * the same.
 */
#include <gtest/gtest.h>

#include "game/march/chase.h"
#include "game/march/others.h"
#include "meadow.h"

namespace {

/// A world of two players. Whoever reaches the other's city takes its garrison down. All lists of both change
/// meanwhile, as they can in any kingdom.
class Neighbours : public World {
  public:
    // Both players are settled on the kingdom and the grid of the first, so they see the same
    // cities. The states must outlive this world, which keeps only pointers to them.
    Neighbours(GameState& one, GameState& two) : players_{&one, &two} {
        for (GameState* const player : players_) {
            player->world = this;
            player->mode = GameState::Mode::deciding;
            player->settle_on(*one.kingdom, *one.nav);
        }
    }

    int arrivals = 0;
    // gone counts only while prey is empty: a chase asks for the prey first and for the reason
    // once there is none.
    GoneWhy gone = GoneWhy::tele;
    std::optional<FieldMarch> prey;
    std::vector<std::string> alerts;

    void arrive_player(GameState& attacker, Id march, Id city, std::int64_t t) override {
        ++arrivals;
        // The comparison gives 0 or 1 and so picks the owner of the city that was reached.
        GameState& owner = *players_[attacker.kingdom->objects.find(city)->uid == "two"_id];
        // The owner is brought up to the same second first. If his own march arrives then, this
        // method is entered again with the roles changed.
        rules::tick(owner, t);
        for (GameState* const player : players_) shuffle(*player);
        for (auto& [troop, count] : owner.troops) count = 0;
        // The attacker's march is in another place in memory by now, so it has to be found by its
        // id.
        EXPECT_TRUE(rules::march_by_id(attacker, march));
    }
    std::optional<FieldMarch> field_obj(const GameState&, const MarchTarget&) const override { return prey; }
    GoneWhy gone_why(const MarchTarget&, std::optional<MarchPhase>) const override { return gone; }
    void alert(GameState&, const std::string& text) override { alerts.push_back(text); }

  private:
    // After the swap the marches live in the copy's memory, and the old memory is freed on return.
    // A reference kept across the arrival would dangle, and an index would point to another march
    // once the order is reversed.
    static void shuffle(GameState& player) {
        std::vector<March> others = player.marches;
        player.marches.swap(others);
        std::ranges::reverse(player.marches);
    }

    std::array<GameState*, 2> players_;
};

void found_city(Meadow& land, GameState& player, const char* uid, Vec2 cell) {
    land.put(ObjectKind::player, cell, [uid](MapObject& city) { city.uid = uid; });
    player.uid = uid;
    player.home_cell = cell;
}

}  // namespace

TEST(TwoPlayers, attack_each_other_in_the_same_second) {
    Meadow one;
    GameState two(one.clock);
    new_game(two, Race::humans);
    two.troops = {{Meadow::FOOT, 1000}};
    Neighbours world(one.state, two);
    // The order gives the cities their ids: the first becomes x1, the second x2.
    found_city(one, one.state, "one", one.beside_home(0, 0));
    found_city(one, two, "two", one.beside_home(30, 0));

    const auto attack = [&](GameState& player, Id city) {
        const ActionResult sent =
            action::send_march(player, MarchTarget(city), Army{{Meadow::FOOT, 400}},
                               OrNone<HeroId>(player.heroes.begin()->first), MarchKind::attack);
        ASSERT_TRUE(sent) << sent.text;
        // Both marches get the same arrival time, whatever their way would take.
        player.marches.back().arrive = player.now() + 100;
    };
    attack(one.state, "x2");
    attack(two, "x1");
    // Only the first state is played. The second gets its turn inside arrive_player, and still
    // both arrivals have to happen, once each.
    one.play(100);
    EXPECT_EQ(world.arrivals, 2);
    for (GameState* const player : {&one.state, &two}) {
        ASSERT_EQ(player->marches.size(), 1U);
        EXPECT_EQ(player->marches[0].phase, MarchPhase::back);
        // Of 1000 men 400 are out, and the garrison at home was set to 0. Only the 400 may come
        // back later.
        EXPECT_EQ(player->troops.get(Meadow::FOOT), 0);
    }
    one.wait(3600);
    for (GameState* const player : {&one.state, &two}) {
        rules::tick(*player);
        EXPECT_EQ(player->troops.get(Meadow::FOOT), 400) << "what was out comes home";
    }
}

// A target that is safe in a city sends the army home, one that was beaten or has vanished leaves
// it standing where it is. Either way the player is told exactly once.
TEST(TwoPlayers, a_chase_ends_when_its_target_has_gone) {
    struct Case {
        GoneWhy why;
        const char* text;
        MarchPhase phase;
    };
    const Case cases[] = {
        {GoneWhy::home, "Цель укрылась в городе · отряд возвращается", MarchPhase::back},
        {GoneWhy::ally, "Цель укрылась в городе союзника · отряд возвращается", MarchPhase::back},
        {GoneWhy::dead, "Цель разбита · отряд встал", MarchPhase::idle},
        {GoneWhy::tele, "Цель исчезла с карты · отряд встал", MarchPhase::idle},
    };
    for (const Case& it : cases) {
        Meadow one;
        GameState two(one.clock);
        new_game(two, Race::humans);
        Neighbours world(one.state, two);
        const MarchTarget target("two", "m1");
        world.prey = FieldMarch{.id = target, .n = 5, .pos = one.beside_home(40, 0), .alive = true};
        const Id id = one.send(target, MarchKind::attack);
        one.play(10);
        EXPECT_EQ(one.march(id).phase, MarchPhase::out);
        // The prey moves while the army is under way, and the march's destination has to move with
        // it.
        world.prey->pos = one.beside_home(40, 5);
        one.play(2);
        EXPECT_EQ(one.march(id).to, world.prey->pos) << "it follows";
        world.prey.reset();
        world.gone = it.why;
        one.play(2);
        EXPECT_EQ(one.march(id).phase, it.phase);
        EXPECT_EQ(world.alerts, std::vector<std::string>{it.text});
    }
}
