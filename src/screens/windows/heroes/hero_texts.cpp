#include "screens/windows/heroes/hero_texts.h"

#include "base/format.h"
#include "base/text.h"
#include "content/game.h"
#include "content/heroes.h"
#include "game/heroes/heroes.h"
#include "game/heroes/skill_cards.h"
#include "game/heroes/talents.h"

namespace {

/// The text before a mark that doesn't begin it, or all of it.
std::string_view before(std::string_view text, std::string_view mark) {
    const std::size_t at = text.find(mark);
    return at == text.npos || at == 0 ? text : text.substr(0, at);
}

bool comes_from(const Hero& hero, std::string_view source) {
    return hero.source && std::ranges::find(*hero.source, source) != hero.source->end();
}

}  // namespace

std::string hero_texts::number(double value) { return rules::percent(value / 100); }

std::string hero_texts::skill_short(std::string_view description) {
    constexpr int LONG = 45;
    constexpr std::string_view COLON = ": ";
    const std::size_t colon = description.find(COLON);
    const bool has_head = colon != description.npos && colon > 0;
    std::string_view body = has_head ? description.substr(colon + COLON.size()) : description;
    for (const char* const mark : {"; ", ", ", ": "}) body = before(body, mark);
    if (text::length(body) > LONG) body = before(body, " и ");
    if (!has_head) return std::string(body);
    return std::string(before(description.substr(0, colon), " (")) + std::string(COLON) + std::string(body);
}

std::string hero_texts::where(const Hero& hero) {
    const bool is_rookies = comes_from(hero, "rookie"), has_tokens = hero.rarity >= Rarity::epic;
    std::vector<std::string> ways;
    if (comes_from(hero, "chapter")) ways.push_back(text::filled("награда за главу %d", is_rookies ? 4 : 1));
    if (is_rookies) ways.emplace_back("путь новичка, день 7");
    ways.push_back(
        text::filled("знаки и герой целиком — %s сундук", has_tokens ? "золотой" : "серебряный и золотой"));
    if (has_tokens)
        ways.push_back(
            text::filled("общие знаки %s героев", RARITY_OF_PL.at(static_cast<std::size_t>(hero.rarity))));
    return text::join(ways, "; ");
}

std::string hero_texts::area_note(const Hero& hero) {
    const auto& target = hero.active_skill.effect.target;
    if (!target || target->shape == AreaShape::single) return "";
    return "В арене, в бою с игроком в поле и при обороне города отрядов нет: там умение действует сразу на "
           "всё войско, без спада.";
}

std::string hero_texts::note(std::string text, std::string_view name) {
    const std::string lead = std::string(name) + ": ", end = ": " + std::string(name);
    if (text.starts_with(lead))
        text.erase(0, lead.size());
    else if (text.ends_with(end))
        text.resize(text.size() - end.size());
    const std::string shards = "знаки героя " + std::string(name);
    if (const std::size_t at = text.find(shards); at != text.npos) text.replace(at, shards.size(), "знаки");
    return "✓ " + std::string(before(text, " ("));
}

hero_texts::Growth hero_texts::growth(const GameState& game, HeroId hero) {
    if (!game.heroes.contains(hero)) {
        const int have = rules::hero_sh(game, hero), need = data().game.heroes.unlock_shards;
        return {text::filled("знаки %d/%d", have, need), have >= need};
    }
    std::vector<std::string> ready;
    if (rules::hero_star_why(game, hero).empty()) ready.emplace_back("звезда готова");
    const int points = rules::talent_points(game, hero) - rules::talent_used(game, hero);
    if (points > 0) ready.push_back(text::filled("очки талантов: %d", points));
    return {text::join(ready, "\n"), !ready.empty()};
}
