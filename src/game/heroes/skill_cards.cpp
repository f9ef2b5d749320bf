/*
 * Handles the skill cards of a player: their texts, levels and costs, who wears them, and what
 * they bring. working_cards decides which worn cards count, and both battle_cards and card_passive
 * go through it. The actions at the end each ask their "why" function first, change the state only
 * when its text is empty, and finish in done, which commits. An empty CardId stands for a free
 * place in the slots.
 */
#include "game/heroes/skill_cards.h"

#include "base/format.h"
#include "content/game.h"
#include "content/heroes.h"
#include "game/heroes/heroes.h"

namespace {

// Includes place 0, which belongs to the active skill, so cards use places 1 up to SLOTS - 1.
constexpr int SLOTS = CardSlots().size();

/// A number with a decimal comma, and only as many digits after it as it needs.
std::string decimal(double value, int most_digits) {
    // Rounds by scaling up and back: 12.34 with one digit becomes 123, then 12.3, and is shown as
    // "12,3".
    const double scale = math::pow(10, most_digits);
    std::string text = json::text(math::round(value * scale) / scale);
    std::ranges::replace(text, '.', ',');
    return text;
}

// Rage and forge values are plain whole numbers and burst keeps up to two digits. The rest are
// shares, shown as percent without their sign, so the wording of the card has to tell a gain from
// a loss.
std::string value_text(const CardEffect& effect, int level) {
    const double value = effect.value().at(level);
    switch (effect.kind) {
        case CardKind::rage_start:
        case CardKind::rage_regen:
        case CardKind::rage:
        case CardKind::forge:
            return decimal(value, 0);
        case CardKind::burst:
            return decimal(value, 2);
        default:
            return rules::percent(std::abs(value));
    }
}

void replace(std::string& text, std::string_view sign, const std::string& by) {
    // The search goes on behind the inserted text. Starting at the same spot again would never end
    // if that text contained the sign.
    for (std::size_t at = 0; (at = text.find(sign, at)) != text.npos; at += by.size())
        text.replace(at, sign.size(), by);
}

struct WornCard {
    const SkillCard* card;
    int level;
};

/// The cards that work for their hero.
std::vector<WornCard> working_cards(const GameState& state, HeroId hero, bool second) {
    std::vector<WornCard> working;
    // Leaves early when there are no cards, or when the hero is not owned or has left the tables.
    if (state.skills.empty() || !rules::own_hero(state, hero)) return working;
    const CardSlots slots = rules::card_slots(state, hero);
    const int open = rules::open_slots(state, hero);
    // A second hero may use fewer places than the first, however many he has opened.
    const int most = second ? data().game.skills.second_slots : SLOTS - 1;
    // open counts place 0 as well, so with open at 2 only place 1 is looked at.
    for (int slot = 1; slot < open && slot <= most; ++slot) {
        const CardId id = slots.at(static_cast<std::size_t>(slot));
        // Level 0 covers a free place, a card not owned and one unknown to the tables. Skipping it
        // is what keeps the card pointer from being null.
        if (const int level = rules::card_level(state, id)) working.push_back({data().card(id), level});
    }
    return working;
}

// Clears every place that holds the card. The hero's other cards stay where they are.
void take_off(HeroRecord& hero, CardId card) {
    if (hero.cards) std::ranges::replace(*hero.cards, card, CardId());
}

ActionResult done(GameState& state, std::string text) {
    state.commit();
    return {true, std::move(text), {}};
}

}  // namespace

// Gives the number alone: 0.125 becomes "12,5", and the percent sign has to come from the text
// around it.
std::string rules::percent(double share) { return decimal(share * 100, 1); }

std::string rules::card_text(const SkillCard& card, int level) {
    std::string text = card.text;
    replace(text, "{v}", value_text(card.effect, level));
    replace(text, "{c}", percent(card.chance.at(level)));
    return text;
}

