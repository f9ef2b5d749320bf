/*
 * Answers what a player may do with his heroes and carries it out. The "why" functions hold the
 * conditions and return a text when one fails; each action asks its own first, then changes the
 * state and ends in hero_done, which commits. Gifts and unlock_hero change the state without a
 * commit, so their callers have to see to that. Shards lie in state.hero_shards until the hero is
 * owned, and in his record afterwards.
 */
#include "game/heroes/heroes.h"

#include "base/format.h"
#include "content/game.h"
#include "content/heroes.h"
#include "game/heroes/summons.h"
#include "game/march/squads.h"

namespace {

const std::string& name_of_hero(HeroId id) { return data().heroes.at(id).name; }

// The rarity is the index, so the words must stand in the order of the enum.
template <std::size_t COUNT>
const char* word_of(const std::array<const char*, COUNT>& words, Rarity rarity) {
    return words[static_cast<std::size_t>(rarity)];
}

/// A hero whom players can still get, or null.
const Hero* obtainable(HeroId id) {
    const Hero* const hero = data().hero(id);
    return hero && !hero->hidden() ? hero : nullptr;
}

// Compares clamped stars with the limit of the rarity. For a hero who is not owned the stars are
// 0.
bool has_all_stars(const GameState& state, HeroId id) {
    return rules::hero_stars(state, id) >= rules::hero_star_max(id);
}

ActionResult hero_done(GameState& state, std::string text) {
    state.commit();
    return {true, std::move(text), {}};
}

}  // namespace

std::optional<OwnHero> rules::own_hero(const GameState& state, HeroId id) {
    const Hero* const row = data().hero(id);
    // Both the table row and the record are needed. The answer refers to them, while level, stars
    // and skill are clamped copies: they do not follow later changes to the record.
    const HeroRecord* const record = row ? state.heroes.find(id) : nullptr;
    if (!record) return std::nullopt;
    // The number of medal costs is also the highest skill level.
    const int skills = static_cast<int>(data().game.medal_cost.size());
    return OwnHero{*row, *record, math::clamp(record->level, 1, row->max_level),
                   math::clamp(record->stars, 1, hero_star_max(id)), math::clamp(record->skill, 1, skills)};
}

Rarity rules::hero_rarity(HeroId id) {
    const Hero* const hero = data().hero(id);
    // An id that the tables lack passes for epic, so that star limits and costs can still be
    // looked up.
    return hero ? hero->rarity : Rarity::epic;
}

int rules::hero_star_max(HeroId id) { return data().game.heroes.rarity[hero_rarity(id)].stars; }

int rules::hero_stars(const GameState& state, HeroId id) {
    const auto hero = own_hero(state, id);
    return hero ? hero->stars : 0;
}

int rules::hero_star_cost(const GameState& state, HeroId id) {
    const int stars = hero_stars(state, id);
    if (stars < 1 || stars >= hero_star_max(id)) return -1;
    // Costs start with the second star: a hero with one star pays the first entry, one with two
    // stars the next.
    return data().game.heroes.star_cost[hero_rarity(id)].at(static_cast<std::size_t>(stars - 1));
}

int rules::hero_sh(const GameState& state, HeroId id) {
    const HeroRecord* const hero = state.heroes.find(id);
    // Once there is a record, state.hero_shards is no longer read for this hero.
    return hero ? hero->shards : state.hero_shards.get(id);
}

bool rules::hero_free(HeroId id) {
    const Hero* const hero = data().hero(id);
    // An unknown hero counts as free too, which keeps him out of the token exchange.
    return !hero || hero->race == Race::none;
}

int rules::hero_dup_shards() { return data().game.heroes.dup_shards; }

int rules::personal_level(const GameState& state, HeroId id) {
    const auto hero = own_hero(state, id);
    if (!hero || !hero->row.personal) return 0;
    // If personal_star were 3, three stars would give 1 and four stars 2. Stars alone stop at 4;
    // the fifth level needs the awakening.
    return hero->record.awakened ? 5 : math::clamp(hero->stars - data().game.heroes.personal_star + 1, 0, 4);
}

