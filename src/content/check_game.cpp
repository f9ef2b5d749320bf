/*
 * Checks the main game table for values that would contradict each other, the game's own texts or
 * other tables. Each check receives the loaded Data and a Places collector, and calls
 * places.unless with a condition that must hold and the dotted path to report when it does not.
 * The checks only read Data and share no state, so none depends on another having run first. The
 * table near the end ties each check to a file name and a message, and the span defined last
 * exposes it. A new function does nothing until it has a row there.
 */
#include <algorithm>
#include <cmath>
#include <numeric>

#include "content/check.h"
#include "content/tables.h"

namespace {

using content::holds;
using content::Places;

// Both ends pass, so 0 and 1 are valid shares. NaN fails the comparisons and is reported too.
bool is_share(double value) { return value >= 0 && value <= 1; }

// The tolerance absorbs binary rounding: 0.07 * 100 gives 7.000000000000001, which must still
// count as 7, while 7.5 lies 0.5 from the nearest whole number and fails. The sign is not judged,
// so -3 passes.
bool is_whole(double value) { return std::abs(value - std::round(value)) < 1e-9; }

// Pairs a number with the path reported for it. The path is plain text, so renaming a setting
// means changing it here by hand.
struct Value {
    const char* place;
    double value;
};

// Applies one predicate to a list of labelled numbers and reports each failure under its own path,
// so one bad value does not hide the next. Because sound is a plain function pointer, a lambda
// passed here cannot capture anything.
void expect(Places& places, std::initializer_list<Value> values, bool (*sound)(double)) {
    for (const auto& [place, value] : values) places.unless(sound(value), "{}", place);
}

// Checks that a new player begins with a usable city and with a stock that protection covers.
void start(const Data& data, Places& places) {
    places.unless(data.game.start.buildings.get("town_hall") >= 1, "start.buildings.town_hall");
    // Level 0 means the building is not built yet, so it needs no entry in the building tables.
    // Any other level must exist there.
    for (const auto& [key, level] : data.game.start.buildings)
        places.unless(level == 0 || data.building_level(key, level), "start.buildings.{}", key.text());
    // The comparison is strict: a starting amount equal to the protected amount is already
    // reported.
    for (const auto& [res, amount] : data.game.start.resources)
        places.unless(amount < data.game.pvp.protected_per_town_hall, "start.resources.{}", name_of(res));
}

// Holds the settings for which zero is as wrong as a negative number. Settings that may be zero
// belong in another check.
void positive(const Data& data, Places& places) {
    const GameTable& game = data.game;
    // Braced initialization forbids narrowing from int to double, hence the casts on integer
    // settings. The last entry judges a sum: a train_batch_base of 0 passes when
    // train_batch_per_level is 5, since the total is 5, and a failure is reported under
    // train_batch_base alone.
    expect(places,
           {{"tile_px", game.tile_px},
            {"prod_mult.food", game.prod_mult[Resource::food]},
            {"prod_mult.wood", game.prod_mult[Resource::wood]},
            {"prod_mult.stone", game.prod_mult[Resource::stone]},
            {"prod_mult.gold", game.prod_mult[Resource::gold]},
            {"hero_exp_mult", game.hero_exp_mult},
            {"boss_damage_mult", game.boss_damage_mult},
            {"boss_taken_mult", game.boss_taken_mult},
            {"tiles_per_min_per_speed", game.tiles_per_min_per_speed},
            {"gather_speed_mult", static_cast<double>(game.gather_speed_mult)},
            {"scout_speed", game.scout_speed},
            {"resource_node.gold_factor", game.resource_node.gold_factor},
            {"ai.raider_period_h", game.ai.raider_period_h},
            {"train_batch_base", static_cast<double>(game.train_batch_base + game.train_batch_per_level)}},
           [](double value) { return value > 0; });
    // The path carries no level number, so a failure here says only that some level has a capacity
    // or hourly rate of zero or less.
    for (const Source& node : game.resource_node.levels)
        places.unless(node.capacity > 0 && node.per_hour > 0, "resource_node.levels");
    for (const ActivityTask& task : game.activity.tasks)
        places.unless(task.need > 0, "activity.tasks.{}.need", task.id.text());
}

// Keeps fractions within 0 to 1, then applies tighter or different limits to two settings that the
// common predicate does not fit.
void shares(const Data& data, Places& places) {
    const GameTable& game = data.game;
    expect(places,
           {{"loss.light_share", game.loss.light_share},
            {"heal_cost_share", game.heal_cost_share},
            {"battle.crit_chance", game.battle.crit_chance},
            {"skills.falloff_floor", game.skills.falloff_floor},
            {"ai.attack_share", game.ai.attack_share},
            {"pvp.loot_share", game.pvp.loot_share},
            {"wall.burn_share", game.wall.burn_share},
            {"wall.regen_share", game.wall.regen_share},
            {"wall.hit_cap", game.wall.hit_cap},
            {"kingdom.help_share", game.kingdom.help_share},
            {"kingdom.dur_regen_share", game.kingdom.dur_regen_share},
            {"kingdom.land_speed", game.kingdom.land_speed}},
           is_share);
    // Strictly below 1, because a reduction of 1 would cancel damage completely.
    places.unless(game.heroes.caps.dmg_reduce < 1, "heroes.caps.dmg_reduce");
    // This is a multiplier and not a share: 1 leaves a critical hit no stronger than a normal one,
    // and 3 is the highest accepted value.
    places.unless(game.battle.crit_mult >= 1 && game.battle.crit_mult <= 3, "battle.crit_mult");
}

// Fractions of an hour are rejected because the player is shown whole hours: 8 passes and 8.5 does
// not.
void whole_hours(const Data& data, Places& places) {
    const GameTable& game = data.game;
    expect(places,
           {{"ai.player_shield_h", game.ai.player_shield_h},
            {"pvp.newbie_shield_h", game.pvp.newbie_shield_h},
            {"pvp.loser_shield_h", game.pvp.loser_shield_h},
            {"wall.relocate_shield_h", game.wall.relocate_shield_h},
            {"kingdom.ring_move_shield_h", game.kingdom.ring_move_shield_h}},
           is_whole);
}

// Scales each fraction by 100 before testing it, so 0.15 passes as 15 and 0.155 fails as 15.5. Two
// of these settings also go through shares, which limits their range; this check looks only at the
// rounding. An unset march_terrain_cap counts as 0 and passes.
void whole_percents(const Data& data, Places& places) {
    const GameTable& game = data.game;
    expect(places,
           {{"hero_profile_bonus_per_level", game.hero_profile_bonus_per_level * 100},
            {"wall_def_per_level", game.wall_def_per_level * 100},
            {"heroes.star_bonus", game.heroes.star_bonus * 100},
            {"pvp.loot_share", game.pvp.loot_share * 100},
            {"kingdom.land_speed", game.kingdom.land_speed * 100},
            {"kingdom.march_terrain_cap", game.kingdom.march_terrain_cap.value_or(0) * 100}},
           is_whole);
}

/// What the game's own texts say.
void told_values(const Data& data, Places& places) {
    // Here value comes from the loaded table and told is the number the texts promise. Changing
    // either side alone makes the check fail, so a balance change has to update the setting, the
    // texts and this list together.
    struct Told {
        const char* place;
        double value, told;
    };
    const GameTable& game = data.game;
    const auto& kill_share = game.loss.kill_share;
    // The medal_cost row compares the number of entries, not a price. The free_every_s row expects
    // 4 * 3600 = 14400 seconds, which is four hours.
    const Told all[] = {
        {"heroes.dup_shards", static_cast<double>(game.heroes.dup_shards), 10},
        {"medal_cost", static_cast<double>(game.medal_cost.size()), 5},
        {"summon.new_hero_weight", game.summon.new_hero_weight, 2},
        {"summon.silver.free_every_s", game.summon.silver.free_every_s, 4 * 3600},
        {"summon.silver.free_stack", static_cast<double>(game.summon.silver.free_stack), 2},
        {"loss.kill_share.pve", kill_share[LossKind::pve], 0},
        {"loss.kill_share.home", kill_share[LossKind::home], 0},
        {"loss.kill_share.field", kill_share[LossKind::field], 0},
        {"loss.kill_share.half", kill_share[LossKind::half], 0.5},
        {"wall.burn_s", game.wall.burn_s, 1800},
        {"wall.regen_after_s", game.wall.regen_after_s, 600},
        {"ruins_stay_s", game.ruins_stay_s, 60},
        {"pvp.newbie_shield_h", game.pvp.newbie_shield_h, 72},
        {"kingdom.help_share", game.kingdom.help_share, 0.01},
        {"kingdom.help_min_s", game.kingdom.help_min_s, 60},
        {"kingdom.help_max", static_cast<double>(game.kingdom.help_max), 10},
        {"kingdom.dur_regen_after_s", game.kingdom.dur_regen_after_s, 600},
    };
    // The comparison is exact, with no tolerance. It suits settings written as the same decimal as
    // the constant, such as 0.01; a value reached by arithmetic could differ in its last bit and
    // be reported.
    for (const auto& [place, value, told] : all) places.unless(value == told, "{}", place);
    // The pity gift has three parts, so it cannot be a row above. Kind, rarity and amount must
    // match together: three rare shards.
    const Give& pity = game.summon.silver.pity.give;
    places.unless(pity.kind == Give::Kind::shards && pity.rarity == Rarity::rare && pity.shards == 3,
                  "summon.silver.pity.give");
}

// Tier levels count from 1. The first tier must be open at level 1, there must be exactly TIERS
// entries, and later tiers may share a level but never open earlier than the one before.
void unlocks(const Data& data, Places& places) {
    const auto& levels = data.game.tier_unlock_level;
    places.unless(levels.top() == TIERS && levels.at(1) == 1 && std::ranges::is_sorted(levels),
                  "tier_unlock_level");
    // A siege unlock above the highest town hall level could never be reached, so that level has
    // to exist in the building table.
    places.unless(data.building_level("town_hall", data.game.siege_unlock_town_hall),
                  "siege_unlock_town_hall");
}

// A hero starts with one star, so a rarity with 5 stars needs 4 prices. Equal neighbouring prices
// pass, falling ones do not. The signed size keeps the comparison correct even if stars is 0 and
// the right side becomes -1.
void star_costs(const Data& data, Places& places) {
    for (const Rarity rarity : {Rarity::common, Rarity::rare, Rarity::epic, Rarity::legendary}) {
        const auto& cost = data.game.heroes.star_cost[rarity];
        places.unless(std::ssize(cost) == data.game.heroes.rarity[rarity].stars - 1 &&
                          std::ranges::all_of(cost, [](int shards) { return shards > 0; }) &&
                          std::ranges::is_sorted(cost),
                      "heroes.star_cost.{}", name_of(rarity));
    }
}

// The second slot must open later than the first, and each hero must be able to reach it. With
// slots at 10 and 20, a hero whose max_level is 15 fails the check.
void card_slots(const Data& data, Places& places) {
    const auto [first, second] = data.game.skills.slot_levels;
    places.unless(first < second &&
                      std::ranges::all_of(
                          data.heroes, [last = second](const Hero& hero) { return hero.max_level >= last; }),
                  "skills.slot_levels");
}

// Checks that chances and mixes add up to a whole. Chest rates are percentages and total 100,
// while card rates and the army mix are fractions and total 1.
void sums(const Data& data, Places& places) {
    // Adding decimals leaves a rounding error: ten times 0.1 sums to 0.9999999999999999, which an
    // exact comparison with 1 would reject.
    const auto is = [](double sum, double told) { return std::abs(sum - told) < 1e-9; };
    const GameTable& game = data.game;
    const auto percent = [](const std::vector<Chance>& rates) {
        double sum = 0;
        for (const Chance& chance : rates) sum += chance.percent;
        return sum;
    };
    const auto& cards = game.skills.summon.rates;
    places.unless(is(percent(game.summon.silver.rates), 100), "summon.silver.rates");
    places.unless(is(percent(game.summon.gold.rates), 100), "summon.gold.rates");
    // The initial value must stay 0.0. With an int 0, accumulate would keep its running total as
    // int and cut off the fraction at each step.
    places.unless(is(std::accumulate(cards.begin(), cards.end(), 0.0), 1), "skills.summon.rates");
    places.unless(is(army_size(game.ai.army_mix), 1), "ai.army_mix");
}

void chests(const Data& data, Places& places) {
    const SummonTable& summon = data.game.summon;
    places.unless(holds(summon.multi, 1) && holds(summon.multi, 10), "summon.multi");
    // The epic guarantee has to come before the legendary one, so equal counts are reported as
    // well.
    places.unless(summon.gold.pity_epic < summon.gold.pity_legendary, "summon.gold.pity_epic");
    places.unless(summon.silver.pity.every > 0, "summon.silver.pity.every");
    // At least one gold rate must give a legendary hero. Legendary shards alone do not satisfy
    // this.
    places.unless(std::ranges::any_of(summon.gold.rates,
                                      [](const Chance& chance) {
                                          return chance.give.kind == Give::Kind::hero &&
                                                 chance.give.rarity == Rarity::legendary;
                                      }),
                  "summon.gold.rates");
}

// Makes sure a drawn hero can be delivered to a player of any race: for each hero chance, each
// race needs someone of that rarity who is allowed in chests. Chances of another kind pass at
// once.
void chest_heroes(const Data& data, Places& places) {
    const SummonTable& summon = data.game.summon;
    // Pointers are used because an initializer list copies its elements, and the rate lists need
    // not be copied.
    for (const auto& [chest, rates] :
         {std::pair{"silver", &summon.silver.rates}, std::pair{"gold", &summon.gold.rates}})
        for (const Chance& chance : *rates)
            for (const Race race : RACE_KEYS)
                places.unless(chance.give.kind != Give::Kind::hero ||
                                  std::ranges::any_of(data.race_heroes(race),
                                                      [&](const Hero* hero) {
                                                          return hero->rarity == chance.give.rarity &&
                                                                 hero->in_chests();
                                                      }),
                              "summon.{}.rates ({}, {})", chest, name_of(chance.give.rarity), name_of(race));
}

// Both rally tables are keyed by boss, and a key that names no behemoth is reported for each table
// that contains it.
void rallies(const Data& data, Places& places) {
    for (const auto& list : {data.game.rally.squads, data.game.rally.hero_level})
        for (const auto& [boss, value] : list) places.unless(data.behemoth(boss), "rally ({})", boss.text());
}

// Mana is excluded from ordinary nodes. Levels count from 1, and a higher level may equal the
// previous one but may not be poorer in either capacity or hourly rate.
void nodes(const Data& data, Places& places) {
    const NodeRules& rules = data.game.resource_node;
    places.unless(!rules.kinds.empty() && !holds(rules.kinds, Resource::mana), "resource_node.kinds");
    places.unless(rules.levels.top() >= 2, "resource_node.levels");
    // Stops one short of the top because it reads level + 1. The higher level of a bad pair is the
    // one reported: if level 3 holds less than level 2, the path ends in 3.
    for (int level = 1; level < rules.levels.top(); ++level)
        places.unless(rules.levels.at(level).capacity <= rules.levels.at(level + 1).capacity &&
                          rules.levels.at(level).per_hour <= rules.levels.at(level + 1).per_hour,
                      "resource_node.levels.{}", level + 1);
}

// Each mana spring level needs a guard entry, and spare guard levels beyond those are allowed.
// Strength is compared by total army size alone, so a change in troop types goes unnoticed here.
void spring_guards(const Data& data, Places& places) {
    const auto& guards = data.game.mana_guards;
    places.unless(guards.top() >= data.resources.mana_points.top(), "mana_guards");
    for (int level = 1; level < guards.top(); ++level)
        places.unless(army_size(guards.at(level)) <= army_size(guards.at(level + 1)), "mana_guards.{}",
                      level + 1);
}

void ai_names(const Data& data, Places& places) {
    for (const auto& [city, bonus] : data.game.ai.wall_def_bonus)
        places.unless(data.ai_city(city), "ai.wall_def_bonus.{}", city.text());
    places.unless(!data.game.ai.warning_min.empty(), "ai.warning_min");
}

// The same limit is stored in two places, and they must agree. The start check compares against
// the pvp copy only, so this equality makes its result hold for the ai copy too.
void protected_stock(const Data& data, Places& places) {
    places.unless(data.game.ai.protected_per_town_hall == data.game.pvp.protected_per_town_hall,
                  "ai.protected_per_town_hall");
}

// Makes sure that one defeat cannot bring a full wall down, at each wall level. If there is no
// wall building, nothing is checked.
void walls_stand(const Data& data, Places& places) {
    const WallRules& rules = data.game.wall;
    const Building* const wall = data.building("wall");
    if (!wall) return;
    for (int level = 1; level <= wall->levels.top(); ++level) {
        const double dur = wall->levels.at(level).dur;
        // Converts burning into a fraction of the wall: minutes of fire times the larger of the
        // relative and the absolute loss per minute. With burn_s 1800, burn_share 0.01,
        // burn_min_abs 20 and dur 1000, that is 30 * max(0.01, 0.02) = 0.6, so hit_cap must stay
        // below 0.4. The absolute minimum weighs more on weak walls, which is why each level is
        // tested.
        const double burnt = rules.burn_s / 60 * std::max(rules.burn_share, rules.burn_min_abs / dur);
        // The second condition keeps the smallest hit within the cap: with hit_cap 0.2 and dur
        // 1000, hit_min may be at most 200.
        places.unless(rules.hit_cap + burnt < 1 && rules.hit_min <= rules.hit_cap * dur, "wall (уровень {})",
                      level);
    }
}

// Both calendars last seven days and end with their main prize. The size is tested first, so
// back() is not called on an empty list.
void days(const Data& data, Places& places) {
    const auto& daily = data.game.daily;
    places.unless(daily.size() == 7 && daily.back().find(RewardKind::medal), "daily");
    const auto& path = data.game.rookie_path.days;
    places.unless(path.size() == 7 && path.back().reward.find(RewardKind::hero), "rookie_path.days");
}

// The tasks must be worth at least 100 points together and the last chest may ask for at most 100,
// so no chest costs more than the tasks can give.
void activity(const Data& data, Places& places) {
    const ActivityRules& rules = data.game.activity;
    int points = 0;
    for (const ActivityTask& task : rules.tasks) points += task.pts;
    places.unless(points >= 100, "activity.tasks");
    // With less_equal, is_sorted rejects equal neighbours: thresholds 20, 40, 60 pass, but 20, 40,
    // 40 fail. The empty test must come before front() and back().
    places.unless(!rules.chests.empty() && rules.chests.front().at == 20 && rules.chests.back().at <= 100 &&
                      std::ranges::is_sorted(rules.chests, std::less_equal{}, &ActivityChest::at),
                  "activity.chests");
}

// There must be enough items to fill the offers. VIP thresholds start at 0, so a player who has
// nothing still has a level, and rise strictly, with one bonus for each.
void shop(const Data& data, Places& places) {
    const ShopRules& rules = data.game.shop;
    places.unless(std::ssize(rules.items) >= rules.offers, "shop.items");
    places.unless(rules.vip.size() == rules.vip_bonus.size() && !rules.vip.empty() &&
                      rules.vip.front() == 0 && std::ranges::is_sorted(rules.vip, std::less_equal{}),
                  "shop.vip");
}

void alliance_land(const Data& data, Places& places) {
    const KingdomRules& rules = data.game.kingdom;
    places.unless(rules.rally_wait_s.size() >= 2 && holds(rules.rally_wait_s, 600), "kingdom.rally_wait_s");
    places.unless(army_size(rules.flag_guard) > 0, "kingdom.flag_guard");
    places.unless(army_size(rules.fort_guard) > 0, "kingdom.fort_guard");
    // The host is stored bare, without a scheme such as the part before "://", and may not be
    // empty.
    places.unless(rules.host.find("://") == std::string::npos && !rules.host.empty(), "kingdom.host");
    places.unless(rules.city_edge.base[Race::humans].size() >= 3, "kingdom.city_edge.base.humans");
}

// Each row holds the data file, the message shown for a failure and the check that finds it. One
// message serves all the conditions in its function, so a condition added there should still fit
// the text.
constexpr content::Rule ROWS_OF_GAME[] = {
    {"game.json", "новичку нужна ратуша, существующие уровни и запас меньше защищённого", start},
    {"game.json", "значение должно быть больше нуля", positive},
    {"game.json", "доля должна быть от 0 до 1, а множитель в своих пределах", shares},
    {"game.json", "игрок видит часы, поэтому число должно быть целым", whole_hours},
    {"game.json", "игрок видит проценты, поэтому их число должно быть целым", whole_percents},
    {"game.json", "тексты игры называют другое значение", told_values},
    {"game.json", "такого уровня нет, или уровни не растут", unlocks},
    {"game.json", "цен должно быть на одну меньше, чем звёзд, и они растут", star_costs},
    {"game.json", "уровни должны расти и быть у каждого героя", card_slots},
    {"game.json", "сумма долей неверна", sums},
    {"game.json", "сундукам нужны 1 и 10 штук, верные подарки по порядку и легендарный герой", chests},
    {"game.json", "у расы нет такого героя для сундука", chest_heroes},
    {"game.json", "такого чудища нет", rallies},
    {"game.json", "нужны ресурсы без маны и два уровня или больше, каждый не беднее прежнего", nodes},
    {"game.json", "нужна стража для каждого уровня источников, не слабее прежней", spring_guards},
    {"game.json", "такого города нет, или нет времени предупреждения", ai_names},
    {"game.json", "защищённый запас должен быть один и тот же в ai и pvp", protected_stock},
    {"game.json", "одно поражение не должно валить целую стену", walls_stand},
    {"game.json", "нужны семь дней и главная награда в последний", days},
    {"game.json", "нужны известные счётчики, 100 очков и сундуки по порядку, первый на 20", activity},
    {"game.json", "мало товаров, или уровни VIP не сходятся", shop},
    {"game.json", "такие значения не подходят королевству", alliance_land},
};

}  // namespace

// The span only points at the static array above, so constinit can guarantee that it is ready
// before any dynamic initialization reads it.
constinit const std::span<const content::Rule> content::GAME_RULES = ROWS_OF_GAME;