int rules::card_level(const GameState& state, CardId card) {
    // A card that the tables lack has level 0 even if a record remains, so has_card denies it and
    // the actions refuse it.
    const CardRecord* const record = data().card(card) ? state.skills.find(card) : nullptr;
    return record ? math::clamp(record->level, 0, TOP_CARD_LEVEL) : 0;
}

bool rules::has_card(const GameState& state, CardId card) { return card_level(state, card) >= 1; }

std::optional<CardCost> rules::card_upgrade_cost(const GameState& state, CardId card) {
    const int level = card_level(state, card);
    if (level < 1 || level >= TOP_CARD_LEVEL) return std::nullopt;
    // The lists start with the step from level 1 to 2, so level 1 reads entry 0. A card at the top
    // level has been sent away above.
    const auto place = static_cast<std::size_t>(level - 1);
    return CardCost{data().game.skills.upgrade_shards.at(place), data().game.skills.upgrade_mana.at(place)};
}

CardSlots rules::card_slots(const GameState& state, HeroId hero) {
    const HeroRecord* const record = state.heroes.find(hero);
    // Gives a copy, with free places when the hero has no record or never wore a card. Changes to
    // it do not reach the state.
    return record ? record->cards.value_or(CardSlots{}) : CardSlots{};
}

int rules::open_slots(const GameState& state, HeroId id) {
    const auto hero = own_hero(state, id);
    const auto is_open = [&](int level) { return hero && level <= hero->level; };
    // The 1 is the active skill's place. If slots opened at levels 5 and 15, a hero of level 10
    // would have 2, and one who is not owned has 1, which leaves no room for cards.
    return 1 + static_cast<int>(std::ranges::count_if(data().game.skills.slot_levels, is_open));
}

HeroId rules::worn_by(const GameState& state, CardId card) {
    // Without this check an empty id would be found in the first free place of some hero.
    if (!card.empty())
        for (const auto& [id, hero] : state.heroes)
            if (hero.cards && std::ranges::find(*hero.cards, card) != hero.cards->end()) return id;
    return {};
}

std::vector<BattleCard> rules::battle_cards(const GameState& state, HeroId hero, bool second) {
    std::vector<BattleCard> cards;
    for (const auto& [card, level] : working_cards(state, hero, second))
        cards.push_back(battle_card(*card, level));
    return cards;
}

// Counts the places of a leading hero, not the smaller number of a second one. Only passive cards
// of the asked kind are summed; the others contribute nothing here.
double rules::card_passive(const GameState& state, HeroId hero, CardKind kind) {
    double sum = 0;
    for (const auto& [card, level] : working_cards(state, hero, false))
        if (card->type == CardType::passive && card->effect.kind == kind)
            sum += card->effect.value().at(level);
    return sum;
}

// True only for a card that is new to the player. One that he has brings shards instead, and an
// unknown one changes nothing. Saving is left to the caller.
bool rules::give_card(GameState& state, CardId card) {
    if (!data().card(card)) return false;
    if (has_card(state, card)) {
        state.skills[card].shards += data().game.skills.dup_shards;
        return false;
    }
    state.skills[card] = {};
    return true;
}

std::string rules::skill_equip_why(const GameState& state, HeroId hero, int slot, CardId card) {
    if (!own_hero(state, hero)) return "Нет такого героя";
    if (slot == 0) return "Родное умение снять нельзя";
    // The range is checked before the slot is used as an index below.
    if (slot < 0 || slot >= SLOTS) return "Нет такой ячейки";
    if (hero_busy(state, hero)) return "Герой в походе";
    // Place 1 opens at the first of the slot levels, hence slot - 1.
    if (slot >= open_slots(state, hero))
        return text::filled("Ячейка закрыта до ур. %d",
                            data().game.skills.slot_levels.at(static_cast<std::size_t>(slot - 1)));
    if (!has_card(state, card)) return "Нет такой карты";
    // Equipping takes the card off its wearer, so he must be at home too. A card that nobody wears
    // gives an empty id, which is never busy.
    if (hero_busy(state, worn_by(state, card))) return "Герой в походе";
    return "";
}