HeroId rules::reward_hero_id(const GameState& state, const RewardPart& part) {
    // A named hero wins over the amount. Without a name the amount is a place in the list of the
    // player's race, counted from 0; a place outside the list gives an empty id.
    if (!part.id.empty()) return data().hero(part.id) ? HeroId(part.id) : HeroId();
    const auto& heroes = data().race_heroes(state.race);
    const auto place = math::to_int<std::int64_t>(part.amount);
    return place >= 0 && place < std::ssize(heroes) ? heroes[static_cast<std::size_t>(place)]->id : HeroId();
}

int rules::heroes_ready(const GameState& state) {
    const auto can_grow = [&](const Hero* hero) {
        // An owned hero is asked about his next star, any other about being unlocked; an empty
        // reason means that it can be done now.
        return state.heroes.contains(hero->id) ? hero_star_why(state, hero->id).empty()
                                               : hero_unlock_why(state, hero->id).empty();
    };
    // A bool, so two free chests still add only one.
    const bool chest = summon_free(state, Chest::silver) || summon_free(state, Chest::gold);
    return chest + static_cast<int>(std::ranges::count_if(data().race_heroes(state.race), can_grow));
}

bool rules::hero_busy(const GameState& state, HeroId id) {
    const auto leads = [id](const auto& troops) { return troops.hero == id || troops.hero2 == id; };
    const auto leads_own = [&](const Squad& squad) { return leads(squad) && is_own(state, squad); };
    // The empty id is ruled out first, because it would match a march without a second hero. In a
    // shared march only the player's own squads count, but the march's own two heroes are always
    // checked.
    return !id.empty() && std::ranges::any_of(state.marches, [&](const March& march) {
        return leads(march) || std::ranges::any_of(march.squads, leads_own);
    });
}

void rules::unlock_hero(GameState& state, HeroId id) {
    // The star is set by hand: a fresh record has 0, which marks one from before there were stars.
    if (!state.heroes.contains(id)) state.heroes[id] = {.stars = 1};
}

HeroGift rules::give_hero(GameState& state, HeroId id) {
    if (!data().hero(id)) return {};
    const std::string& name = name_of_hero(id);
    HeroRecord* const hero = state.heroes.find(id);
    if (!hero) {
        unlock_hero(state, id);
        state.hero_shards.erase(id);
        return {text::filled("герой %s", name)};
    }
    // With all stars reached, further shards have no star to pay for, so the same number comes as
    // medals and the gift says so.
    if (has_all_stars(state, id)) {
        state.medals += hero_dup_shards();
        return {text::filled("повтор героя %s: медали × %d", name, hero_dup_shards()), true};
    }
    hero->shards += hero_dup_shards();
    return {text::filled("повтор: %d знаков героя %s", hero_dup_shards(), name)};
}

HeroGift rules::give_hero_shards(GameState& state, HeroId id, int count) {
    if (!data().hero(id)) return {};
    const std::string& name = name_of_hero(id);
    HeroRecord* const hero = state.heroes.find(id);
    // Full stars turn the whole count into medals, one for one. Otherwise the shards go to the
    // record, or wait in state.hero_shards for a hero not yet owned.
    if (hero && has_all_stars(state, id)) {
        state.medals += count;
        return {text::filled("медали × %d (знаки героя %s на пределе звёзд)", count, name), true};
    }
    (hero ? hero->shards : state.hero_shards[id]) += count;
    return {text::filled("знаки героя %s × %d", name, count)};
}

std::string rules::hero_star_why(const GameState& state, HeroId id) {
    if (!own_hero(state, id)) return "Герой ещё не открыт";
    // Has to come before the cost is read, since hero_star_cost answers -1 at the limit.
    if (has_all_stars(state, id))
        return text::filled("Это предел звёзд для %s героя", word_of(RARITY_OF, hero_rarity(id)));
    const int have = hero_sh(state, id), cost = hero_star_cost(state, id);
    return have < cost ? text::filled("Не хватает знаков: %d из %d", have, cost) : "";
}

