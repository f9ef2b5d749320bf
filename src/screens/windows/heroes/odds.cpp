/*
 * Puts the summon table into words: a gift becomes a short phrase, a chest's pity rules become
 * whole sentences, and its rates are handed over as they stand. The table is looked up again at
 * each call, so nothing is kept here. The silver guarantee takes its gift's name from the table
 * through give_text, while the gold sentences spell out theirs, so only the numbers in them follow
 * the data.
 */
#include "screens/windows/heroes/odds.h"

#include "base/format.h"
#include "base/text.h"
#include "content/game.h"
#include "screens/windows/heroes/hero_texts.h"

namespace {

// Found by the number of the rarity, so the order must be that of Rarity; at() throws for a rarity
// beyond the fourth.
constexpr std::array HERO_NAME{"Обычный герой целиком", "Редкий герой целиком", "Эпический герой целиком",
                               "Легендарный герой целиком"};
constexpr std::array SHARD_NAME{"Знак обычного героя", "Знак редкого героя", "Знаки эпического героя",
                                "Знаки легендарного героя"};

struct ItemName {
    RewardKind kind;
    const char* name;
};
constexpr ItemName ODDS_NAME[] = {{RewardKind::medal, "Медали героя"},
                                  {RewardKind::speedup_5, "Ускоритель 5 мин"},
                                  {RewardKind::speedup_15, "Ускоритель 15 мин"},
                                  {RewardKind::speedup_60, "Ускоритель 60 мин"},
                                  {RewardKind::food, "Еда"},
                                  {RewardKind::wood, "Дерево"},
                                  {RewardKind::stone, "Камень"},
                                  {RewardKind::gold, "Золото"}};

std::string_view name_of_item(RewardKind kind) {
    // A kind without a row of its own gets its general name from name_of.
    const auto* const row = std::ranges::find(ODDS_NAME, kind, &ItemName::kind);
    return row == std::end(ODDS_NAME) ? name_of(kind) : row->name;
}

/// In groups of three from 1000 on, where other amounts are grouped only from 10 000.
std::string thousands(int amount) {
    std::string digits = std::to_string(amount);
    // Goes from right to left, so a space put in never shifts the places still to come: "1234567"
    // becomes "1234 567", then "1 234 567". Stopping at 0 keeps "100000" from getting a space in
    // front.
    for (std::ptrdiff_t at = std::ssize(digits) - 3; at > 0; at -= 3)
        digits.insert(static_cast<std::size_t>(at), " ");
    return digits;
}

std::string item_text(std::string name, int amount, bool is_first, bool is_speedup) {
    // Large amounts drop the "×", and a later part is written small because it stands inside a
    // phrase. Below 1000 the name keeps its capital wherever it stands.
    if (amount >= 1000) return (is_first ? name : text::lower(name)) + " " + thousands(amount);
    // A speedup's name tells its minutes already, so a single one needs no "×1"; a single medal
    // still gets it.
    if (amount == 1 && is_speedup) return name;
    return text::filled("%s ×%d", name, amount);
}

}  // namespace

std::string odds::give_text(const Give& give) {
    const auto rarity = static_cast<std::size_t>(give.rarity);
    if (give.kind == Give::Kind::hero) return HERO_NAME.at(rarity);
    if (give.kind == Give::Kind::shards) return item_text(SHARD_NAME.at(rarity), give.shards, true, false);
    std::vector<std::string> parts;
    for (const RewardPart& part : give.items)
        parts.push_back(item_text(std::string(name_of_item(part.kind)), math::to_int(part.amount),
                                  parts.empty(), speedup_of(part.kind).has_value()));
    return text::join(parts, " и ");
}

const std::vector<Chance>& odds::rates(Chest chest) {
    // The result refers into the table itself, and a chest that is not silver counts as gold.
    const SummonTable& table = data().game.summon;
    return chest == Chest::silver ? table.silver.rates : table.gold.rates;
}

std::vector<std::string> odds::guarantees(Chest chest) {
    const SummonTable& table = data().game.summon;
    if (chest == Chest::silver)
        return {text::filled("Гарантия: каждый %d-й серебряный — %s", table.silver.pity.every,
                             give_text(table.silver.pity.give))};
    const GoldChest& gold = table.gold;
    return {
        text::filled("Гарантия: каждый %d-й золотой без эпического или легендарного — эпический герой или "
                     "выше",
                     gold.pity_epic),
        text::filled("С %d-го золотого без легендарного — +%s %% за каждый; %d-й без легендарного — "
                     "легендарный герой",
                     gold.soft_legendary_from, hero_texts::number(gold.soft_legendary_step),
                     gold.pity_legendary)};
}
