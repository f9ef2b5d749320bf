/*
 * Gives the calendar of the war season and the fixed tables of its camps, places and armies.
 * `season_at` splits a season into preparation, fighting and a closing phase by the clock alone.
 * The tables are built at their first use and live until the program ends, so references and
 * pointers to them stay valid; only `rival_army` returns an army of its own, because it changes
 * the numbers.
 */
#include "game/season/war.h"

#include <algorithm>

#include "game/season/events.h"

namespace {

constexpr Troop infantry(int tier) { return {TroopType::infantry, tier}; }
constexpr Troop cavalry(int tier) { return {TroopType::cavalry, tier}; }
constexpr Troop archers(int tier) { return {TroopType::archer, tier}; }
constexpr Troop mages(int tier) { return {TroopType::mage, tier}; }

// Levels outside 1 to 3 take the nearest row: 0 gets the first army and 5 the third.
const Army& of_level(const std::array<Army, 3>& guards, int level) {
    return guards[static_cast<std::size_t>(std::clamp(level, 1, 3) - 1)];
}

}  // namespace

WarSeason war::season_at(std::int64_t t) {
    const std::int64_t number = live::spans_at(t, SEASON);
    const std::int64_t start = live::EPOCH + number * SEASON;
    const std::int64_t fights = start + PREPARATION, ends = fights + FIGHTING;
    // Each phase begins exactly at its boundary: at `war_start` it is already war, and at
    // `war_end` war no longer.
    return {.number = number,
            .start = start,
            .war_start = fights,
            .war_end = ends,
            .end = start + SEASON,
            .phase = t < fights ? WarPhase::prep
                     : t < ends ? WarPhase::war
                                : WarPhase::end};
}

const std::array<war::Camp, 3>& war::camps() {
    // `camp` searches by these ids. "k1" is also the default of `SaveState::war_camp`, so it can't
    // be renamed here alone.
    static const std::array<Camp, 3> CAMPS{Camp{"k1", "Тарвелия", "ТЛ", Race::humans, {58, 182}},
                                           Camp{"k2", "Пепельный Предел", "ПП", Race::orcs, {184, 56}},
                                           Camp{"k3", "Северная Марка", "СМ", Race::elves, {52, 54}}};
    return CAMPS;
}

const war::Camp* war::camp(Id id) {
    const auto found = std::ranges::find(camps(), id, &Camp::id);
    // An unknown id gives null, which the caller has to check.
    return found == camps().end() ? nullptr : &*found;
}

const std::array<war::Place, 7>& war::places() {
    // The last text of a place states its bonuses in words and isn't derived from them: 0.05
    // stands beside "+5%". Whoever changes a number must change both.
    static const std::array<Place, 7> PLACES{
        Place{"Алтарь Тарвелии",
              3,
              {{Bonus::all_atk, 0.05}, {Bonus::all_def, 0.05}, {Bonus::march_speed, 0.05}},
              "атака и защита +5%, марш +5%"},
        Place{"Святилище Ярости", 1, {{Bonus::all_atk, 0.05}}, "атака всех войск +5%"},
        Place{"Святилище Стойкости", 2, {{Bonus::all_def, 0.05}}, "защита всех войск +5%"},
        Place{"Святилище Ветров", 1, {{Bonus::march_speed, 0.1}}, "скорость марша +10%"},
        Place{"Святилище Плодородия",
              2,
              {{Bonus::food_prod, 0.15}, {Bonus::wood_prod, 0.1}},
              "еда +15%, дерево +10%"},
        Place{"Святилище Недр",
              1,
              {{Bonus::stone_prod, 0.15}, {Bonus::gold_prod, 0.1}},
              "камень +15%, золото +10%"},
        Place{"Святилище Зодчих", 2, {{Bonus::build_speed, 0.1}}, "скорость стройки +10%"}};
    return PLACES;
}

const Army& war::neutral_guard(int level) {
    static const std::array<Army, 3> GUARDS{
        Army{{infantry(1), 1400}, {archers(1), 700}, {cavalry(1), 400}},
        Army{{infantry(2), 1600}, {archers(2), 900}, {cavalry(1), 800}, {mages(1), 400}},
        Army{{infantry(2), 4000}, {archers(2), 2500}, {cavalry(2), 1800}, {mages(2), 1500}}};
    return of_level(GUARDS, level);
}

Army war::rival_army(int level, int week) {
    constexpr double GROWTH = 0.25;
    static const std::array<Army, 3> ARMIES{
        Army{{infantry(1), 1500}, {cavalry(1), 800}, {archers(1), 600}},
        Army{{infantry(2), 1500}, {cavalry(1), 1200}, {archers(2), 800}},
        Army{{infantry(2), 3200}, {cavalry(2), 2000}, {archers(2), 1800}, {mages(2), 900}}};
    // A copy, so that the growth of one call doesn't pile up in the table for the next.
    Army army = of_level(ARMIES, level);
    // Growth is linear, a quarter of the first strength for each week. At level 1 in week 2 the
    // factor is 1.5: 2250 infantry, 1200 cavalry and 900 archers; week 0 gives the table as it
    // stands.
    for (auto& [troop, count] : army) count = math::round(count * (1 + GROWTH * week));
    return army;
}

// Weaker than the neutral guard at every level: 1400 soldiers against 2500, 2800 against 3700, and
// 4000 against 9800.
const Army& war::owners_guard(int level) {
    static const std::array<Army, 3> GUARDS{Army{{infantry(1), 900}, {archers(1), 500}},
                                            Army{{infantry(1), 1600}, {archers(1), 900}, {mages(1), 300}},
                                            Army{{infantry(2), 2000}, {archers(2), 1200}, {mages(1), 800}}};
    return of_level(GUARDS, level);
}
