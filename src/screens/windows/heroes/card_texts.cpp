/*
 * Turns the data of cards into the Russian phrases that windows print, and normalises text for
 * search. Each function is self-contained and keeps nothing between calls. What sets a card off
 * and whom it reaches are told separately, so a caller can put the two phrases side by side. An
 * empty string from the rage warning means that there is nothing to say.
 */
#include "screens/windows/heroes/card_texts.h"

#include "base/format.h"
#include "base/text.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/skills.h"
#include "game/heroes/skill_cards.h"
#include "game/heroes/talents.h"
#include "screens/windows/heroes/hero_texts.h"

namespace {

// Rounds before converting, since a plain cast would lose one: 100 * 0.29 is 28.999… in doubles
// and would come out as 28.
int whole_percent(double share) { return math::to_int(math::round(100 * share)); }

}  // namespace

std::string card_texts::type_text(const SkillCard& card, int level) {
    // Looked up before the switch, so `level` has to be one that `card.chance` covers even for
    // types whose phrase doesn't print a chance.
    const std::string chance = rules::percent(card.chance.at(level));
    switch (card.type) {
        case CardType::passive:
            return "действует всегда";
        case CardType::every:
            return text::filled("раз в %d с боя", card.every);
        case CardType::chance:
            return text::filled(
                "шанс %s %% %s", chance,
                card.on == CardTrigger::hit_taken ? "когда отряд получил урон" : "при обычном ударе");
        case CardType::after_skill:
            return text::filled("шанс %s %% после родного умения", chance);
        case CardType::below:
            return text::filled("один раз, когда в отряде меньше %d %%", whole_percent(card.below));
    }
    return std::string(name_of(card.type));
}

std::string card_texts::form_text(const SkillCard& card) {
    // Comes before the look at the target, so a forge card gets this phrase even if it has an aim
    // too.
    if (card.effect.kind == CardKind::forge) return "меняет форму родного умения: +1 отряд в том же радиусе";
    if (card.target) {
        const Aim& aim = *card.target;
        const std::string radius = hero_texts::number(aim.r);
        switch (aim.shape) {
            case AreaShape::single:
                return "одна цель отряда";
            case AreaShape::circle_target:
                // A falloff of 0.15 adds "−15 % за каждый следующий"; at 0 the phrase ends with
                // the number of troops.
                return text::filled("круг у цели, радиус %s, до %d отрядов", radius, aim.max) +
                       (aim.falloff > 0
                            ? text::filled(", −%d %% за каждый следующий", whole_percent(aim.falloff))
                            : "");
            case AreaShape::circle_self:
                // `aim.max` counts the hero's own troop as well, so a maximum of 3 reads "свой и
                // до 2 союзных".
                return text::filled("круг у героя, радиус %s: свой и до %d союзных", radius, aim.max - 1);
            case AreaShape::fan:
                return text::filled("веер 120° к цели, радиус %s, до %d отрядов", radius, aim.max);
            case AreaShape::chain:
                break;  // no card has it
        }
    }
    return card.type == CardType::passive ? "без области — действует на отряд героя" : "свой отряд";
}

// Adds up starting rage from talents, the hero's own skill and his passive cards. With a cap of
// 300 and a sum of 350 the text names both; a sum of exactly 300 loses nothing, so it stays
// silent. A hero unknown to the content counts 0 for the skill.
std::string card_texts::cap_text(const GameState& game, HeroId id) {
    const Hero* const hero = data().hero(id);
    const double cap = data().game.heroes.caps.rage_start;
    const double rage = rules::talent(game, id, Bonus::rage_start) +
                        (hero ? hero->active_skill.effect.rage_start : 0) +
                        rules::card_passive(game, id, CardKind::rage_start);
    if (rage <= cap) return "";
    return text::filled("Упирается в предел: стартовая ярость %d (без предела было бы %d)",
                        static_cast<int>(cap), static_cast<int>(rage));
}

std::string card_texts::search_form(std::string_view text) {
    // Lowercasing first turns "Ё" into "ё", so one replacement is enough. Decoding is needed
    // because "ё" takes two bytes in UTF-8 and can't be replaced as a single char. Both the query
    // and the text it is compared with must pass through here.
    std::u32string letters = text::decode(text::lower(text::trim(text)));
    std::ranges::replace(letters, U'ё', U'е');
    return text::encode(letters);
}
