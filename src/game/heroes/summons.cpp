#include "game/heroes/summons.h"

namespace {

/// In older records every tenth gold chest was the one with an epic hero.
constexpr int OLD_PITY = 10;

}  // namespace

void rules::settle_summons(GameState& state) {
    SummonState& summon = state.daily.summon;
    const SilverChest& silver = data().game.summon.silver;
    if (summon.since_epic < 0) {
        summon.gold_opened = std::max(summon.gold_opened, std::exchange(summon.old_gold, 0));
        summon.silver_opened = std::max(summon.silver_opened, summon.opened - summon.gold_opened);
        summon.since_epic = summon.gold_opened % OLD_PITY;
    }
    if (summon.silver_free < silver.free_stack && summon.silver_at == 0)
        summon.silver_at = state.now() + math::to_int<std::int64_t>(silver.free_every_s);
}
