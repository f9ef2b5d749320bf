/*
 * Opens silver and gold chests for keys or for nothing, and hands out what they hold. A summon
 * checks the price, pays, and then for each chest raises its counters, takes a row of the table or
 * a guaranteed gift, picks a hero by weight and gives him before the next chest is drawn. The
 * counters in `state.daily.summon` feed both the random numbers and the guarantees. Free silver
 * chests are worked out on demand from a stored count and time; `settle_summons` starts that time
 * and converts older counts.
 */
#include "game/heroes/summons.h"

#include "base/format.h"
#include "content/game.h"
#include "content/heroes.h"
#include "game/heroes/draws.h"
#include "game/heroes/heroes.h"
#include "game/progress/rewards.h"

namespace {

/// In older records every tenth gold chest was the one with an epic hero.
constexpr int OLD_PITY = 10;

// These two live as long as the program because `Luck` keeps a reference to its gift; a temporary
// would be gone before `draw_chest` reads it.
const Give LEGENDARY{.kind = Give::Kind::hero, .rarity = Rarity::legendary};
const Give EPIC{.kind = Give::Kind::hero, .rarity = Rarity::epic};

bool is_hero(const Give& give, Rarity rarity) {
    return give.kind == Give::Kind::hero && give.rarity == rarity;
}

/// A whole hero of that rarity or better.
bool is_epic(const Give& give) { return is_hero(give, Rarity::epic) || is_hero(give, Rarity::legendary); }

const SummonTable& table() { return data().game.summon; }

std::int64_t free_every() { return math::to_int<std::int64_t>(table().silver.free_every_s); }

/// The free silver chests as they are now. They pile up while nobody looks.
struct FreeSilver {
    int waiting;
    std::int64_t next;  ///< 0 while they are all there
};

FreeSilver free_silver(const GameState& state) {
    const SummonState& counts = state.daily.summon;
    const std::int64_t now = state.now();
    const int room = table().silver.free_stack - counts.silver_free;
    // Either the stack is full or the next chest is not due yet, so the stored values still hold.
    if (room <= 0 || now < counts.silver_at) return {counts.silver_free, counts.silver_at};
    // The chest due at `silver_at` is the 1, and each full period since adds another. With a
    // period of 100, a due time of 1000 and now at 1250, that is 1 + 2 = 3 chests, and the next
    // comes at 1300.
    const std::int64_t more = 1 + (now - counts.silver_at) / free_every();
    if (more >= room) return {table().silver.free_stack, 0};
    return {counts.silver_free + static_cast<int>(more), counts.silver_at + more * free_every()};
}

/// A wait in words, its minutes rounded up.
std::string wait_text(std::int64_t seconds) {
    // 61 seconds make 2 minutes, and a wait of 0 still reads as 1.
    const std::int64_t minutes = std::max<std::int64_t>(1, (seconds + 59) / 60);
    return minutes < 60 ? text::filled("%d мин", minutes)
                        : text::filled("%d ч %d мин", minutes / 60, minutes % 60);
}

/// Takes a free chest where one is enough, else keys.
void pay_chests(GameState& state, Chest chest, int count) {
    SummonState& counts = state.daily.summon;
    if (count > 1 || !rules::summon_free(state, chest)) {
        counts.keys(chest) -= count;
    } else if (chest == Chest::gold) {
        counts.gold_day = state.today();
    } else {
        // `summon_free` has just found a chest waiting, so the count cannot fall below 0. A wait
        // that already runs keeps its time; after a full stack, where none runs, a whole new one
        // starts now.
        const auto [waiting, next] = free_silver(state);
        counts.silver_free = waiting - 1;
        counts.silver_at = next > 0 ? next : state.now() + free_every();
    }
}

/// The row of a chest's table that a number falls on. Legendary heroes can be likelier than it says.
const Give& give_at(const std::vector<Chance>& rates, double luck, double more_legendary = 0) {
    // Walks the table in percent, taking off the width of each row passed. With rows of 60, 30 and
    // 10, a luck of 0.75 leaves 75 - 60 = 15, which falls in the second. Extra width for legendary
    // heroes pushes the rows after them back, so the end of the table loses what they gain.
    double left = luck * 100;
    for (const auto& [percent, give] : rates) {
        const double width = percent + (is_hero(give, Rarity::legendary) ? more_legendary : 0);
        if (left < width) return give;
        left -= width;
    }
    // Reached when the widths add up to less than the number, if only by rounding. The table must
    // not be empty.
    return rates.back().give;
}

struct Luck {
    const Give& give;
    Pity pity = Pity::none;
};

Luck open_silver(SummonState& counts, double luck) {
    const SilverChest& chest = table().silver;
    // With a guarantee every 10 chests, nine go by the table and the tenth brings the gift,
    // whatever the luck was.
    if (++counts.since_silver < chest.pity.every) return {give_at(chest.rates, luck)};
    counts.since_silver = 0;
    return {chest.pity.give, Pity::silver};
}

Luck find_gold(const SummonState& counts, double luck) {
    const GoldChest& chest = table().gold;
    // The counts already include this chest. The legendary guarantee goes first, so it wins when
    // both are due.
    if (counts.since_legendary >= chest.pity_legendary) return {LEGENDARY, Pity::legendary};
    // The first raised chest is the one where the count reaches `soft_legendary_from`: from 40 on,
    // a count of 42 gives 3 steps of extra chance.
    const int soft = std::max(0, counts.since_legendary - chest.soft_legendary_from + 1);
    const Give& give = give_at(chest.rates, luck, chest.soft_legendary_step * soft);
    // Looked at after the table, so that a legendary hero drawn by luck is not replaced by an epic
    // one, and a lucky epic hero is not marked as guaranteed.
    if (!is_epic(give) && counts.since_epic >= chest.pity_epic) return {EPIC, Pity::epic};
    return {give};
}

Luck open_gold(SummonState& counts, double luck) {
    // Both counts rise before the draw, since `find_gold` expects this chest in them. An epic hero
    // then clears the first alone, a legendary one clears both; shards clear neither.
    ++counts.since_epic;
    ++counts.since_legendary;
    const Luck found = find_gold(counts, luck);
    if (is_hero(found.give, Rarity::legendary)) counts.since_legendary = 0;
    if (is_epic(found.give)) counts.since_epic = 0;
    return found;
}

/// One of the people's heroes of a rarity, by a number. Those whom the player lacks come more often. Empty
/// when there are none.
template <class Roll>
HeroId hero_at(const GameState& state, Rarity rarity, Roll pick) {
    const auto weight = [&](const Hero& hero) {
        if (hero.rarity != rarity || !hero.in_chests()) return 0.0;
        return state.heroes.contains(hero.id) ? 1.0 : table().new_hero_weight;
    };
    const auto& heroes = data().race_heroes(state.race);
    double all = 0;
    for (const Hero* const hero : heroes) all += weight(*hero);
    // Leaves before `pick` is called, so no number is taken when nobody can come.
    if (all <= 0) return {};
    // Say two owned heroes weigh 1 each and a new one after them weighs 2: a number of 0.6 gives
    // 2.4 of 4, and 0.4 is left at the new one, who is chosen.
    double left = pick() * all;
    HeroId last;
    for (const Hero* const hero : heroes) {
        const double width = weight(*hero);
        if (width <= 0) continue;
        // Remembers the last hero who can come, so that rounding at the end of the walk still
        // yields a valid one.
        last = hero->id;
        if (left < width) break;
        left -= width;
    }
    return last;
}

/// Gives the player what a chest held, but for items, which come together at the end.
void take(GameState& state, SummonRow& row, Reward& items) {
    switch (row.type) {
        case SummonType::hero:
            // Whether he was full is known only on giving, so it is written back into the row,
            // which must happen before the rows are sent.
            row.was_full = rules::give_hero(state, row.id).was_full;
            break;
        case SummonType::shard:
            row.was_full = rules::give_hero_shards(state, row.id, row.count).was_full;
            break;
        case SummonType::medal:
            state.medals += row.count;
            break;
        case SummonType::item:
            for (const RewardPart& part : row.give) items.add(part.kind, part.amount);
            break;
    }
}

}  // namespace

