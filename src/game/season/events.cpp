/*
 * Holds the table of weekly events and works out from a time alone which of them runs. `spans_at`
 * counts the weeks since `EPOCH`, `event_at` finds the row for the time within that week and turns
 * its offsets into real times, and `stage_of` and `is_bloody` look further into such a run.
 * Nothing is stored between calls, so the same time gives the same run wherever it is asked.
 */
#include "game/season/events.h"

#include <algorithm>

#include "base/format.h"

namespace {

// An event has to say all that has no default.
#pragma GCC diagnostic push
#pragma GCC diagnostic error "-Wmissing-field-initializers"

constexpr EventPoints GOBLINS{.goblins = 10}, UNDEAD{.undead = 25},
    TOURNAMENT{.power = 10, .city = 50, .defence = 30, .killed = 2, .wounded = 5, .scouted = 20};

// Russian needs three forms of the word, as in 1 очко, 2 очка, 5 очков.
std::string points_text(int points) { return text::counted(points, "очко", "очка", "очков"); }

}  // namespace

// The rows must stand in the order of `EventKind`, because `row_of` uses the kind as an index.
// Their spans must meet without a gap from 0 to `CYCLE`, because `event_at` uses the row it finds
// without asking whether there was one. Stages count from the beginning of their event, not of the
// week: the second day of the tournament is `DAY_S` to `2 * DAY_S`, though it is the seventh of
// the week.
const std::array<LiveEvent, names_of<EventKind>.size()> live::EVENTS = std::to_array<LiveEvent>(
    {{.kind = EventKind::goblins,
      .from = 0,
      .to = 3 * DAY_S,
      .name = "Неделя гоблинов",
      .description = text::filled("Разбивайте стоянки и банды гоблинов: %s за каждый уровень лагеря.",
                                  points_text(GOBLINS.goblins)),
      .colour = "6fbf4a",
      .picture = "assets/sprites/heroes/e_goblin.png",
      .points = GOBLINS,
      .milestones = {{100, {{RewardKind::food, 8000}, {RewardKind::wood, 8000}}},
                     {300, {{RewardKind::speedup_60, 2}, {RewardKind::stone, 4000}}},
                     {700, {{RewardKind::medal, 2}, {RewardKind::gold, 3000}}}}},
     {.kind = EventKind::undead,
      .from = 3 * DAY_S,
      .to = 5 * DAY_S,
      .name = "Нашествие нежити",
      .description = text::filled("У каждого замка поднялись курганы нежити. %s за уровень склепа или "
                                  "кургана, курганы исчезнут с концом события.",
                                  points_text(UNDEAD.undead)),
      .colour = "9a7ad8",
      .picture = "assets/sprites/heroes/e_undead.png",
      .points = UNDEAD,
      .milestones = {{100, {{RewardKind::mana, 600}, {RewardKind::gold, 1500}}},
                     {300, {{RewardKind::speedup_60, 3}}},
                     {700, {{RewardKind::medal, 3}, {RewardKind::mana, 1500}}}},
      .camps = "undead"},
     {.kind = EventKind::power,
      .from = 5 * DAY_S,
      .to = 7 * DAY_S,
      .name = "Турнир силы",
      .description = "Два этапа по суткам: «Рост силы» и «Кровавая неделя». Очки обоих этапов идут в "
                     "один счёт и один рейтинг.",
      .colour = "e0b85a",
      .picture = "assets/sprites/ui/m_events.png",
      .points = TOURNAMENT,
      .milestones = {{100, {{RewardKind::speedup_15, 4}, {RewardKind::food, 6000}}},
                     {300, {{RewardKind::speedup_60, 2}, {RewardKind::wood, 8000}}},
                     {700, {{RewardKind::medal, 3}, {RewardKind::stone, 8000}}}},
      .stages = {{"Рост силы", 0, DAY_S,
                  text::filled("Очко за каждые %d силы, набранной за турнир, и %s за победу над городом "
                               "игрока, %d — за удержанную оборону.",
                               TOURNAMENT.power, points_text(TOURNAMENT.city), TOURNAMENT.defence)},
                 {"Кровавая неделя", DAY_S, 2 * DAY_S,
                  "Бои с живыми игроками: очки за каждого убитого и раненого врага — и в нападении, и "
                  "в обороне, даже при поражении. Разведка города игрока — тоже очки.",
                  true}}}});
#pragma GCC diagnostic pop

std::vector<EventDeed> LiveEvent::deeds() const {
    std::vector<EventDeed> deeds;
    // What gives nothing is left out, so an event that sets none of these five numbers has an
    // empty list. `words` is passed in because the numbers differ in sense: for killed and wounded
    // they are soldiers per point, for the others points per deed.
    const auto add = [&](int number, const char* what, auto words) {
        if (number > 0) deeds.push_back({what, words(number)});
    };
    const auto one_for = [](int soldiers) { return text::filled("1 очко за %d бойцов", soldiers); };
    add(points.killed, "Убит враг в бою с игроком", one_for);
    add(points.wounded, "Ранен враг в бою с игроком", one_for);
    add(points.scouted, "Разведка города игрока",
        [](int each) { return points_text(each) + ", раз в час на город"; });
    add(points.city, "Победа над городом игрока", points_text);
    add(points.defence, "Удержанная оборона", points_text);
    return deeds;
}

std::int64_t live::spans_at(std::int64_t t, std::int64_t length) {
    const std::int64_t since = t - EPOCH;
    // Division in C++ rounds towards zero, but times before `EPOCH` must round down. One second
    // before it, the quotient is 0 and the remainder -1, which gives span -1; exactly one length
    // before it, the remainder is 0 and the quotient -1 already holds.
    return since / length - (since % length < 0 ? 1 : 0);
}

EventRun live::event_at(std::int64_t t) {
    const std::int64_t week = spans_at(t, CYCLE);
    const std::int64_t begins = EPOCH + week * CYCLE;
    // The start belongs to an event and its end to the next. Eight days after `EPOCH` it is week
    // 1, one day in: the run is `goblins-1`, from day 7 to day 10.
    const auto* const event = std::ranges::find_if(
        EVENTS, [&](const LiveEvent& row) { return t - begins >= row.from && t - begins < row.to; });
    return {.index = static_cast<int>(event - EVENTS.begin()),
            .id = std::string(name_of(event->kind)) + '-' + std::to_string(week),
            .kind = event->kind,
            .start = begins + event->from,
            .end = begins + event->to};
}

std::optional<int> live::stage_of(const EventRun& run, std::int64_t t) {
    const LiveEvent& event = row_of(run.kind);
    if (event.stages.empty()) return std::nullopt;
    for (int i = 0; const EventStage& stage : event.stages) {
        if (t >= run.start + stage.from && t < run.start + stage.to) return i;
        ++i;
    }
    // A time outside all stages counts as the last one. At the very end of the tournament and
    // after it, the answer is therefore still stage 1.
    return static_cast<int>(event.stages.size()) - 1;
}

// False for an event without stages. After the end of a run its last stage decides, as `stage_of`
// goes on naming it.
bool live::is_bloody(const EventRun& run, std::int64_t t) {
    const auto stage = stage_of(run, t);
    return stage && row_of(run.kind).stages[static_cast<std::size_t>(*stage)].is_bloody;
}
