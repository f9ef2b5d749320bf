#include "game/progress/rewards.h"

#include "base/format.h"
#include "base/text.h"
#include "content/heroes.h"
#include "content/resources.h"
#include "game/city/troops.h"
#include "game/heroes/heroes.h"
#include "game/heroes/skill_cards.h"

namespace {

constexpr int MEDALS_FOR_ALL_HEROES = 10;

/// What is simply counted.
struct Counted {
    RewardKind kind;
    const char* name;
    int& (*count)(GameState&);
};
constexpr Counted COUNTED[] = {
    {RewardKind::medal, "медали", [](GameState& state) -> int& { return state.medals; }},
    {RewardKind::gems, "самоцветы", [](GameState& state) -> int& { return state.gems; }},
    {RewardKind::exp_coins, "жетоны экспедиции",
     [](GameState& state) -> int& {
         if (!state.daily.expedition) state.daily.expedition.emplace();
         return state.daily.expedition->coins;
     }},
    {RewardKind::key_silver, "серебряный ключ",
     [](GameState& state) -> int& { return state.daily.summon.silver_keys; }},
    {RewardKind::key_gold, "золотой ключ",
     [](GameState& state) -> int& { return state.daily.summon.gold_keys; }},
    {RewardKind::token_epic, "общие знаки эпических героев",
     [](GameState& state) -> int& { return state.hero_tokens[Rarity::epic]; }},
    {RewardKind::token_legendary, "общие знаки легендарных героев",
     [](GameState& state) -> int& { return state.hero_tokens[Rarity::legendary]; }},
    {RewardKind::skill_scroll, "свиток призыва умений",
     [](GameState& state) -> int& { return state.daily.summon.scrolls; }},
    {RewardKind::skill_book, "книга умений",
     [](GameState& state) -> int& { return state.daily.summon.books; }},
    {RewardKind::speedup_5, "ускоритель 5 мин",
     [](GameState& state) -> int& { return state.speedups[Speedup::min_5]; }},
    {RewardKind::speedup_15, "ускоритель 15 мин",
     [](GameState& state) -> int& { return state.speedups[Speedup::min_15]; }},
    {RewardKind::speedup_60, "ускоритель 60 мин",
     [](GameState& state) -> int& { return state.speedups[Speedup::min_60]; }},
};

struct Cosmetic {
    std::string_view id, name;
};
constexpr std::array COSM_NAMES{Cosmetic{"bronze", "рамка аватара «Бронзовый венец»"},
                                Cosmetic{"autumn", "облик города «Осенняя столица»"}};

/// The first of his people whom the player lacks, or null.
const Hero* missing_hero(const GameState& state) {
    for (const Hero* const hero : data().race_heroes(state.race))
        if (!state.heroes.contains(hero->id)) return hero;
    return nullptr;
}

std::string give_any_hero(GameState& state) {
    if (const Hero* const hero = missing_hero(state)) return rules::give_hero(state, hero->id).text;
    state.medals += MEDALS_FOR_ALL_HEROES;
    return text::filled("медали × %d (все герои уже открыты)", MEDALS_FOR_ALL_HEROES);
}

void give_artifact(GameState& state, Id id) {
    const Artifact* const artifact = data().artifact(id);
    if (artifact && !state.artifacts.contains(artifact->id)) state.artifacts[artifact->id] = 1;
}

std::string give_cosmetic(GameState& state, Id id) {
    std::vector<Id>& owned = state.daily.cosmetics;
    if (std::ranges::find(owned, id) == owned.end()) owned.push_back(id);
    return rules::cosmetic_name(id);
}

const Counted* counted(RewardKind kind) {
    const auto* const found = std::ranges::find(COUNTED, kind, &Counted::kind);
    return found == std::end(COUNTED) ? nullptr : found;
}

/// Parts that are always told alike, whether they are given or only promised.
std::string part_text(const RewardPart& part) {
    if (const auto res = resource_of(part.kind))
        return text::fmt(part.amount) + ' ' + text::lower(data().resources.resources[*res].name);
    if (const Counted* const found = counted(part.kind))
        return text::filled("%s × %d", found->name, math::to_int(part.amount));
    if (part.kind == RewardKind::second_queue) return "вторая очередь стройки";
    if (part.kind == RewardKind::artifact) {
        const Artifact* const artifact = data().artifact(part.id);
        return artifact ? text::filled("артефакт «%s»", artifact->name) : "";
    }
    if (part.kind == RewardKind::skill_card) {
        const SkillCard* const card = data().card(part.id);
        return card ? text::filled("карта умения «%s»", card->name) : "";
    }
    if (part.kind != RewardKind::troops) return "";
    std::int64_t whole = 0;
    for (const auto& [troop, count] : part.troops) whole += math::to_int<std::int64_t>(count);
    return text::filled("%d бойцов", whole);
}

std::string promised_text(const GameState& state, const RewardPart& part) {
    if (part.kind != RewardKind::hero) return part_text(part);
    const Hero* const hero = data().hero(rules::reward_hero_id(state, part));
    return hero ? "герой " + hero->name : "";
}

/// Gives one part and names it; nothing that the tables don't know.
std::string give_part(GameState& state, const RewardPart& part) {
    if (const auto res = resource_of(part.kind)) {
        state.resources[*res] += part.amount;
        return part_text(part);
    }
    if (const Counted* const found = counted(part.kind)) {
        found->count(state) += math::to_int(part.amount);
        return part_text(part);
    }
    switch (part.kind) {
        case RewardKind::second_queue:
            state.queues_max = 2;
            return part_text(part);
        case RewardKind::hero_any:
            return give_any_hero(state);
        case RewardKind::hero:
            return rules::give_hero(state, rules::reward_hero_id(state, part)).text;
        case RewardKind::artifact:
            give_artifact(state, part.id);
            return part_text(part);
        case RewardKind::skill_card:
            if (const SkillCard* const card = data().card(part.id)) rules::give_card(state, card->id);
            return part_text(part);
        case RewardKind::troops:
            rules::add_to(state.troops, part.troops);
            return part_text(part);
        default:
            return give_cosmetic(state, part.id);
    }
}

}  // namespace

