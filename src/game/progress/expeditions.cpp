/*
 * Runs a ladder of battles against generated enemies, with daily tries, stars for each stage and a
 * shop paid in coins. An action first asks its block function, where an empty string means yes,
 * and then changes the record obtained through `record_of`. Stars and coins last, while tries and
 * purchases are each tied to a day of their own. Enemies and rewards follow from the stage number
 * alone, so none of them is stored.
 */
#include "game/progress/expeditions.h"

#include <cmath>

#include "base/format.h"
#include "base/hash.h"
#include "battle/battle_sim.h"
#include "content/heroes.h"
#include "game/heroes/heroes.h"
#include "game/progress/rewards.h"

namespace {

constexpr int BANDS = arena::SQUADS;

using Band = std::array<TroopType, BANDS>;
// The three sets take turns by stage, and a type's position in its row is the squad that it fights
// in.
constexpr Band SETS[] = {{TroopType::infantry, TroopType::archer, TroopType::cavalry},
                         {TroopType::infantry, TroopType::mage, TroopType::flying},
                         {TroopType::cavalry, TroopType::archer, TroopType::mage}};
constexpr std::size_t UNDEAD = 1;

// Stages 1, 2 and 3 give 0, 1 and 2, and stage 4 begins again at 0. The stage must be at least 1,
// or the index would lie outside `SETS`.
std::size_t set_of(int stage) { return static_cast<std::size_t>((stage - 1) % 3); }

Id key_of(int stage) { return Id(std::to_string(stage)); }

/// The record of today. The tries of an earlier day are over.
ExpeditionState& record_of(GameState& state) {
    if (!state.daily.expedition) state.daily.expedition.emplace();
    ExpeditionState& record = *state.daily.expedition;
    // Only the tries are reset here. `bought` has its own day and is cleared in `exp_buy`, so a
    // fight doesn't touch the purchases.
    if (record.day < state.today()) {
        record.day = state.today();
        record.tries = 0;
    }
    return record;
}

int stars_of(const BattleResult& result) {
    if (!result.att_win) return 0;
    double before = 0, after = 0;
    for (const BattleGroup& group : result.att) {
        before += group.initial;
        after += group.count;
    }
    // The lower bound of 1 avoids a division by zero when there were no soldiers at all.
    const double left = after / std::max(1.0, before);
    // A victory is worth one star, a second comes with 40% of the soldiers left and a third with
    // 70%. Of 100 soldiers, 65 survivors make two stars.
    return 1 + (left >= 0.4) + (left >= 0.7);
}

void add(Reward& sum, const Reward& more) {
    for (const RewardPart& part : more) sum.add(part.kind, part.amount);
}

ArenaReplay replay_for(const GameState& state, const std::vector<HeroId>& heroes, int stage,
                       const BattleResult& result) {
    ArenaReplay replay = arena::replay_of(result);
    replay.heroes_a = arena::leaders(state, heroes);
    // The set decides only the leader's name; the race of the enemy side is orcs in either case.
    const char* const leader = set_of(stage) == UNDEAD ? "Вожак нежити" : "Вожак гоблинов";
    for (int i = 0; i < BANDS; ++i) replay.heroes_b.push_back({.name = leader, .level = stage, .squad = i});
    replay.race_a = state.race;
    replay.race_b = Race::orcs;
    replay.name_a = state.pname.empty() ? "Вы" : state.pname;
    replay.name_b = text::filled("Экспедиция · этап %d", stage);
    return replay;
}

const ExpeditionItem* item_of(Id id) {
    const auto found = std::ranges::find(EXP_SHOP, id, &ExpeditionItem::id);
    return found == EXP_SHOP.end() ? nullptr : &*found;
}

}  // namespace

int rules::exp_stars(const GameState& state, int stage) {
    return state.daily.expedition ? state.daily.expedition->stars.get(key_of(stage)) : 0;
}

int rules::exp_tries_left(const GameState& state) {
    const bool is_today = state.daily.expedition && state.daily.expedition->day >= state.today();
    // Tries of an earlier day count as none without touching the record, since the state is const
    // here; `record_of` does the actual reset.
    return EXP_TRIES - (is_today ? state.daily.expedition->tries : 0);
}

int rules::exp_coins(const GameState& state) {
    return state.daily.expedition ? state.daily.expedition->coins : 0;
}

std::vector<BattleGroup> rules::exp_enemy(int stage) {
    // Tier 1 up to stage 10, tier 2 from 11 and tier 3 from 21.
    const int tier = 1 + (stage >= 11) + (stage >= 21);
    // Numbers grow by 14% a stage, but a higher tier divides them by 1.6 or 2.2, since its
    // soldiers are of a higher tier. So the base falls from about 520 at stage 10 to about 371 at
    // stage 11, and then climbs again.
    const double base = 160 * math::pow(1.14, stage - 1) / (1 + 0.6 * (tier - 1));
    std::vector<BattleGroup> bands;
    for (int i = 0; i < BANDS; ++i) {
        const TroopType type = SETS[set_of(stage)][static_cast<std::size_t>(i)];
        // The bands get 90%, 100% and 110% of the base: 144, 160 and 176 at stage 1. All groups
        // made for one band share its squad.
        for (BattleGroup& group : npc_groups({{{type, tier}, math::round(base * (0.9 + 0.1 * i))}})) {
            group.squad = i;
            bands.push_back(std::move(group));
        }
    }
    return bands;
}

