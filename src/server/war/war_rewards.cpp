/*
 * Holds the fixed rewards for the first three places of camps, alliances and players. Index 0 is
 * the first place, so third place is index 2. Each table is built at the first call and lives
 * until the program ends, so the references stay valid. WarNews sends the camps' table to players
 * in this same order.
 */
#include "server/war/war_rewards.h"

const std::array<Reward, 3>& war_rewards::of_camps() {
    static const std::array<Reward, 3> REWARDS{
        Reward{{RewardKind::medal, 8}, {RewardKind::gold, 20000}, {RewardKind::speedup_60, 6}},
        Reward{{RewardKind::medal, 5}, {RewardKind::gold, 12000}, {RewardKind::speedup_60, 4}},
        Reward{{RewardKind::medal, 3}, {RewardKind::gold, 6000}, {RewardKind::speedup_60, 2}}};
    return REWARDS;
}

const std::array<Reward, 3>& war_rewards::of_alliances() {
    static const std::array<Reward, 3> REWARDS{Reward{{RewardKind::medal, 5}, {RewardKind::gold, 8000}},
                                               Reward{{RewardKind::medal, 3}, {RewardKind::gold, 5000}},
                                               Reward{{RewardKind::medal, 2}, {RewardKind::gold, 3000}}};
    return REWARDS;
}

const std::array<Reward, 3>& war_rewards::of_players() {
    static const std::array<Reward, 3> REWARDS{Reward{{RewardKind::medal, 6}}, Reward{{RewardKind::medal, 4}},
                                               Reward{{RewardKind::medal, 2}}};
    return REWARDS;
}