std::string rules::give_reward(GameState& state, const Reward& reward) {
    std::vector<std::string> given;
    for (const RewardPart& part : reward)
        if (std::string text = give_part(state, part); !text.empty()) given.push_back(std::move(text));
    std::string text = text::join(given, ", ");
    if (!text.empty()) reward_toast(state, text);
    return text;
}

std::string rules::reward_text(const GameState& state, const Reward& reward) {
    std::vector<std::string> parts;
    for (const RewardPart& part : reward)
        if (std::string text = promised_text(state, part); !text.empty()) parts.push_back(std::move(text));
    return text::join(parts, ", ");
}

Reward rules::reward_now(const GameState& state, const Reward& reward) {
    Reward now;
    for (const RewardPart& part : reward) {
        const Hero* const hero = part.kind == RewardKind::hero_any ? missing_hero(state) : nullptr;
        if (hero)
            now.add(RewardPart(RewardKind::hero, hero->id));
        else if (part.kind == RewardKind::hero_any)
            now.add(RewardKind::medal, MEDALS_FOR_ALL_HEROES);
        else if (part.kind == RewardKind::medal)
            now.add(RewardKind::medal, part.amount);
        else
            now.add(part);
    }
    return now;
}

std::string rules::cosmetic_name(Id cosmetic) {
    const auto known = std::ranges::find(COSM_NAMES, cosmetic.text(), &Cosmetic::id);
    return std::string(known == COSM_NAMES.end() ? cosmetic.text() : known->name);
}

void rules::reward_toast(GameState& state, const std::string& text) {
    state.call.after_ok(
        [&state, text](const ActionResult&) { state.toast(text::filled(Toast::REWARD, text)); });
}