bool rules::summon_free(const GameState& state, Chest chest) {
    if (chest == Chest::gold) return state.daily.summon.gold_day < state.today();
    return free_silver(state).waiting > 0;
}

std::int64_t rules::summon_free_at(const GameState& state, Chest chest) {
    if (chest == Chest::gold) return state.now() + day_left(state.sys_time());
    return free_silver(state).next;
}

int rules::summon_silver_left(const GameState& state) {
    // With a guarantee every 10 and 7 chests since, 3 are left. The least is 1, the very next
    // chest.
    return std::max(1, table().silver.pity.every - state.daily.summon.since_silver);
}

int rules::summon_epic_left(const GameState& state) {
    return std::max(1, table().gold.pity_epic - state.daily.summon.since_epic);
}

int rules::summon_leg_left(const GameState& state) {
    return std::max(1, table().gold.pity_legendary - state.daily.summon.since_legendary);
}

std::string rules::summon_why(const GameState& state, Chest chest, int count) {
    if (std::ranges::find(table().multi, count) == table().multi.end()) return "Такого сундука нет";
    if (count == 1 && summon_free(state, chest)) return "";
    const int have = state.daily.summon.keys(chest);
    if (have >= count) return "";
    if (count > 1) return text::filled("Нужно %d ключей, есть %d", count, have);
    // Only a single chest with neither a free one nor a key gets here, so there is a wait to tell.
    return text::filled("Ключей нет — бесплатный сундук откроется через %s",
                        wait_text(summon_free_at(state, chest) - state.now()));
}

