/*
 * Pits a force led by two fully grown heroes against a plain one of four times its size, and
 * expects numbers to win at least half of the fights. grow_all fills the player's records, from
 * which led draws the bonuses that it lays on the groups made by plain.
 */
#include <gtest/gtest.h>

#include "battle/battle_sim.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/talents.h"
#include "game/heroes/forces.h"
#include "game/heroes/talents.h"

namespace {

constexpr int SQUADS = 8;
constexpr double MOST = 4;  ///< times their number

/// A player whose heroes have all that they can ever get.
void grow_all(GameState& player) {
    for (const Hero& hero : data().heroes) {
        HeroRecord& record = player.heroes[hero.id];
        // Assigning the whole record clears its talents, so this has to come before the loop that
        // fills them.
        record = {.level = hero.max_level,
                  .skill = static_cast<int>(data().game.medal_cost.size()),
                  .stars = 99,
                  .awakened = true};
        for (const TalentBranch* const branch : rules::hero_branches(hero.id))
            for (int node = 0; node < std::ssize(branch->nodes); ++node)
                record.talents[{branch->id, node}] = 99;
    }
}

BattleForce plain(double size) {
    Army army;
    for (const TroopType type : {TroopType::infantry, TroopType::cavalry, TroopType::archer, TroopType::mage})
        army[{type, 1}] = size / 4;
    return {.groups = npc_groups(army)};
}

BattleForce led(const GameState& player, double size, HeroId one, HeroId two) {
    BattleForce force;
    for (int squad = 0; squad < SQUADS; ++squad) {
        // The loop keeps the temporary force alive, so its groups can be changed in place. With
        // 8000 soldiers each squad gets 1000, that is 250 of each type.
        for (BattleGroup& group : plain(size / SQUADS).groups) {
            group.squad = squad;
            force.groups.push_back(group);
        }
        rules::hero_opts(player, one, force, false, squad);
        rules::hero_opts(player, two, force, true, squad);
    }
    return force;
}

}  // namespace

TEST(Pairs, of_heroes_never_outweigh_numbers) {
    use_data(Data::load("data"));
    const GameClock clock;
    GameState player(clock);
    grow_all(player);
    for (const Race race : RACE_KEYS)
        for (const Hero* const one : data().race_heroes(race))
            for (const Hero* const two : data().race_heroes(race)) {
                // Pairs are tried in both orders, because led passes a different flag for the
                // second hero.
                if (one == two) continue;
                int won = 0;
                // The seeds are fixed, so a failing pair fails again on the next run.
                for (std::uint32_t seed = 0; seed < 10; ++seed)
                    won += BattleSim::fight(led(player, 8000, one->id, two->id), plain(8000 * MOST),
                                            {.seed = seed, .quick = true})
                               .att_win;
                EXPECT_LE(won, 5) << one->name << ", " << two->name;
            }
}
