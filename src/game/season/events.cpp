#include "game/season/events.h"

#include <algorithm>

const std::array<LiveEvent, 3> live::EVENTS{
    LiveEvent{.kind = EventKind::goblins,
              .from = 0,
              .to = 3 * DAY_S,
              .name = "Неделя гоблинов",
              .description = "Разбивайте стоянки и банды гоблинов: 10 очков за каждый уровень лагеря.",
              .milestones = {{100, {{RewardKind::food, 8000}, {RewardKind::wood, 8000}}},
                             {300, {{RewardKind::speedup_60, 2}, {RewardKind::stone, 4000}}},
                             {700, {{RewardKind::medal, 2}, {RewardKind::gold, 3000}}}}},
    LiveEvent{.kind = EventKind::undead,
              .from = 3 * DAY_S,
              .to = 5 * DAY_S,
              .name = "Нашествие нежити",
              .description = "У каждого замка поднялись курганы нежити. 25 очков за уровень склепа или "
                             "кургана, курганы исчезнут с концом события.",
              .milestones = {{100, {{RewardKind::mana, 600}, {RewardKind::gold, 1500}}},
                             {300, {{RewardKind::speedup_60, 3}}},
                             {700, {{RewardKind::medal, 3}, {RewardKind::mana, 1500}}}}},
    LiveEvent{
        .kind = EventKind::power,
        .from = 5 * DAY_S,
        .to = 7 * DAY_S,
        .name = "Турнир силы",
        .description = "Два этапа по суткам: «Рост силы» и «Кровавая неделя». Очки обоих этапов идут в "
                       "один счёт и один рейтинг.",
        .milestones = {{100, {{RewardKind::speedup_15, 4}, {RewardKind::food, 6000}}},
                       {300, {{RewardKind::speedup_60, 2}, {RewardKind::wood, 8000}}},
                       {700, {{RewardKind::medal, 3}, {RewardKind::stone, 8000}}}},
        .stages = {{"Рост силы", 5 * DAY_S, 6 * DAY_S,
                    "Очко за каждые 10 силы, набранной за турнир, и 50 очков за победу над городом "
                    "игрока, 30 — за удержанную оборону."},
                   {"Кровавая неделя", 6 * DAY_S, 7 * DAY_S,
                    "Бои с живыми игроками: очки за каждого убитого и раненого врага — и в нападении, и "
                    "в обороне, даже при поражении. Разведка города игрока — тоже очки."}}}};

std::int64_t live::spans_at(std::int64_t t, std::int64_t length) {
    const std::int64_t since = t - EPOCH;
    return since / length - (since % length < 0 ? 1 : 0);
}

EventRun live::event_at(std::int64_t t) {
    const std::int64_t week = spans_at(t, CYCLE);
    const std::int64_t begins = EPOCH + week * CYCLE;
    const auto* const event = std::ranges::find_if(
        EVENTS, [&](const LiveEvent& row) { return t - begins >= row.from && t - begins < row.to; });
    return {.index = static_cast<int>(event - EVENTS.begin()),
            .id = std::string(name_of(event->kind)) + '-' + std::to_string(week),
            .kind = event->kind,
            .start = begins + event->from,
            .end = begins + event->to};
}

std::optional<int> live::stage_of(const EventRun& run, std::int64_t t) {
    const LiveEvent& event = EVENTS[static_cast<std::size_t>(run.index)];
    if (event.stages.empty()) return std::nullopt;
    const std::int64_t begins = run.start - event.from;
    for (int i = 0; const EventStage& stage : event.stages) {
        if (t >= begins + stage.from && t < begins + stage.to) return i;
        ++i;
    }
    return static_cast<int>(event.stages.size()) - 1;
}