ActionResult rules::summon(GameState& state, Chest chest, int count) {
    if (std::string why = summon_why(state, chest, count); !why.empty())
        return ActionResult::refused(std::move(why));
    const bool draws = state.mode != GameState::Mode::predicting;
    const std::string salt = draws ? summon_salt(state) : "";
    // Without a salt nothing can be drawn, so it stops before keys are taken.
    if (draws && salt.empty()) return ActionResult::refused();
    pay_chests(state, chest, count);
    state.daily.summon.opened += count;
    if (!draws) {
        state.touch();
        return {};
    }

    std::vector<SummonRow> rows;
    Reward items;
    // Each chest is given before the next is drawn, so a hero from the first already counts as
    // owned for the second, in his weight and in `is_new`.
    for (int i = 0; i < count; ++i) take(state, rows.emplace_back(draw_chest(state, salt, chest)), items);
    if (!items.empty()) give_reward(state, items);
    // Must come before the rows are moved into `last`.
    ActionResult result{.got = {json::text(rows, Form::wire)}};
    state.daily.summon.last = {state.daily.summon.opened, std::move(rows)};
    state.commit();
    return result;
}

SummonSummary rules::summon_summary(const std::vector<SummonRow>& rows) {
    SummonSummary sum;
    for (const SummonRow& row : rows) {
        sum.guaranteed |= row.pity != Pity::none;
        // A hero's row has a count of 1, but one whom the player already had is worth a fixed
        // number of shards, or as many medals when he was full.
        const int count = row.type == SummonType::hero ? hero_dup_shards() : row.count;
        if (row.type == SummonType::item)
            for (const RewardPart& part : row.give) sum.items.add(part.kind, part.amount);
        else if (row.is_new)
            sum.new_hero = sum.new_hero.empty() ? row.id : sum.new_hero;
        else if (row.type == SummonType::medal || row.was_full)
            sum.medals += count;
        else
            sum.shards[row.id] += count;
    }
    return sum;
}

SummonRow rules::draw_chest(GameState& state, std::string_view salt, Chest chest) {
    SummonState& counts = state.daily.summon;
    const bool is_silver = chest == Chest::silver;
    // Each kind of chest has its own count, so opening silver ones does not shift the numbers of
    // gold ones.
    const int n = ++(is_silver ? counts.silver_opened : counts.gold_opened);
    const auto number = [&](std::string_view tag) {
        return roll(salt, state.uid.text(), name_of(chest), n, tag);
    };
    const double luck = number("");
    const auto [give, pity] = is_silver ? open_silver(counts, luck) : open_gold(counts, luck);
    if (give.kind == Give::Kind::items) return {.type = SummonType::item, .pity = pity, .give = give.items};

    const bool is_whole = give.kind == Give::Kind::hero;
    const HeroId id = hero_at(state, give.rarity, [&] { return number("pick"); });
    // Nobody of that rarity can come, so medals do instead, as many as the shards would have been.
    if (id.empty())
        return {.type = SummonType::medal,
                .count = is_whole ? table().dup_shards : give.shards,
                .pity = pity,
                .rarity = give.rarity};
    return {.type = is_whole ? SummonType::hero : SummonType::shard,
            .id = id,
            .count = is_whole ? 1 : give.shards,
            .is_new = is_whole && !state.heroes.contains(id),
            .pity = pity,
            .rarity = give.rarity};
}

void rules::settle_summons(GameState& state) {
    SummonState& counts = state.daily.summon;
    if (counts.since_epic < 0) {
        // The gold count is settled first because the next two lines build on it. With 50 chests
        // opened and 37 of them gold, silver gets 13 and `since_epic` becomes 7, which also keeps
        // this block from running again.
        counts.gold_opened = std::max(counts.gold_opened, std::exchange(counts.old_gold, 0));
        counts.silver_opened = std::max(counts.silver_opened, counts.opened - counts.gold_opened);
        counts.since_epic = counts.gold_opened % OLD_PITY;
    }
    // A time of 0 would otherwise be read by `free_silver` as long past, and the stack would fill
    // at once.
    if (counts.silver_free < table().silver.free_stack && counts.silver_at == 0)
        counts.silver_at = state.now() + free_every();
}
