/*
 * Draws skill cards for scrolls, or one a day for nothing. A summon goes from the check through
 * the payment to one draw for each card, and every draw raises the count that feeds its random
 * numbers and decides when a better card is sure. In predicting mode the payment alone is made,
 * and no card is drawn or counted.
 */
#include "game/heroes/skill_hall.h"

#include "base/format.h"
#include "base/text.h"
#include "content/game.h"
#include "game/heroes/draws.h"
#include "game/heroes/skill_cards.h"

namespace {

constexpr int MANY = 10;

}  // namespace

CardId rules::draw_card(GameState& state, std::string_view salt) {
    const CardSummonRules& chances = data().game.skills.summon;
    // Raised before the first number is taken, since it goes into each of them.
    const int n = ++state.daily.summon.cards_drawn;
    const auto number = [&](std::string_view tag) { return roll(salt, state.uid.text(), "skill", n, tag); };
    const auto [common, rare, epic] = chances.rates;
    // A card that is sure to be better than common falls on the rest of the table alone.
    const bool is_sure = n % std::max(1, chances.pity) == 0;
    // With shares of 0.7, 0.25 and 0.05, a number of 0.5 on a sure card gives 0.7 + 0.5 * 0.3 =
    // 0.85, which is rare.
    const double luck = is_sure ? common + number("") * (rare + epic) : number("");
    const Rarity rarity = luck < common ? Rarity::common : luck < common + rare ? Rarity::rare : Rarity::epic;
    std::vector<CardId> pool;
    for (const SkillCard& card : data().cards)
        if (card.rarity == rarity && (card.race == Race::none || card.race == state.race))
            pool.push_back(card.id);
    // A number below 1 keeps the index inside the pool: 0.99 with 3 cards gives 2.
    return pool.at(static_cast<std::size_t>(number("pick") * static_cast<double>(pool.size())));
}

bool rules::free_today(const GameState& state) { return state.daily.summon.card_day < state.today(); }

std::string rules::skill_summon_why(const GameState& state, int count, bool free) {
    // So 4 means one card and 25 means ten. `skill_summon` rounds in the same way, and must, or it
    // would take another price than was checked here.
    count = count >= MANY ? MANY : 1;
    if (free) {
        if (count > 1) return "Бесплатный призыв — один";
        return free_today(state) ? "" : "Бесплатный уже был сегодня";
    }
    const int have = state.daily.summon.scrolls;
    if (have >= count) return "";
    return have < 1 ? "Нет свитков" : text::filled("Свитков %d из %d", have, count);
}

ActionResult rules::skill_summon(GameState& state, int count, bool free) {
    if (std::string why = skill_summon_why(state, count, free); !why.empty())
        return ActionResult::refused(std::move(why));
    const bool draws = state.mode != GameState::Mode::predicting;
    const std::string salt = draws ? summon_salt(state) : "";
    // Refuses before anything is paid.
    if (draws && salt.empty()) return ActionResult::refused();

    SummonState& counts = state.daily.summon;
    count = count >= MANY ? MANY : 1;
    if (free)
        counts.card_day = state.today();
    else
        counts.scrolls -= count;
    if (!draws) {
        state.touch();
        return {};
    }
    std::vector<CardRow> rows;
    std::vector<std::string> names;
    for (int i = 0; i < count; ++i) {
        const CardId card = draw_card(state, salt);
        const bool is_new = give_card(state, card);
        rows.push_back({card, is_new});
        names.push_back(data().cards.at(card).name +
                        (is_new ? "" : text::filled(" (+%d осколков)", data().game.skills.dup_shards)));
    }
    // The rows are written out here because the next line moves them away.
    ActionResult result{true, "Призыв: " + text::join(names, ", "), {json::text(rows, Form::wire)}};
    counts.last_cards = {counts.cards_drawn, std::move(rows)};
    state.commit();
    return result;
}
