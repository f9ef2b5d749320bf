#pragma once

#include "game/season/arena.h"

// Heroes climb a ladder of fights as in the arena: nothing can be lost.

/// What a fight on the ladder came to: the `got` of its action.
struct ExpeditionResult {
    bool win = false;
    int stars = 0;
    Reward reward;
    ArenaReplay replay;

    static constexpr Fields fields{
        field("win", &ExpeditionResult::win), field("stars", &ExpeditionResult::stars),
        field("reward", &ExpeditionResult::reward), field("rep", &ExpeditionResult::replay)};
};

/// Something that is sold for the coins of expeditions, once a day.
struct ExpeditionItem {
    Id id;
    std::string_view name;
    int cost = 0;
    RewardKind kind{};
    int count = 1;
};

/// Every program has met these ids once it has started: a kingdom takes no others from its players.
inline const std::array EXP_SHOP{ExpeditionItem{"m3", "Медали героя ×3", 40, RewardKind::medal, 3},
                                 ExpeditionItem{"ks", "Серебряный ключ", 30, RewardKind::key_silver},
                                 ExpeditionItem{"sp60", "Ускоритель 60 мин", 50, RewardKind::speedup_60},
                                 ExpeditionItem{"kg", "Золотой ключ", 90, RewardKind::key_gold}};

namespace rules {

inline constexpr int EXP_STAGES = 30, EXP_TRIES = 5;

int exp_stars(const GameState& state, int stage);
int exp_tries_left(const GameState& state);
int exp_coins(const GameState& state);

std::vector<BattleGroup> exp_enemy(int stage);
/// For the first victory on a stage, and for each new star.
Reward exp_first_reward(int stage);
Reward exp_star_reward(int stage);

/// Why not; "" when it can be done.
std::string expedition_block(const GameState& state, int stage, const std::vector<HeroId>& heroes);
ActionResult expedition_fight(GameState& state, int stage, const std::vector<HeroId>& heroes);

bool exp_bought(const GameState& state, Id item);
std::string exp_buy_block(const GameState& state, Id item);
ActionResult exp_buy(GameState& state, Id item);

}  // namespace rules
