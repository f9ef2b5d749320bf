/*
 * Tests the city's tables against one another and against what the game's texts promise. Each test
 * walks the loaded data and hands Places a condition that has to be true, with the path to report
 * when it is not. The rows at the end pair a test with its JSON file and its demand, and
 * content::check runs them through CITY_RULES. The tests only read the data and pass nothing to
 * each other, so one that looks up a building by key also handles its absence, even where another
 * test already demands it.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "content/check.h"
#include "content/tables.h"

// Races, resources, buildings and their words, troops, research.

namespace {

using content::holds;
using content::Places;

// building_keys compares this list with the table in both directions, so a new building has to be
// added here as well.
constexpr std::array CITY{"wall",   "town_hall", "academy",  "mage_tower", "aerie",   "barracks",
                          "stable", "archery",   "hospital", "farm",       "sawmill", "quarry",
                          "mine",   "market",    "embassy",  "watchtower"};
// Only these may produce a resource, and building_values demands that each of their levels does.
constexpr std::array PRODUCERS{"farm", "sawmill", "quarry", "mine"};

/// Bonuses for which the race card has words.
constexpr std::array CARD_BONUSES{
    Bonus::build_speed,  Bonus::cavalry_atk,   Bonus::cavalry_hp, Bonus::archer_atk,   Bonus::march_speed,
    Bonus::scout_radius, Bonus::wood_prod,     Bonus::wall_hp,    Bonus::city_def,     Bonus::stone_prod,
    Bonus::gold_prod,    Bonus::siege_vs_wall, Bonus::troop_cost, Bonus::infantry_atk, Bonus::loot};
// What a research item may improve; research_effects reports any other effect.
constexpr std::array RESEARCH_BONUSES{Bonus::food_prod, Bonus::wood_prod,   Bonus::stone_prod,
                                      Bonus::gold_prod, Bonus::build_speed, Bonus::train_speed,
                                      Bonus::hospital,  Bonus::gather,      Bonus::march_speed,
                                      Bonus::all_atk,   Bonus::all_def,     Bonus::tier};

/// Whether no amount of `more` lies below the one of `less`.
bool covers(const Resources& more, const Resources& less) {
    // Goes by the entries of `less`, so a resource that only the higher level costs is accepted:
    // 100 food is covered by 120 food and 10 wood.
    return std::ranges::all_of(less,
                               [&](const auto& entry) { return more.get(entry.first) >= entry.second; });
}

/// Calls `test(level, value, next)` for each level but the highest.
template <class T>
void each_step(const ByLevel<T>& levels, auto test) {
    // Levels count from 1, and the loop ends below the top because it also reads the level above.
    // A table with a single level has no step to test.
    for (int level = 1; level < levels.top(); ++level) test(level, levels.at(level), levels.at(level + 1));
}

void start_heroes(const Data& data, Places& places) {
    for (const Race race : RACE_KEYS) {
        const auto& heroes = data.race_heroes(race);
        // The list is tested for being empty first, since front() needs an element.
        places.unless(!heroes.empty() && heroes.front()->id == data.races[race].start_hero, "{}.start_hero",
                      name_of(race));
    }
}

void race_bonuses(const Data& data, Places& places) {
    for (const Race race : RACE_KEYS)
        for (const auto& [bonus, share] : data.races[race].bonus)
            places.unless(holds(CARD_BONUSES, bonus), "{}.bonus.{}", name_of(race), name_of(bonus));
}

void race_weaknesses(const Data& data, Places& places) {
    // The bonus must be absent altogether; even an entry with a share of zero is reported.
    constexpr std::array WEAKNESSES{std::pair{Race::elves, Bonus::wall_hp},
                                    std::pair{Race::dwarves, Bonus::march_speed},
                                    std::pair{Race::orcs, Bonus::all_def}};
    for (const auto& [race, bonus] : WEAKNESSES)
        places.unless(!data.races[race].bonus.contains(bonus), "{}.bonus.{}", name_of(race), name_of(bonus));
}

void told_resources(const Data& data, Places& places) {
    // Stands in the order of RES_KEYS, as both are read with the same index.
    constexpr std::array NAMES{"Еда", "Дерево", "Камень", "Золото", "Мана"};
    for (std::size_t i = 0; i < NAMES.size(); ++i)
        places.unless(data.resources.resources[RES_KEYS[i]].name == NAMES[i], "resources.{}.name",
                      name_of(RES_KEYS[i]));
    places.unless(data.resources.alliance_territory_bonus == 0.25, "alliance_territory_bonus");
}

void springs(const Data& data, Places& places) {
    places.unless(data.resources.mana_points.top() >= 3, "mana_points");
    for (const Source& point : data.resources.mana_points)
        places.unless(point.capacity >= 1 && point.per_hour > 0, "mana_points");
    // Equal values are accepted. The reported index is that of the later row counted from zero: a
    // drop from level 1 to level 2 is named mana_points[1].
    each_step(data.resources.mana_points, [&](int level, const Source& spring, const Source& next) {
        places.unless(next.capacity >= spring.capacity && next.per_hour >= spring.per_hour, "mana_points[{}]",
                      level);
    });
}

void building_keys(const Data& data, Places& places) {
    // The first loop finds keys missing from the table, the second finds buildings that the city
    // has no place for.
    for (const char* const key : CITY) places.unless(data.building(key), "{}", key);
    for (const Building& building : data.buildings)
        places.unless(holds(CITY, building.id.text()), "{}", building.id.text());
}

void building_names(const Data& data, Places& places) {
    std::set<std::string_view> names;
    // insert() fails for a name already seen, so the later of two namesakes is reported. A comma
    // is forbidden because requirement texts such as "Стена 2, Казармы 2" are split at commas.
    for (const Building& building : data.buildings)
        places.unless(names.insert(building.name).second && building.name.find(',') == std::string::npos,
                      "{}.name", building.id.text());
}

void building_levels(const Data& data, Places& places) {
    // The declared maximum and the number of described levels are separate values, so both have to
    // come to 10.
    for (const Building& building : data.buildings)
        places.unless(building.max_level == 10 && building.levels.top() == building.max_level, "{}.max_level",
                      building.id.text());
}

void building_steps(const Data& data, Places& places) {
    for (const Building& building : data.buildings)
        each_step(building.levels, [&](int level, const BuildingLevel& now, const BuildingLevel& next) {
            // Tax runs the other way from the rest: it may only stay or sink as the market grows.
            // The resource produced must not change between levels at all.
            const bool sound = covers(next.cost, now.cost) && next.time_s >= now.time_s &&
                               next.produces == now.produces && next.per_hour >= now.per_hour &&
                               next.capacity >= now.capacity && next.dur >= now.dur &&
                               next.alert_s >= now.alert_s && next.reinforce_cap >= now.reinforce_cap &&
                               next.tax <= now.tax && next.daily_limit >= now.daily_limit;
            places.unless(sound, "{}.levels[{}]", building.id.text(), level);
        });
}

void building_values(const Data& data, Places& places) {
    for (const Building& building : data.buildings) {
        const std::string_view key = building.id.text();
        for (int level = 1; level <= building.levels.top(); ++level) {
            const BuildingLevel& row = building.levels.at(level);
            // A producing level needs a resource other than mana together with a positive rate and
            // capacity.
            const bool made =
                row.produces && row.produces != Resource::mana && row.per_hour > 0 && row.capacity > 0;
            // Each equality works both ways: every wall level needs durability, and no other
            // building may have any. The same goes for the watchtower's alarm, the embassy's room
            // and the market's limit. Tax is only held to the range from 0 up to, but not
            // including, 1.
            const bool sound =
                (holds(PRODUCERS, key) ? made : !row.produces) && (key == "wall") == (row.dur > 0) &&
                (key == "watchtower") == (row.alert_s > 0) && (key == "embassy") == (row.reinforce_cap > 0) &&
                (key == "market") == (row.daily_limit > 0) && row.tax >= 0 && row.tax < 1;
            // Levels count from 1 but the JSON rows from 0, so level 1 is reported as levels[0].
            places.unless(sound, "{}.levels[{}]", key, level - 1);
        }
    }
}

void requirements_are_buildings(const Data& data, Places& places) {
    for (const Building& building : data.buildings)
        for (int level = 1; level <= building.levels.top(); ++level) {
            const BuildingLevel& row = building.levels.at(level);
            // One comma means two requirements, so the text above must have given two entries in
            // needs. An empty text is a case of its own, as it would otherwise count as one part.
            const auto parts = row.requires_text.empty() ? 0 : std::ranges::count(row.requires_text, ',') + 1;
            places.unless(std::ssize(row.needs) == parts, "{}.levels[{}].requires", building.id.text(),
                          level - 1);
        }
}

/// Builds whatever can be built until nothing more can.
void levels_are_reachable(const Data& data, Places& places) {
    const Id town_hall = "town_hall"_id;
    // The level each building has reached so far; one that is not built yet counts as 0.
    OrderedMap<Id, int> city;
    const auto can_rise = [&](const Building& building) {
        // Only the next level up is considered. Past the highest level there is no row, which is
        // what finally stops the building.
        const int next = city.get(building.id) + 1;
        const BuildingLevel* const row = building.levels.find(next);
        if (!row ||
            (next == 1 && building.id != town_hall && building.unlock_town_hall > city.get(town_hall)))
            return false;
        // No building may rise above the town hall, which is itself bound only by its own needs.
        // The unlock level above matters just for the first level of a building.
        return (building.id == town_hall || next <= city.get(town_hall)) &&
               std::ranges::all_of(row->needs,
                                   [&](const Requirement& need) { return city.get(need.key) >= need.level; });
    };
    // Repeats whole passes until one changes nothing. Levels only rise, so a condition once met
    // stays met, and the order of the buildings in the table does not affect the result.
    for (bool built = true; built;) {
        built = false;
        for (const Building& building : data.buildings)
            if (can_rise(building)) {
                ++city[building.id];
                built = true;
            }
    }
    // The level reached is also the zero-based index of the first row that could not be built: a
    // building stuck at level 3 is reported as levels[3], its fourth level.
    for (const Building& building : data.buildings)
        places.unless(city.get(building.id) == building.levels.top(), "{}.levels[{}]", building.id.text(),
                      city.get(building.id));
}

void told_unlocks(const Data& data, Places& places) {
    // These town hall levels are quoted in the game's texts, so a change in the table needs a
    // change of the texts and of this list.
    for (const auto& [key, town_hall] : {std::pair{"hospital", 2}, std::pair{"market", 4}}) {
        const Building* const building = data.building(key);
        places.unless(building && building->unlock_town_hall == town_hall, "{}.unlock_town_hall", key);
    }
}

void human_forms(const Data& data, Places& places) {
    for (const Building& building : data.buildings) {
        const BuildingForms* const words = data.bforms.find(building.id);
        // The first of the six forms is the nominative, which has to equal the common name. The
        // checks before it cover a building without words and a missing human entry.
        places.unless(words && words->of[Race::humans] && words->of[Race::humans]->front() == building.name,
                      "{}.humans", building.id.text());
    }
}

void race_forms(const Data& data, Places& places) {
    for (const BuildingForms& words : data.bforms)
        for (const Race race : RACE_KEYS) {
            const Building* const building = data.building(words.id);
            const auto& forms = words.of[race];
            // Humans are left to human_forms, and words for an unknown building to
            // forms_have_buildings, so neither is reported twice.
            if (race == Race::humans || !building) continue;
            const std::string& own = building->race_names[race];
            // Forms and an own name have to come together. A race with forms must start them with
            // its name for the building, and a race without forms must have an empty name there.
            places.unless(forms ? forms->front() == own : own.empty(), "{}.{}", words.id.text(),
                          name_of(race));
        }
}

void forms_have_buildings(const Data& data, Places& places) {
    for (const BuildingForms& words : data.bforms)
        places.unless(data.building(words.id), "{}", words.id.text());
}

void troop_buildings(const Data& data, Places& places) {
    for (const TroopType type : TROOP_TYPES)
        places.unless(data.building(data.troops.units[type].building), "units.{}.building", name_of(type));
    // Infantry is tied to the barracks by name, beyond the general demand that the building
    // exists.
    places.unless(data.troops.units[TroopType::infantry].building == "barracks"_id,
                  "units.infantry.building");
}

void troop_tiers(const Data& data, Places& places) {
    // The common tier list and each type's own list are separate, and both must have exactly TIERS
    // entries.
    places.unless(data.troops.tiers.top() == TIERS, "tiers");
    for (const TroopType type : TROOP_TYPES)
        places.unless(data.troops.units[type].tiers.top() == TIERS, "units.{}.tiers", name_of(type));
}

void troop_values(const Data& data, Places& places) {
    for (const TroopType type : TROOP_TYPES) {
        const TroopUnit& unit = data.troops.units[type];
        // Both bounds are exclusive, so a speed of 900 is already reported.
        places.unless(unit.speed > 0 && unit.speed < 900, "units.{}.speed", name_of(type));
        for (const TroopTier& tier : unit.tiers) places.unless(tier.hp > 0, "units.{}.tiers", name_of(type));
        // Training cost, time and strength may stay equal between tiers. The place names the
        // higher tier, counted from 1: a drop from tier 1 to tier 2 is reported as tiers.2.
        each_step(unit.tiers, [&](int tier, const TroopTier& now, const TroopTier& next) {
            places.unless(covers(next.cost, now.cost) && next.train_s >= now.train_s && next.atk >= now.atk &&
                              next.def >= now.def && next.hp >= now.hp,
                          "units.{}.tiers.{}", name_of(type), tier + 1);
        });
    }
    // Power has to grow strictly, unlike the values above.
    each_step(data.troops.tiers, [&](int tier, const TierInfo& now, const TierInfo& next) {
        places.unless(next.power > now.power, "tiers.{}", tier + 1);
    });
}

void only_flying_ignores_terrain(const Data& data, Places& places) {
    // Comparing the two truths catches both a flying type bound to terrain and any other type that
    // ignores it.
    for (const TroopType type : TROOP_TYPES)
        places.unless(data.troops.units[type].ignores_terrain == (type == TroopType::flying),
                      "units.{}.ignores_terrain", name_of(type));
}

void told_troops(const Data& data, Places& places) {
    // Follows the order of TROOP_TYPES, since one index serves both lists.
    constexpr std::array NAMES{"Пехота", "Кавалерия", "Лучники", "Маги", "Летуны", "Осадные"};
    for (std::size_t i = 0; i < NAMES.size(); ++i)
        places.unless(data.troops.units[TROOP_TYPES[i]].name == NAMES[i], "units.{}.name",
                      name_of(TROOP_TYPES[i]));
    places.unless(data.troops.siege_vs_wall == 3, "siege_vs_wall");
}

/// Each type beats two others and loses to the other two.
void counters(const Data& data, Places& places) {
    using enum TroopType;
    // Indexed by the attacker's place in the enum, so the rows must keep the order infantry,
    // cavalry, archer, mage, flying. Siege has no row and has to be handled before the lookup.
    constexpr std::array BEATEN{std::array{cavalry, flying}, std::array{archer, mage},
                                std::array{infantry, flying}, std::array{infantry, archer},
                                std::array{cavalry, mage}};
    for (const TroopType attacker : TROOP_TYPES)
        for (const TroopType target : TROOP_TYPES) {
            // A pair missing from the table counts as 1, so neutral pairs may be left out there.
            const double factor = data.troops.counter[attacker].get(target, 1);
            // Siege does 0.7 to every type, its own included. For the others, 1 remains against
            // siege and against their own type: infantry does 1.3 to cavalry, 0.8 to archers and 1
            // to siege.
            double told = 1;
            if (attacker == siege)
                told = 0.7;
            else if (target != siege && target != attacker)
                told = holds(BEATEN[static_cast<std::size_t>(attacker)], target) ? 1.3 : 0.8;
            places.unless(factor == told, "counter.{}.{}", name_of(attacker), name_of(target));
        }
}

void research_effects(const Data& data, Places& places) {
    for (const ResearchItem& item : data.research.list) {
        const bool opens_tier = item.effect == Bonus::tier;
        places.unless(holds(RESEARCH_BONUSES, item.effect), "{}.effect", item.id.text());
        // The placeholder {v} must appear in the text of every item except one that opens a tier,
        // which must not have it.
        places.unless(opens_tier == (item.text.find("{v}") == std::string::npos), "{}.text", item.id.text());
        // Opening tiers is reserved for "veterans", and that item must have exactly two levels.
        places.unless(opens_tier == (item.id == "veterans"_id) && (!opens_tier || item.max == 2), "{}.effect",
                      item.id.text());
    }
    // The loop says nothing when the item is missing from the list, so its presence is demanded
    // here.
    places.unless(data.research_item("veterans"), "veterans");
}

void research_names(const Data& data, Places& places) {
    // Views into the table's own strings, which outlive this set.
    std::set<std::string_view> names;
    for (const ResearchItem& item : data.research.list)
        places.unless(names.insert(item.name).second, "{}.name", item.id.text());
}

void research_levels(const Data& data, Places& places) {
    // Without an academy every item is reported, as no level could then be opened.
    const Building* const academy = data.building("academy");
    // Each further level of an item needs one more academy level: an item that starts at academy 3
    // and has 5 levels needs 3 + 5 - 1 = 7.
    for (const ResearchItem& item : data.research.list)
        places.unless(item.max >= 1 && academy && item.academy + item.max - 1 <= academy->levels.top(),
                      "{}.max", item.id.text());
}

void research_times(const Data& data, Places& places) {
    // An empty list would pass as sorted, so it is ruled out separately. Equal neighbours are
    // allowed.
    places.unless(!data.research.time_s.empty() && std::ranges::is_sorted(data.research.time_s), "time_s");
}

/// Prices are raised to whole tens, so a growth that is not exact would make them slip.
void research_growth(const Data& data, Places& places) {
    // Quarters are exact in binary, so the comparison with floor() needs no tolerance: 1.25 gives
    // 5 and passes, 1.15 gives about 4.6 and is reported.
    const double quarters = data.research.cost_growth * 4;
    places.unless(data.research.cost_growth >= 1 && quarters == std::floor(quarters), "cost_growth");
}

/// Alliances and wars add a tenth each, holy sites what their table says.
void speeds_stay_possible(const Data& data, Places& places) {
    for (const Bonus speed : {Bonus::build_speed, Bonus::train_speed})
        for (const Race race : RACE_KEYS) {
            // The 0.2 stands for the two tenths from alliances and wars, which are counted for
            // building only.
            double sum = data.races[race].bonus.get(speed) + (speed == Bonus::build_speed ? 0.2 : 0);
            // Takes every matching item at its highest level: 0.05 per level over 5 levels adds
            // 0.25.
            for (const ResearchItem& item : data.research.list)
                if (item.effect == speed) sum += item.per_level * item.max;
            // Only the strongest single holy bonus is counted, over all lands and both kinds, and
            // not their sum.
            double holy = 0;
            for (const Race land : RACE_KEYS)
                for (const HolyKind kind : {HolyKind::land, HolyKind::altar})
                    holy = std::max(holy, data.world.holy[kind].bonus.of[land].get(speed));
            // The shares must stay below 1 together, or no time would be left: 0.1 from the race,
            // 0.2, 0.25 from research and 0.1 from a holy site make 0.65 and pass.
            places.unless(sum + holy < 1, "{} ({})", name_of(speed), name_of(race));
        }
}

// Problems come out in the order of these rows. The demand is shown after the file and the place,
// so it has to make sense for every place its test can report.
constexpr content::Rule ROWS_OF_CITY[] = {
    {"races.json", "стартовый герой должен стоять первым в списке своей расы", start_heroes},
    {"races.json", "для такого бонуса на карточке расы нет слов", race_bonuses},
    {"races.json", "бонус спорит со слабостью расы", race_weaknesses},
    {"resources.json", "тексты игры называют другое значение", told_resources},
    {"resources.json", "нужны хотя бы три уровня источников, каждый не беднее прежнего", springs},
    {"buildings.json", "в городе должны быть ровно те здания, для которых есть участки", building_keys},
    {"buildings.json", "имя здания должно быть единственным и без запятой", building_names},
    {"buildings.json", "у здания должно быть 10 уровней, все описанные", building_levels},
    {"buildings.json", "цена, время и польза не должны падать с уровнем", building_steps},
    {"buildings.json", "уровню не хватает значений этого здания, или есть чужие", building_values},
    {"buildings.json", "условие называет неизвестное здание", requirements_are_buildings},
    {"buildings.json", "до этого уровня нельзя достроить", levels_are_reachable},
    {"buildings.json", "тексты игры называют другой уровень ратуши", told_unlocks},
    {"building_forms.json", "нужны шесть форм слова людей, первая — имя здания", human_forms},
    {"building_forms.json", "первая форма должна совпадать с именем здания у этой расы", race_forms},
    {"building_forms.json", "такого здания нет", forms_have_buildings},
    {"troops.json", "войска учит существующее здание, а пехоту — казармы", troop_buildings},
    {"troops.json", "нужны три яруса", troop_tiers},
    {"troops.json", "значение должно быть положительным и не падать с ярусом", troop_values},
    {"troops.json", "над местностью летают летуны, и только они", only_flying_ignores_terrain},
    {"troops.json", "тексты игры называют другое значение", told_troops},
    {"troops.json", "тексты игры называют другой множитель урона", counters},
    {"research.json", "у исследования неизвестное действие или неподходящий текст", research_effects},
    {"research.json", "имя занято", research_names},
    {"research.json", "уровней больше, чем открывает академия", research_levels},
    {"research.json", "нужны времена, не убывающие с уровнем", research_times},
    {"research.json", "рост цены должен быть кратен четверти", research_growth},
    {"research.json", "вместе с другими бонусами время становится нулевым", speeds_stay_possible},
};

}  // namespace

// constinit has the span set up at compile time, so it does not depend on the order in which
// source files are initialized. It only points at the rows, which live as long as the program.
constinit const std::span<const content::Rule> content::CITY_RULES = ROWS_OF_CITY;