std::string rules::hero_unlock_why(const GameState& state, HeroId id) {
    if (!obtainable(id)) return "Такого героя нет";
    if (state.heroes.contains(id)) return "Герой уже открыт";
    const int have = hero_sh(state, id), need = data().game.heroes.unlock_shards;
    return have < need ? text::filled("Нужно %d знаков, есть %d", need, have) : "";
}

std::string rules::hero_exchange_why(const GameState& state, HeroId id, int count) {
    const Hero* const hero = obtainable(id);
    if (!hero || count < 1) return "Такого обмена нет";
    if (hero_free(id)) return "Вольного героя знаками не открыть";
    if (hero->race != state.race) return "Общие знаки — только на героев своего народа";
    if (hero->rarity < Rarity::epic) return "Общие знаки — только на эпических и легендарных героев";
    // A hero who is not owned passes here: tokens may also gather the shards that unlock him.
    if (state.heroes.contains(id) && has_all_stars(state, id)) return "Звёзды полные — знаки больше не нужны";
    // Tokens are kept by rarity, so epic ones do not pay for a legendary hero.
    const int have = state.hero_tokens.get(hero->rarity);
    return have < count ? text::filled("Общие знаки %s героев: %d из %d", word_of(RARITY_OF_PL, hero->rarity),
                                       have, count)
                        : "";
}

std::string rules::hero_melt_why(const GameState& state, HeroId id, int count) {
    if (!own_hero(state, id)) return "Герой ещё не открыт";
    if (count < 1) return "Такого обмена нет";
    // Shards can be melted only when no star is left to spend them on.
    if (!has_all_stars(state, id)) return "Звёзды не полные — знаки ещё нужны";
    const int have = hero_sh(state, id);
    return have < count ? text::filled("Знаков героя %d, а не %d", have, count) : "";
}

ActionResult rules::hero_star(GameState& state, HeroId id) {
    if (std::string why = hero_star_why(state, id); !why.empty()) return ActionResult::refused(why);
    // Read before the stars change, as the cost depends on them.
    const int cost = hero_star_cost(state, id);
    HeroRecord& hero = state.heroes[id];
    hero.shards -= cost;
    // Counts on from the clamped stars, so a record that still has 0 goes to 2, just as it was
    // charged.
    hero.stars = hero_stars(state, id) + 1;
    return hero_done(state, text::filled("%s: %d★", name_of_hero(id), hero.stars));
}

ActionResult rules::hero_unlock(GameState& state, HeroId id) {
    if (std::string why = hero_unlock_why(state, id); !why.empty()) return ActionResult::refused(why);
    // Worked out before the record exists, because hero_sh would then look there. With 13 shards
    // and a price of 10, the new hero starts with 3.
    const int rest = hero_sh(state, id) - data().game.heroes.unlock_shards;
    state.hero_shards.erase(id);
    unlock_hero(state, id);
    state.heroes[id].shards = rest;
    return hero_done(state, text::filled("Новый герой: %s", name_of_hero(id)));
}

ActionResult rules::hero_exchange(GameState& state, HeroId id, int count) {
    if (std::string why = hero_exchange_why(state, id, count); !why.empty())
        return ActionResult::refused(why);
    const Rarity rarity = hero_rarity(id);
    // An entry that is used up is removed, so no zeros stay in the map.
    if ((state.hero_tokens[rarity] -= count) <= 0) state.hero_tokens.erase(rarity);
    // The check above has refused heroes with full stars, so this adds shards and not medals.
    return hero_done(state, give_hero_shards(state, id, count).text);
}

ActionResult rules::hero_melt(GameState& state, HeroId id, int count) {
    if (std::string why = hero_melt_why(state, id, count); !why.empty()) return ActionResult::refused(why);
    // One medal for each shard. The check keeps count between 1 and what the hero has.
    state.heroes[id].shards -= count;
    state.medals += count;
    return hero_done(state, text::filled("медали × %d", count));
}

void rules::migrate_heroes(GameState& state) {
    // Only records with 0 stars are filled in: one star below level 15, two from 15, three from
    // 30, within the limit of the rarity.
    for (auto& [id, hero] : state.heroes)
        if (hero.stars == 0)
            hero.stars = std::min(1 + (hero.level >= 15) + (hero.level >= 30), hero_star_max(id));
}
