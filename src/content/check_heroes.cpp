/*
 * Validates the hero, talent and skill card tables against the program's fixed expectations and
 * against each other. Small predicates at the top decide whether a bonus, a role word or an effect
 * is usable, and the checks below apply them entry by entry, reporting the path of each one that
 * fails through Places. Checks look up related entries in the same Data, so it must be completely
 * loaded first. The closing table groups the checks by data file and is exposed as a span.
 */
#include <algorithm>
#include <set>

#include "base/text.h"
#include "content/check.h"
#include "content/tables.h"

// Heroes, artifacts, talents, skill cards.

namespace {

using content::holds;
using content::Places;

// The race is stored beside the id because known_heroes requires both to match.
struct KnownHero {
    const char* id;
    Race race;
};
/// Heroes whom the program's own code and scenarios name.
constexpr std::array KNOWN_HEROES{
    KnownHero{"edgar", Race::humans},   KnownHero{"rowena", Race::humans},  KnownHero{"aldren", Race::humans},
    KnownHero{"illariel", Race::elves}, KnownHero{"eldara", Race::elves},   KnownHero{"bruni", Race::dwarves},
    KnownHero{"greta", Race::dwarves},  KnownHero{"olgrim", Race::dwarves}, KnownHero{"zugra", Race::orcs}};
// Ids that must exist among the artifacts; known_artifacts reports each one that cannot be found.
constexpr std::array KNOWN_ARTIFACTS{"dawn_blade", "deep_shield", "storm_staff", "phoenix_feather"};

// The role words allowed after the first one. The first word is not looked up here; the troop type
// is derived separately by type_of_role.
constexpr std::array OTHER_ROLES{"оборона",  "налёт",    "натиск", "поддержка", "лечение",
                                 "контроль", "разведка", "сбор",   "добыча"};

// Bonuses accepted for heroes and talents in addition to the enum range tested by is_hero_bonus.
constexpr std::array HERO_BONUSES{Bonus::all_atk,  Bonus::all_def,     Bonus::all_hp,     Bonus::city_atk,
                                  Bonus::city_def, Bonus::skill_dmg,   Bonus::rage_start, Bonus::capacity,
                                  Bonus::load,     Bonus::march_speed, Bonus::gather,     Bonus::loot,
                                  Bonus::wounded};

// Depends on the order of the Bonus enum: each enumerator up to and including siege_hp is accepted
// without being listed. One inserted before siege_hp becomes valid by itself, while one added
// after it must be put in HERO_BONUSES.
bool is_hero_bonus(Bonus bonus) { return bonus <= Bonus::siege_hp || holds(HERO_BONUSES, bonus); }

// A hero with no source list comes from nowhere, so the answer is false.
bool comes_from(const Hero& hero, std::string_view source) {
    return hero.source && holds(*hero.source, source);
}

/// Whether a skill has the values that its kind needs.
bool is_complete(const SkillEffect& skill) {
    // There is no default case, which lets compilers warn when a new kind is not handled. Such a
    // kind would reach the final return and count as incomplete.
    switch (skill.kind) {
        case SkillKind::burst:
            return skill.k > 0;
        case SkillKind::volley:
            return skill.k > 0 && skill.hits > 0;
        case SkillKind::dot:
            return skill.k > 0 && skill.dur > 0;
        case SkillKind::stun:
            return skill.dur > 0;
        case SkillKind::armor_break:
            return skill.k > 0 && skill.vuln > 0 && skill.dur > 0;
        case SkillKind::warcry:
            return skill.atk > 0 && skill.dur > 0;
        case SkillKind::shield:
            return skill.reduce > 0 && skill.dur > 0;
        case SkillKind::fortify:
            return skill.def > 0 && skill.dur > 0;
        case SkillKind::heal:
            return skill.revive > 0;
        case SkillKind::dive:
            // Besides its strength, this kind needs both a list of targets and a fallback value,
            // since the listed targets may be absent.
            return skill.k > 0 && !skill.vs.empty() && skill.fallback > 0;
        case SkillKind::berserk:
            return skill.k > 0 && skill.grow > 0;
        case SkillKind::rage_steal:
            return skill.k > 0 && skill.steal > 0;
    }
    return false;
}

// Follows the same scheme as the skill overload, with the smaller set of artifact kinds. How often
// the effect fires is judged separately in artifact_effects.
bool is_complete(const ArtifactEffect& effect) {
    switch (effect.kind) {
        case ArtifactKind::burst:
            return effect.k > 0;
        case ArtifactKind::stun:
            return effect.dur > 0;
        case ArtifactKind::revive:
            return effect.revive > 0;
        case ArtifactKind::shield:
            return effect.reduce > 0 && effect.dur > 0;
        case ArtifactKind::warcry:
            return effect.atk > 0 && effect.dur > 0;
    }
    return false;
}

void known_heroes(const Data& data, Places& places) {
    for (const auto& [id, race] : KNOWN_HEROES) {
        const Hero* const hero = data.hero(id);
        // The pointer is tested first, so an unknown id is reported and not dereferenced.
        places.unless(hero && hero->race == race && !hero->hidden(), "heroes.{}", id);
    }
}

// An id needs at least one character that is not a digit: "7a" passes, "007" fails. An empty id
// fails too, because the search finds nothing.
void hero_ids(const Data& data, Places& places) {
    for (const Hero& hero : data.heroes) {
        const std::string_view id = hero.id.text();
        places.unless(id.find_first_not_of("0123456789") != id.npos, "heroes.{}", id);
    }
}

// Full names must be unique across all heroes, short names only within a race, so two races may
// share one.
void hero_names(const Data& data, Places& places) {
    std::set<std::string_view> names;
    // The views borrow their text from the hero data, so neither set may outlive it.
    std::set<std::pair<Race, std::string_view>> short_names;
    for (const Hero& hero : data.heroes)
        places.unless(
            names.insert(hero.name).second && short_names.emplace(hero.race, hero.short_name()).second,
            "heroes.{}.name", hero.id.text());
}

// Positions matter here: in each race's list the second hero must come from a chapter, and the
// third must be epic and come from both a chapter and the rookie path. Reordering that list
// changes which heroes are tested. The size test guards the indexing.
void first_heroes(const Data& data, Places& places) {
    for (const Race race : RACE_KEYS) {
        const auto& heroes = data.race_heroes(race);
        places.unless(heroes.size() >= 3 && comes_from(*heroes[1], "chapter") &&
                          comes_from(*heroes[2], "chapter") && comes_from(*heroes[2], "rookie") &&
                          heroes[2]->rarity == Rarity::epic,
                      "heroes ({})", name_of(race));
    }
}

// A role must yield a troop type, and an explicit troop, if set, must agree with it. The words
// after the first must come from OTHER_ROLES.
void hero_roles(const Data& data, Places& places) {
    for (const Hero& hero : data.heroes) {
        const auto words = text::split(hero.role, ", ");
        const auto type = Hero::type_of_role(hero.role);
        const bool sound = type && (!hero.troop || hero.troop == type) &&
                           std::all_of(words.begin() + 1, words.end(),
                                       [](const std::string& word) { return holds(OTHER_ROLES, word); });
        places.unless(sound, "heroes.{}.role", hero.id.text());
    }
}

// Experience may stay equal from one level to the next but may not fall. Since the first value is
// above 0 and the curve is sorted, the whole curve is positive.
void hero_levels(const Data& data, Places& places) {
    for (const Hero& hero : data.heroes)
        places.unless(hero.max_level >= 25 && !hero.exp_curve.empty() && hero.exp_curve.front() > 0 &&
                          std::ranges::is_sorted(hero.exp_curve),
                      "heroes.{}.exp_curve", hero.id.text());
}

// The list must not be empty, as all_of alone would accept a hero without branches.
void hero_branches(const Data& data, Places& places) {
    for (const Hero& hero : data.heroes)
        places.unless(!hero.talent_branches.empty() &&
                          std::ranges::all_of(hero.talent_branches,
                                              [&](Id id) { return data.talents.branches.contains(id); }),
                      "heroes.{}.talent_branches", hero.id.text());
}

void hero_bonuses(const Data& data, Places& places) {
    for (const Hero& hero : data.heroes) {
        // A resource may be named only for a gathering bonus; on another effect it is reported.
        for (const PassiveBonus& passive : hero.passive)
            places.unless(
                is_hero_bonus(passive.effect) && (passive.res.empty() || passive.effect == Bonus::gather),
                "heroes.{}.passive", hero.id.text());
        // The personal bonus is optional, and a hero without one passes.
        places.unless(!hero.personal || is_hero_bonus(hero.personal->effect), "heroes.{}.personal",
                      hero.id.text());
    }
}

void hero_skills(const Data& data, Places& places) {
    for (const Hero& hero : data.heroes)
        places.unless(is_complete(hero.active_skill.effect), "heroes.{}.active_skill.effect", hero.id.text());
}

/// Battle events find a skill by its name alone.
void skill_names(const Data& data, Places& places) {
    for (const Hero& hero : data.heroes)
        for (const Hero& other : data.heroes)
            places.unless(hero.active_skill.name != other.active_skill.name ||
                              hero.active_skill.effect == other.active_skill.effect,
                          "heroes.{}.active_skill.name", hero.id.text());
}

void known_artifacts(const Data& data, Places& places) {
    for (const char* const id : KNOWN_ARTIFACTS) places.unless(data.artifact(id), "artifacts.{}", id);
}

void artifact_names(const Data& data, Places& places) {
    std::set<std::string_view> names;
    for (const Artifact& artifact : data.artifacts)
        places.unless(names.insert(artifact.name).second, "artifacts.{}.name", artifact.id.text());
}

// Each price pays for one step up, so an artifact with max_level 10 needs 9 of them. Equal
// neighbours are allowed.
void artifact_levels(const Data& data, Places& places) {
    for (const Artifact& artifact : data.artifacts)
        places.unless(std::ssize(artifact.upgrade_mana) == artifact.max_level - 1 &&
                          std::ranges::is_sorted(artifact.upgrade_mana),
                      "artifacts.{}.upgrade_mana", artifact.id.text());
}

void artifact_effects(const Data& data, Places& places) {
    for (const Artifact& artifact : data.artifacts) {
        const ArtifactEffect& fx = artifact.active.fx;
        // Comparing the two tests with != demands exactly one trigger. With every 3 and below 0
        // the effect is sound; with both set, or neither, it fails. Since below is a fraction, it
        // may not exceed 1.
        places.unless(is_complete(fx) && (fx.every > 0) != (fx.below > 0) && fx.below <= 1,
                      "artifacts.{}.active.fx", artifact.id.text());
    }
}

// Each talent needs a usable bonus, at least one level and the {v} marker in its text, where the
// value is to appear.
void talent_bonuses(const Data& data, Places& places) {
    for (const TalentBranch& branch : data.talents.branches)
        for (const TalentNode& node : branch.nodes)
            places.unless(
                is_hero_bonus(node.effect) && node.max >= 1 && node.text.find("{v}") != std::string::npos,
                "branches.{}.{}", branch.id.text(), node.name);
}

// Adds up the levels of all nodes but the last and requires that they can cover special_need. Four
// nodes with max 5 give 20, so a special_need of 20 passes and 21 fails.
void special_nodes(const Data& data, Places& places) {
    for (const TalentBranch& branch : data.talents.branches) {
        int sum = 0;
        // Written as i + 1 < size() because size() - 1 would wrap around to a huge number for a
        // branch without nodes.
        for (std::size_t i = 0; i + 1 < branch.nodes.size(); ++i) sum += branch.nodes[i].max;
        places.unless(data.talents.special_need <= sum, "branches.{}", branch.id.text());
    }
}

// The second hero must open at a town hall level that exists, and a missing town hall fails the
// check as well.
void talent_levels(const Data& data, Places& places) {
    const Building* const town_hall = data.building("town_hall");
    places.unless(data.talents.points_per_level == 1, "points_per_level");
    places.unless(town_hall && data.talents.second_hero_town_hall <= town_hall->levels.top(),
                  "second_hero_town_hall");
}

// Each rarity up to epic needs a card for no particular race, so players of every race have one to
// get. Legendary cards are not allowed at all.
void common_cards(const Data& data, Places& places) {
    for (const Rarity rarity : {Rarity::common, Rarity::rare, Rarity::epic})
        places.unless(std::ranges::any_of(data.cards,
                                          [&](const SkillCard& card) {
                                              return card.rarity == rarity && card.race == Race::none;
                                          }),
                      "cards ({})", name_of(rarity));
    for (const SkillCard& card : data.cards)
        places.unless(card.rarity != Rarity::legendary, "cards.{}.rarity", card.id.text());
}

void card_names(const Data& data, Places& places) {
    std::set<std::string_view> names;
    for (const SkillCard& card : data.cards)
        places.unless(names.insert(card.name).second, "cards.{}.name", card.id.text());
}

// Works in both directions: a passive effect on an active card fails, and so does an active effect
// on a passive card.
void card_kinds(const Data& data, Places& places) {
    for (const SkillCard& card : data.cards)
        places.unless(is_passive(card.effect.kind) == (card.type == CardType::passive),
                      "cards.{}.effect.kind", card.id.text());
}

// Each equality ties a condition to its card type, so a missing condition and a superfluous one
// both fail. A card of type every with every 3, no other condition and the strike trigger is
// sound; give it below 0.5 as well and it fails. Triggers other than strike belong to the chance
// type alone.
void card_triggers(const Data& data, Places& places) {
    for (const SkillCard& card : data.cards) {
        const bool by_chance = card.type == CardType::chance || card.type == CardType::after_skill;
        // Unlike a plain 0 to 1 test, this one excludes 0, which stands for a condition that is
        // not set.
        const auto is_share = [](double value) { return value > 0 && value <= 1; };
        const bool sound = (card.type == CardType::every) == (card.every >= 1) &&
                           (card.type == CardType::below) == is_share(card.below) &&
                           by_chance == (is_share(card.chance.first) && is_share(card.chance.last)) &&
                           (card.on == CardTrigger::strike || card.type == CardType::chance);
        places.unless(sound, "cards.{}", card.id.text());
    }
}

// Rows carry the file in which the fault is to be corrected. Artifact checks therefore name
// heroes.json, while talents and cards have files of their own.
constexpr content::Rule ROWS_OF_HERO[] = {
    {"heroes.json", "этого героя называет сама игра: он нужен, у своей расы и не скрытый", known_heroes},
    {"heroes.json", "id героя не может быть числом", hero_ids},
    {"heroes.json", "имя занято, или его первое слово уже есть у этой расы", hero_names},
    {"heroes.json", "нужны три героя: второй — за главу, третий, эпический, — за главу и путь новичка",
     first_heroes},
    {"heroes.json", "неизвестное слово роли, или войска не те, что в роли", hero_roles},
    {"heroes.json", "нужны 25 уровней или больше и опыт, не убывающий с уровнем", hero_levels},
    {"heroes.json", "такой ветви талантов нет", hero_branches},
    {"heroes.json", "такой бонус у героя не действует", hero_bonuses},
    {"heroes.json", "умению не хватает значений его вида", hero_skills},
    {"heroes.json", "умение с этим именем уже есть, и действует оно иначе", skill_names},
    {"heroes.json", "этот артефакт называет сама игра", known_artifacts},
    {"heroes.json", "имя занято", artifact_names},
    {"heroes.json", "цен маны должно быть на одну меньше, чем уровней, и они не убывают", artifact_levels},
    {"heroes.json", "нужны значения вида и одно условие: every или below", artifact_effects},
    {"talents.json", "такой бонус у таланта не действует, или в тексте нет {v}", talent_bonuses},
    {"talents.json", "очков первых четырёх талантов не хватит, чтобы открыть пятый", special_nodes},
    {"talents.json", "тексты игры называют другое значение, или такого уровня нет", talent_levels},
    {"skills.json", "в каждой редкости до эпической нужна карта для всех рас", common_cards},
    {"skills.json", "имя занято", card_names},
    {"skills.json", "карта этого типа так не действует", card_kinds},
    {"skills.json", "нужно условие, и только то, что подходит типу карты", card_triggers},
};

}  // namespace

// Points at the static table above, so it needs no work at startup and stays valid for the whole
// run.
constinit const std::span<const content::Rule> content::HERO_RULES = ROWS_OF_HERO;
