/*
 * Ranks the skill cards that a hero could wear. preferred turns the words of his role into one
 * list of wanted cards; pick_list scores the cards that are owned and free against it, sorts them,
 * and keeps the first of each family. The state is only read, so putting the cards on is left to
 * the caller.
 */
#include "game/heroes/card_pick.h"

#include "base/text.h"
#include "content/heroes.h"
#include "game/heroes/skill_cards.h"

namespace {

/// What helps those who have a word in their role, the best first.
struct RolePref {
    // Compared with a word that was lowered and trimmed, so it has to stand here in lower case.
    std::string_view role;
    // The order counts: each place further back costs ten points in pick_list.
    std::vector<std::string_view> cards;
};
const RolePref ROLE_PREF[] = {
    {"оборона", {"s_hymn", "s_counter", "s_grove", "s_bandage", "s_spirit", "s_banner"}},
    {"налёт", {"s_whirl", "s_echo", "s_feast", "s_steel", "s_first", "s_eye"}},
    {"натиск", {"s_whirl", "s_feast", "s_echo", "s_steel", "s_spirit", "s_first"}},
    {"поддержка", {"s_grove", "s_hymn", "s_bandage", "s_eye", "s_echo", "s_first"}},
    {"лечение", {"s_grove", "s_bandage", "s_hymn", "s_spirit", "s_first"}},
    {"контроль", {"s_frost", "s_echo", "s_eye", "s_meteor", "s_first"}},
    {"разведка", {"s_echo", "s_first", "s_eye", "s_whirl", "s_stride"}},
    {"сбор", {"s_forge", "s_eye", "s_echo", "s_packs", "s_first"}},
    {"добыча", {"s_feast", "s_whirl", "s_packs", "s_steel", "s_first"}},
    {"лучники", {"s_eye", "s_echo", "s_meteor", "s_steel", "s_first"}},
    {"осада", {"s_breach", "s_forge", "s_meteor", "s_banner", "s_steel"}},
};

/// The cards for all words of a role, one list after the other.
std::vector<std::string_view> preferred(std::string_view role) {
    // A word without a row adds nothing. A card may come twice when two words share it; pick_list
    // finds the first place, so the better one counts.
    std::vector<std::string_view> cards;
    for (const std::string& part : text::split(text::lower(role), ",")) {
        const auto* const row = std::ranges::find(ROLE_PREF, text::trim(part), &RolePref::role);
        if (row != std::end(ROLE_PREF)) cards.insert(cards.end(), row->cards.begin(), row->cards.end());
    }
    return cards;
}

/// Of use on the way, not in a fight.
bool is_for_the_way(CardKind kind) { return kind == CardKind::march_speed || kind == CardKind::load; }

struct Rated {
    const SkillCard* card;
    int score;
};

}  // namespace

std::vector<CardId> rules::pick_list(const GameState& state, HeroId id) {
    const Hero* const hero = data().hero(id);
    if (!hero) return {};
    const std::vector<std::string_view> wanted = preferred(hero->role);
    std::vector<Rated> rated;
    for (const SkillCard& card : data().cards) {
        // Cards that this hero wears himself stay in the running; otherwise a second call would
        // drop what the first one had put on him.
        const HeroId wearer = worn_by(state, card.id);
        if (!has_card(state, card.id) || (!wearer.empty() && wearer != id)) continue;
        const auto place = std::ranges::find(wanted, card.id.text()) - wanted.begin();
        const bool is_wanted = place < std::ssize(wanted);
        // March speed and load get in only when the role asks for them by name.
        if (!is_wanted && is_for_the_way(card.effect.kind)) continue;
        // The first wanted card gets 100, the third 80. With a rarity of value 2 and level 4, that
        // third card comes to 80 + 10 + 4 = 94.
        const int for_role = is_wanted ? 100 - 10 * static_cast<int>(place) : 0;
        rated.push_back({&card, for_role + 5 * static_cast<int>(card.rarity) + card_level(state, card.id)});
    }
    // Equal scores go by id, so the same state gives the same list.
    std::ranges::stable_sort(rated, [](const Rated& a, const Rated& b) {
        return a.score != b.score ? a.score > b.score : a.card->id.text() < b.card->id.text();
    });

    std::vector<CardId> picked;
    std::vector<Id> families;
    for (const Rated& each : rated) {
        // The list is sorted by now, so the first card met of a family is its best.
        if (std::ranges::find(families, each.card->fam) != families.end()) continue;
        families.push_back(each.card->fam);
        picked.push_back(each.card->id);
    }
    return picked;
}