// Paid once, for the first victory. Stage 5 gives 4000 food, 4000 wood, 500 gold and, as every
// fifth stage does, a scroll.
Reward rules::exp_first_reward(int stage) {
    Reward reward{{RewardKind::food, 2000.0 + 400 * stage},
                  {RewardKind::wood, 2000.0 + 400 * stage},
                  {RewardKind::gold, 200.0 + 60 * stage}};
    if (stage % 5 == 0) reward.add(RewardKind::skill_scroll, 1);
    return reward;
}

// Paid for each new star, so a stage yields 30 coins in all over its three stars.
Reward rules::exp_star_reward(int stage) {
    Reward reward{
        {RewardKind::speedup_5, 1}, {RewardKind::stone, 500.0 + 100 * stage}, {RewardKind::exp_coins, 10}};
    if (stage % 5 == 0) reward.add(RewardKind::medal, 1);
    return reward;
}

std::string rules::expedition_block(const GameState& state, int stage, const std::vector<HeroId>& heroes) {
    // The range is checked first; after that, one star on the previous stage is enough to open
    // this one.
    if (stage < 1 || stage > EXP_STAGES || (stage > 1 && exp_stars(state, stage - 1) == 0))
        return "Этап ещё закрыт";
    if (exp_tries_left(state) <= 0)
        return text::filled("Попытки на сегодня кончились (%d из %d) — новые после 00:00 UTC", EXP_TRIES,
                            EXP_TRIES);
    return arena::fighters(state, heroes).empty() ? "Выберите героев" : "";
}

ActionResult rules::expedition_fight(GameState& state, int stage, const std::vector<HeroId>& heroes) {
    if (std::string why = expedition_block(state, stage, heroes); !why.empty())
        return ActionResult::refused(std::move(why));
    // Must come before the seed is made, as it resets the tries of an earlier day.
    ExpeditionState& record = record_of(state);
    const std::vector<HeroId> chosen = arena::fighters(state, heroes);
    const BattleResult result = BattleSim::fight(arena::squads(state, chosen), {.groups = exp_enemy(stage)},
                                                 {.seed = hash_of(state.created_at, stage, record.tries)});
    // A defeat uses up a try as well.
    ++record.tries;

    ExpeditionResult done{.win = result.att_win, .stars = stars_of(result)};
    // Read before the new stars are stored, because both rewards depend on the difference.
    const int before = exp_stars(state, stage);
    if (done.stars > 0 && before == 0) add(done.reward, exp_first_reward(stage));
    // Only stars beyond the old best are paid: going from one to three pays twice, and repeating a
    // result pays nothing.
    for (int star = before; star < done.stars; ++star) add(done.reward, exp_star_reward(stage));
    if (done.stars > before) record.stars[key_of(stage)] = done.stars;
    done.replay = replay_for(state, chosen, stage, result);
    give_reward(state, done.reward);
    state.commit();
    return {.got = {json::text(done, Form::wire)}};
}

bool rules::exp_bought(const GameState& state, Id item) {
    const std::optional<ExpeditionState>& record = state.daily.expedition;
    // Purchases of an earlier day may still be in the list, so the day has to be compared as well.
    return record && record->bought_day >= state.today() && std::ranges::count(record->bought, item) > 0;
}

std::string rules::exp_buy_block(const GameState& state, Id id) {
    const ExpeditionItem* const item = item_of(id);
    if (!item) return "Нет такого товара";
    if (exp_bought(state, id)) return "Уже куплено сегодня";
    if (exp_coins(state) < item->cost)
        return text::filled("Не хватает жетонов: нужно %d, есть %d", item->cost, exp_coins(state));
    return "";
}

ActionResult rules::exp_buy(GameState& state, Id id) {
    if (std::string why = exp_buy_block(state, id); !why.empty())
        return ActionResult::refused(std::move(why));
    // Can't be null here: an unknown id has already been refused by `exp_buy_block`.
    const ExpeditionItem& item = *item_of(id);
    ExpeditionState& record = record_of(state);
    // The old list has to go before `bought_day` moves to today, or earlier purchases would count
    // as today's.
    if (record.bought_day < state.today()) record.bought.clear();
    record.bought_day = state.today();
    record.bought.push_back(id);
    record.coins -= item.cost;
    const std::string given = give_reward(state, {{item.kind, static_cast<double>(item.count)}});
    state.commit();
    return {.text = "Куплено: " + given};
}
