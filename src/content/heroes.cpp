/*
 * Interprets the Russian wording in the hero tables and holds the compiled JSON reader for
 * HeroTable. Roles are matched by their first word to a troop type, and artifact stats are taken
 * apart into a share and a bonus. Both rely on fixed word lists, and unknown wording gives an
 * empty optional.
 */
#include "content/heroes.h"

#include <algorithm>
#include <charconv>

namespace {

struct Word {
    std::string_view text;
    Bonus first;  ///< of this value for infantry, or for all types
};

// The order must match the troop types that follow each infantry bonus in Bonus, because the
// position here is used as the offset. VALUES likewise follows the order from all_atk on.
constexpr std::array TYPES{"пехоты", "кавалерии", "лучников", "магов", "летунов"};
constexpr std::array VALUES{Word{"атаки", Bonus::infantry_atk}, Word{"защиты", Bonus::infantry_def},
                            Word{"здоровья", Bonus::infantry_hp}};

struct RoleWord {
    std::string_view word;
    TroopType type;
};
constexpr std::array ROLE_TYPE{
    RoleWord{"Пехота", TroopType::infantry}, RoleWord{"Кавалерия", TroopType::cavalry},
    RoleWord{"Лучники", TroopType::archer},  RoleWord{"Маги", TroopType::mage},
    RoleWord{"Шаманы", TroopType::mage},     RoleWord{"Летуны", TroopType::flying},
    RoleWord{"Осада", TroopType::siege}};

}  // namespace

bool Hero::in_chests() const {
    // A single event or boss entry rules the hero out, whatever his other sources; having no list
    // lets him in.
    return !source || std::ranges::none_of(*source, [](const std::string& from) {
        return from.starts_with("event:") || from.starts_with("boss:");
    });
}

std::optional<TroopType> Hero::type_of_role(std::string_view role) {
    const auto found = std::ranges::find(ROLE_TYPE, role.substr(0, role.find(',')), &RoleWord::word);
    return found == ROLE_TYPE.end() ? std::nullopt : std::optional(found->type);
}

std::optional<ArtifactStat> ArtifactStat::parse(std::string_view text) {
    ArtifactStat stat{.written = std::string(text)};
    const std::size_t percent = text.find("% ");
    if (!text.starts_with('+') || percent == text.npos) return std::nullopt;
    int number = 0;
    const char* const end = text.data() + percent;
    // The number must run right up to the percent sign, so "+1.5%" fails. One too large for an int
    // leaves 0 behind and fails as well.
    if (std::from_chars(text.data() + 1, end, number).ptr != end || number <= 0) return std::nullopt;
    stat.share = number / 100.0;

    const std::string_view words = text.substr(percent + 2);
    const std::size_t blank = words.find(' ');
    const auto value = std::ranges::find(VALUES, words.substr(0, blank), &Word::text);
    if (blank == words.npos || value == VALUES.end()) return std::nullopt;
    const std::string_view whose = words.substr(blank + 1);
    if (whose == "отряда") {
        stat.effect = bonus_after(Bonus::all_atk, static_cast<std::size_t>(value - VALUES.begin()));
        return stat;
    }
    const auto type = std::ranges::find(TYPES, whose);
    if (type == TYPES.end()) return std::nullopt;
    // For "+12% защиты кавалерии" the share is 0.12 and the bonus lies one step after
    // infantry_def.
    stat.effect = bonus_after(value->first, static_cast<std::size_t>(type - TYPES.begin()));
    return stat;
}

template bool json::read(json::Reader&, HeroTable&);
