#include "game/city/troops.h"

#include "base/format.h"
#include "content/game.h"
#include "content/research.h"
#include "content/troops.h"
#include "game/city/buildings.h"
#include "game/city/research.h"
#include "game/city/resources.h"
#include "game/untold.h"

namespace {

constexpr std::array<std::string_view, TIERS> TIER_SIGNS{"I", "II", "III"};

/// Higher tiers also need this research, one level each.
ResearchId veterans() { return ResearchId("veterans"_id); }

bool is_open(const GameState& state, TroopType type, int tier) {
    if (tier < 1 || tier > TIERS) return false;
    const GameTable& game = data().game;
    const int level = rules::building_level(state, rules::troop_building(type));
    if (level < 1) return false;
    if (type == TroopType::siege &&
        rules::building_level(state, rules::TOWN_HALL) < game.siege_unlock_town_hall)
        return false;
    return level >= game.tier_unlock_level.at(tier) && rules::research_level(state, veterans()) >= tier - 1;
}

void end_train(GameState& state, std::size_t place, std::int64_t) {
    const TrainEntry entry = take_entry(state.train_queue, place);
    state.troops[entry.key] += entry.count;
    state.stats[Counter::trained] += entry.count;
    state.toast(text::filled(Toast::TRAINED, data().troop_name(entry.key.type, state.race), entry.count));
    state.sound("done");
}

}  // namespace

BuildingId rules::troop_building(TroopType type) { return data().troops.units[type].building; }

std::vector<int> rules::tiers_available(const GameState& state, TroopType type) {
    std::vector<int> open;
    for (int tier = 1; tier <= TIERS; ++tier)
        if (is_open(state, type, tier)) open.push_back(tier);
    return open;
}

std::string rules::tier_block(const GameState& state, TroopType type, int tier) {
    if (is_open(state, type, tier)) return "";
    const std::string_view sign = TIER_SIGNS.at(static_cast<std::size_t>(tier - 1));
    const BuildingId building = troop_building(type);
    const int needed = data().game.tier_unlock_level.at(tier);
    if (building_level(state, building) < needed)
        return text::filled("Ярус %s — с уровня %d здания «%s»", sign, needed,
                            data().building_name(building, state.race));
    if (research_level(state, veterans()) < tier - 1)
        return state.bw(text::filled("Ярус %s — нужно исследование «%s» %d ур. в академии", sign,
                                     data().research.list.at(veterans()).name, tier - 1));
    return text::filled("Ярус %s пока закрыт", sign);
}

Resources rules::train_cost(const GameState& state, TroopType type, int tier, double n) {
    const double share = std::max(0.0, 1 + race_bonus(state, Bonus::troop_cost));
    const double factor = data().game.troop_cost_mult * n * share;
    Resources cost;
    for (const auto& [res, amount] : data().troop_tier(type, tier).cost)
        if (amount > 0) cost[res] = math::round_up(amount * factor);
    return cost;
}

std::int64_t rules::train_time(const GameState& state, TroopType type, int tier, int n) {
    const double seconds = data().troop_tier(type, tier).train_s * n * data().game.train_time_factor *
                           (1 - research_bonus(state, Bonus::train_speed));
    return math::to_int<std::int64_t>(std::max(1.0, math::round_up(seconds)));
}

int rules::train_batch_max(const GameState& state, TroopType type) {
    return data().game.train_batch_base +
           data().game.train_batch_per_level * building_level(state, troop_building(type));
}

const TrainEntry* rules::train_entry(const GameState& state, BuildingId building) {
    const auto found = std::ranges::find(state.train_queue, building, &TrainEntry::building);
    return found == state.train_queue.end() ? nullptr : &*found;
}

std::string rules::train_block(const GameState& state, TroopType type, int tier, int n) {
    if (n <= 0) return "Выберите число бойцов";
    if (!is_open(state, type, tier)) return "Ярус закрыт";
    if (train_entry(state, troop_building(type))) return "Здание уже обучает";
    if (const int most = train_batch_max(state, type); n > most)
        return text::filled("Не больше %d за раз", most);
    if (!can_afford(state, train_cost(state, type, tier, n))) return "Не хватает ресурсов";
    return "";
}

bool rules::start_train(GameState& state, TroopType type, int tier, int n) {
    if (!train_block(state, type, tier, n).empty()) return false;
    pay(state, train_cost(state, type, tier, n));
    const std::int64_t now = state.now();
    state.train_queue.push_back(
        {{now, now + train_time(state, type, tier, n)}, troop_building(type), {type, tier}, n});
    state.commit();
    return true;
}

void rules::offer_training(const GameState& state, NextEvent& next) {
    for (std::size_t i = 0; i < state.train_queue.size(); ++i)
        if (!is_untold(state, state.train_queue[i])) next.offer(state.train_queue[i].end, end_train, i);
}

std::int64_t rules::troops_total(const Army& army) { return math::to_int<std::int64_t>(army_size(army)); }

void rules::add_to(Army& army, const Army& more) {
    for (const auto& [troop, count] : more) army[troop] += count;
}
