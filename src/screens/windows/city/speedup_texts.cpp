#include "screens/windows/city/speedup_texts.h"

#include "base/format.h"
#include "base/text.h"
#include "game/city/buildings.h"

namespace {

std::string parts_text(const SpeedupPlan& plan, const char* space, const char* separator) {
    std::vector<std::string> parts;
    for (const Speedup size : SPEEDUPS)
        if (const int n = plan.counts[size])
            parts.push_back(text::filled("%d%s×%s%s%sмин", n, space, space, name_of(size), space));
    return text::join(parts, separator);
}

}  // namespace

std::string speedups::plan_text(const SpeedupPlan& plan) { return parts_text(plan, "\u00A0", " + "); }

std::string speedups::quick_text(const SpeedupPlan& plan, double seconds_left) {
    const bool suffices = plan.minutes() * 60 >= seconds_left;
    return parts_text(plan, " ", ", ") + " — " +
           (suffices ? "закончить сейчас" : text::filled("−%d мин", plan.minutes()));
}

std::string speedups::done_text(const GameState& game, QueueKind kind, BuildingId ref) {
    constexpr std::array DONE{"Стройка закончена", "Обучение закончено", "Лечение закончено",
                              "Исследование закончено"};
    if (kind == QueueKind::build && !ref.empty())
        return text::filled("Готово: %s, %d ур.", data().building_name(ref, game.race),
                            rules::building_level(game, ref));
    return DONE[static_cast<std::size_t>(kind)];
}

std::string speedups::lack(const GameState& game, Speedup size) {
    if (game.speedups.get(size) > 0) return "";
    return text::filled("Ускорителей на %s мин нет — они приходят из заданий, сундуков и «Дел дня»",
                        name_of(size));
}
