#include <gtest/gtest.h>

#include <bit>

#include "tests/battle/random_battle.h"

namespace {

std::uint64_t digest_of(const BattleResult& result) {
    std::uint64_t sum = hash::add(hash::add(1, result.seconds), result.att_win);
    for (const SideKey side : {SideKey::a, SideKey::b})
        for (const BattleGroup& group : result.groups(side))
            sum = hash::join(sum, std::bit_cast<std::uint64_t>(group.count));
    for (const BattleEvent& event : result.log) sum = hash::add(hash::add(sum, event.second), event.value);
    return sum;
}

// Client and server see the same battle only while every compiler, build type and processor gives this
// digest. A deliberate change of the rules changes it.
TEST(Battles, are_the_same_on_every_machine) {
    std::uint64_t sum = 1;
    for (int number = 0; number < 400; ++number) {
        RandomBattle battle(number);
        sum = hash::join(sum, digest_of(BattleSim::fight(battle.att, battle.dfn, battle.opts)));
    }
    EXPECT_EQ(sum, 0x2da3a581a388bc13) << "the digest is 0x" << std::hex << sum;
}

}  // namespace
