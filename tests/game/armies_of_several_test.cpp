/*
 * Checks how the game treats a march made up of squads of several players: what it counts for its
 * leader, whether others can attack it, and what happens when a member goes elsewhere. The marches
 * are sent or built as plain ones and then rewritten field by field into the kind under test.
 */
#include <gtest/gtest.h>

#include "game/defence/defend.h"
#include "game/heroes/forces.h"
#include "game/march/others.h"
#include "meadow.h"

namespace {

/// A player who leads an army to which an ally has sent a squad under a hero of the same name.
struct Leader : Meadow {
    Id army;

    Leader() {
        state.uid = "u1";
        army = send({}, MarchKind::move, 300, beside_home(20, 0));
        March& led = march(army);
        led.kind = MarchKind::rally_go;
        led.hero = {};
        // The player's own squad goes under the first hero, the ally's under the second, whom the
        // player has as well. Only the owner tells them apart.
        led.squads = {{.hero = other(0), .troops = {{FOOT, 300}}, .owner = "u1"},
                      {.hero = other(1), .troops = {{FOOT, 5000}}, .owner = "u2"}};
        // The troops of the march are the sum of its squads, 300 + 5000, and have to be set along
        // with them.
        led.troops = {{FOOT, 5300}};
    }
    HeroId other(std::size_t place) const { return (state.heroes.begin() + static_cast<int>(place))->first; }
};

}  // namespace

TEST(ArmyOfSeveral, counts_for_its_leader_only_with_his_own_squad) {
    Leader leader;
    GameState& state = leader.state;
    // The march takes only the first hero away from home. If the ally's squad counted too, the
    // second would seem to be out.
    EXPECT_EQ(rules::defending_hero(state), leader.other(1)) << "his own one is at home";
    // The ally's 5000 soldiers add nothing to the leader's power, so it must stay the same when
    // their squad is gone.
    const int before = rules::power(state);
    leader.march(leader.army).squads.pop_back();
    EXPECT_EQ(rules::power(state), before);
}

TEST(ArmyOfSeveral, is_no_target_while_it_gathers_or_marches) {
    Meadow land;
    March march{.id = "m1", .phase = MarchPhase::idle, .troops = {{Meadow::FOOT, 100}}};
    struct Case {
        MarchKind kind;
        MarchPhase phase;
        bool is_target;
    };
    // The first entry names Case so that the type of the list can be deduced. A squad on its way
    // to a rally is still a target; once it waits there it is not.
    for (const auto& [kind, phase, is_target] : {Case{MarchKind::move, MarchPhase::idle, true},
                                                 {MarchKind::rally, MarchPhase::idle, false},
                                                 {MarchKind::rally_join, MarchPhase::idle, false},
                                                 {MarchKind::rally_join, MarchPhase::out, true},
                                                 {MarchKind::rally_go, MarchPhase::out, false},
                                                 {MarchKind::attack, MarchPhase::garrison, false}}) {
        march.kind = kind, march.phase = phase;
        EXPECT_EQ(rules::field_view(rules::seen_by_others(land.state, march), {}).alive, is_target)
            << name_of(kind) << ' ' << name_of(phase);
    }
}

TEST(ArmyOfSeveral, loses_whoever_is_led_elsewhere) {
    Meadow land;
    const Id id = land.send({}, MarchKind::move, 300, land.beside_home(20, 0));
    land.march(id).kind = MarchKind::rally_join;
    land.march(id).rally = "R1";
    // An order to go elsewhere takes the squad out of the rally, so the rally's id must not stay
    // behind in the march.
    ASSERT_TRUE(action::redirect(land.state, id, MarchTarget(), MarchKind::move, land.beside_home(0, 20)));
    EXPECT_TRUE(land.march(id).rally.empty());
}