// Does not ask whether the place is open, only whether it exists and holds a card.
std::string rules::skill_unequip_why(const GameState& state, HeroId hero, int slot) {
    if (!state.heroes.contains(hero) || slot < 1 || slot >= SLOTS) return "Нет такой ячейки";
    if (hero_busy(state, hero)) return "Герой в походе";
    return card_slots(state, hero).at(static_cast<std::size_t>(slot)).empty() ? "Ячейка пуста" : "";
}

std::string rules::skill_upgrade_why(const GameState& state, CardId card) {
    if (!has_card(state, card)) return "Нет такой карты";
    const auto cost = card_upgrade_cost(state, card);
    if (!cost) return "Карта уже 5-го уровня";
    // has_card has made sure that there is a record to read. Shards are checked before mana, so a
    // player short of both is told of the shards.
    if (const int shards = state.skills.at(card).shards; shards < cost->shards)
        return text::filled("Не хватает осколков: %d из %d", shards, cost->shards);
    if (const double mana = state.resources.get(Resource::mana); mana < cost->mana)
        return text::filled("Не хватает маны: %d из %d", math::to_int(mana), math::to_int(cost->mana));
    return "";
}

std::string rules::skill_book_why(const GameState& state, CardId card, int count) {
    if (!has_card(state, card)) return "Нет такой карты";
    const int books = state.daily.summon.books;
    // A count below 1 is taken as 1, the same as in skill_book.
    if (books >= std::max(1, count)) return "";
    return books < 1 ? "Нет книг" : text::filled("Книг только %d", books);
}

ActionResult rules::skill_equip(GameState& state, HeroId hero, int slot, CardId card) {
    if (std::string why = skill_equip_why(state, hero, slot, card); !why.empty())
        return ActionResult::refused(std::move(why));
    // Must come before the card is put in. The wearer may be this very hero, moving the card to
    // another place, and take_off would then clear the new place as well.
    if (const HeroId wearer = worn_by(state, card); !wearer.empty()) take_off(state.heroes[wearer], card);
    auto& slots = state.heroes[hero].cards;
    if (!slots) slots.emplace();
    // A card that was here before is simply replaced; it stays owned and is worn by nobody.
    slots->at(static_cast<std::size_t>(slot)) = card;
    return done(state, text::filled("«%s» — на %s", data().cards.at(card).name, data().heroes.at(hero).name));
}

ActionResult rules::skill_unequip(GameState& state, HeroId hero, int slot) {
    if (std::string why = skill_unequip_why(state, hero, slot); !why.empty())
        return ActionResult::refused(std::move(why));
    // The check has found a card in this place, so the slots are known to exist.
    state.heroes[hero].cards->at(static_cast<std::size_t>(slot)) = {};
    return done(state, "Карта снята");
}

ActionResult rules::skill_upgrade(GameState& state, CardId card) {
    if (std::string why = skill_upgrade_why(state, card); !why.empty())
        return ActionResult::refused(std::move(why));
    // Copied before the level goes up, since the cost follows from the level.
    const CardCost cost = *card_upgrade_cost(state, card);
    CardRecord& record = state.skills[card];
    state.resources[Resource::mana] -= cost.mana;
    record.shards -= cost.shards;
    ++record.level;
    return done(state, text::filled("«%s» — ур. %d", data().cards.at(card).name, record.level));
}

ActionResult rules::skill_book(GameState& state, CardId card, int count) {
    // Raised before the check and the payment, so both use the same number. Each book gives one
    // shard: three books, three shards.
    count = std::max(1, count);
    if (std::string why = skill_book_why(state, card, count); !why.empty())
        return ActionResult::refused(std::move(why));
    state.daily.summon.books -= count;
    state.skills[card].shards += count;
    return done(state, text::filled("«%s»: +%s", data().cards.at(card).name,
                                    text::counted(count, "осколок", "осколка", "осколков")));
}
