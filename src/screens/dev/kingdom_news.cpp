/*
 * Makes up filled views of an event, the pass, the war and the arena, so that windows can be shown
 * without a server. Times are counted from the moment passed in or from the city's clock, and most
 * figures are fixed, so the same input gives comparable pictures. Rules and content still come
 * from the game's own tables, and the arena fight is really played out. The event and the war
 * share the same list of leading players.
 */
#include "screens/dev/kingdom_news.h"

#include "base/format.h"
#include "content/heroes.h"
#include "game/season/pass.h"
#include "game/state.h"

namespace {

constexpr std::int64_t HOUR = 3600;

// Ten rows in falling order, the fourth being the player. The step is a twelfth of the best result
// in whole numbers, so the last row stays above zero: 1200 gives 1200, 1100 and so on to 300. The
// tags cover the cases a row must cope with: a wide one at the top, then none in each third row,
// and a usual one elsewhere.
std::vector<TopRow> leaders(std::int64_t best) {
    std::vector<TopRow> top;
    for (int i = 0; i < 10; ++i)
        top.push_back({.name = i == 0 ? dev::news::LONGEST_NAME : text::filled("Правитель %d", i + 1),
                       .tag = i % 3 == 2 ? ""
                              : i == 0   ? "ЩЩЩЩ"
                                         : "СЕВ",
                       .pts = best - best / 12 * i,
                       .me = i == 3});
    return top;
}

/// Heroes of one people, as somebody's defence.
std::vector<HeroCard> defence(Race race, int level) {
    // At most three heroes, each a level below the one before, since the number of cards so far is
    // subtracted: level 25 gives 25, 24 and 23. A people with fewer heroes gives a shorter list.
    std::vector<HeroCard> cards;
    for (const Hero* const hero : data().race_heroes(race))
        if (cards.size() < 3) cards.push_back({hero->id, hero->name, level - static_cast<int>(cards.size())});
    return cards;
}

}  // namespace

// Forty hours have passed and eight remain. Milestones and stages come from the event's own row,
// while the player's points and rank are made up.
EventView dev::news::event(EventKind kind, std::int64_t now) {
    const LiveEvent& run = live::row_of(kind);
    EventView view{.kind = kind,
                   .name = run.name,
                   .description = run.description,
                   .start = now - 40 * HOUR,
                   .end = now + 8 * HOUR,
                   .pts = 340,
                   .got = {0, 1},
                   .top = leaders(1200),
                   .players = 1543,
                   .rank = 4,
                   .deeds = run.deeds()};
    std::vector<EventView::Milestone> milestones;
    for (const EventMilestone& milestone : run.milestones)
        milestones.push_back({milestone.points, milestone.reward});
    view.milestones = std::move(milestones);
    std::vector<EventView::Stage> stages;
    // The row keeps stage times as offsets from the start of the event; the view wants moments, so
    // the start is added.
    for (const EventStage& stage : run.stages)
        stages.push_back({stage.name, stage.description, view.start + stage.from, view.start + stage.to});
    // The index of the last stage, or -1 for an event without stages.
    view.stage = static_cast<int>(stages.size()) - 1;
    view.stages = std::move(stages);
    // Losses are shown only for events that give points for the killed; the others leave this
    // block as it is by default.
    if (run.points.killed == 0) return view;
    view.blood = {.dead = 1240, .wounded = 3510, .scout = 2, .pts = 1362};
    return view;
}

// Lists each level of the pass with the points it needs and its reward. Claimed levels are
// gathered in the same loop, so a number above LEVELS claims them all and 0 claims none. Claims
// are not checked against the points.
PassView dev::news::pass(std::int64_t now, std::int64_t points, int claimed) {
    PassView view{
        .number = 1, .end = now + 20 * DAY_S, .points = points, .per_level = ::pass::POINTS_PER_LEVEL};
    std::vector<PassView::Level> levels;
    for (int level = 1; level <= ::pass::LEVELS; ++level) {
        levels.push_back({level, ::pass::points_for(level), ::pass::reward(level)});
        if (level <= claimed) view.claimed.push_back(level);
    }
    view.levels = std::move(levels);
    return view;
}

// The phase decides how much there is. In prep the war begins in 20 hours, and the player has
// sworn to nobody; in other phases it began 200 hours ago and he is sworn. It is open in the war
// phase alone, and the end lies 300 hours ahead in each case.
WarView dev::news::war(std::int64_t now, WarPhase phase) {
    WarView view{
        .open = phase == WarPhase::war,
        .phase = phase,
        .season = 3,
        .war_start = now + (phase == WarPhase::prep ? 20 : -200) * HOUR,
        .war_end = now + 300 * HOUR,
        .camp = "k1"_id,
        .camp_name = war::camp("k1"_id)->name,
        .sworn = phase != WarPhase::prep,
        .buffs = {{Bonus::all_atk, 0.05}, {Bonus::march_speed, 0.1}},
        .pts = 860,
        .min_town_hall = war::MIN_TOWN_HALL,
        .town_hall = 9,
        .rewards = {{{RewardKind::medal, 8}, {RewardKind::gold, 20000}, {RewardKind::speedup_60, 6}},
                    {{RewardKind::medal, 5}, {RewardKind::gold, 12000}, {RewardKind::speedup_60, 4}},
                    {{RewardKind::medal, 3}, {RewardKind::gold, 6000}, {RewardKind::speedup_60, 2}}}};
    std::vector<WarView::Camp> camps;
    std::int64_t score = 12840;
    for (const war::Camp& camp : war::camps()) {
        // Camps get falling scores and fewer shrines in the order of the table: 12840 with 3, 8540
        // with 2, 4240 with 1. The shrine count uses the size of the list before this camp is
        // added. During prep both are 0.
        camps.push_back({.id = camp.id,
                         .name = camp.name,
                         .tag = camp.tag,
                         .race = camp.race,
                         .score = phase == WarPhase::prep ? 0 : score,
                         .shrines = phase == WarPhase::prep ? 0 : 3 - static_cast<int>(camps.size()),
                         .me = camp.id == view.camp});
        score -= 4300;
    }
    // Before the war there is nothing to tell of alliances, shrines, log or last season, so the
    // view ends here, without the points and bonuses set above.
    if (phase == WarPhase::prep) {
        view.kingdoms = std::move(camps);
        view.pts = 0;
        view.buffs = {};
        return view;
    }
    // Needs at least two camps, and must come before the list is moved into the view.
    camps[0].alliances = {"СЕВ", "ЩЩЩЩ", "ВОЛЯ"};
    camps[1].alliances = {"ЩИТ"};
    view.kingdoms = std::move(camps);
    view.alliances = {{"СЕВ", 5230, "k1"_id, "Тарвелия", true},
                      {"ЩИТ", 3100, "k2"_id, "Пепельный Предел", false},
                      {"ЩЩЩЩ", 2900, "k1"_id, "Тарвелия", false}};
    view.alliance_points = 5230;
    view.top = leaders(4100);
    std::vector<WarView::Shrine> shrines;
    // Shrines go round the first three camps, so places 0, 3 and 6 belong to the first. Only place
    // 0 holds the player's troops, and only place 3 is threatened, half an hour from now.
    // Garrisons shrink by 900 each and stay above zero up to index 13, so a longer table of places
    // needs a smaller step.
    for (std::size_t i = 0; i < war::places().size(); ++i) {
        const war::Place& place = war::places()[i];
        const war::Camp& owner = war::camps()[i % 3];
        shrines.push_back({.id = Id("shrine_" + std::to_string(i)),
                           .name = place.name,
                           .level = place.level,
                           .owner = owner.id,
                           .owner_name = owner.name,
                           .bonus_text = place.bonus_text,
                           .garrison = 12000 - 900 * static_cast<int>(i),
                           .mine = i == 0 ? 450 : 0,
                           .threat = i == 3 ? now + HOUR / 2 : 0,
                           .x = 120 + 10.0 * static_cast<double>(i),
                           .y = 120});
    }
    shrines[0].donors = {{LONGEST_NAME, 800}, {"Рагнар", 450}};
    view.shrines = std::move(shrines);
    // Newest first: 5 minutes, over an hour and two and a half hours ago.
    view.log = {{now - 300, "Альянс [СЕВ] взял «Святилище Ветров»"},
                {now - 4000, "Альянс [ЩЩЩЩ] присягнул лагерю «Тарвелия»"},
                {now - 9000, LONGEST_NAME + " перенёс город на земли раздора"}};
    // Here the player's camp came second, so the last season has another order than the present
    // one.
    view.last = {.season = 2,
                 .kingdoms = {{"k2"_id, "Пепельный Предел", 30210, {"ЩИТ"}},
                              {"k1"_id, "Тарвелия", 28000, {"СЕВ", "ВОЛЯ"}},
                              {"k3"_id, "Северная Марка", 9100, {}}},
                 .alliances = {{"ЩИТ", 11200, "k2"_id}, {"СЕВ", 9800, "k1"_id}},
                 .players = {{"Рагнар", "", 5100}, {LONGEST_NAME, "", 4700}}};
    return view;
}

// The city must have at least one defender, since the first of them is taken for the other side of
// the fight.
ArenaView dev::news::arena(const GameState& city) {
    ArenaView view{.rating = 1216,
                   .tries = 3,
                   .wins = 41,
                   .losses = 27,
                   .defence = arena::defenders(city, {}),
                   .reset_in = 5 * HOUR,
                   .week_end = city.now() + 3 * DAY_S};
    view.opponents = {{"u2"_id, LONGEST_NAME, "ЩЩЩЩ", 1220, 1'250'000, defence(Race::orcs, 25)},
                      {"u3"_id, "Рагнар", "", 1190, 840'000, defence(Race::elves, 14)},
                      {"u4"_id, "Эльвина", "СЕВ", 1105, 96'000, defence(Race::dwarves, 9)}};
    const std::vector<HeroId> heroes = arena::defenders(city, {});
    // The city fights itself, all its defenders against the first one alone, which gives a true
    // replay without a second player. The other side then needs a name of its own.
    ArenaReplay fight = arena::duel(city, heroes, city, {heroes.front()});
    fight.name_b = "Рагнар";
    for (int i = 0; i < 8; ++i) {
        // One fight serves all eight rows. The player attacks in the even ones, and the result is
        // turned round in the odd ones, so wins and losses alternate whichever way the duel went.
        // Ratings fall by 5 a row, from 1216 to 1181.
        const bool attacks = i % 2 == 0, won = fight.win == attacks;
        view.history.push_back({.t = city.now() - i * HOUR,
                                .versus = i == 2 ? LONGEST_NAME : "Рагнар",
                                .win = won,
                                .delta = won ? 14 : -12,
                                .rating = 1216 - 5 * i,
                                .attack = attacks,
                                .replay = Written(fight)});
    }
    return view;
}
