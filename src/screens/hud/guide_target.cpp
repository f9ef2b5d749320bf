#include "screens/hud/guide_target.h"

#include "game/city/buildings.h"
#include "game/city/resources.h"
#include "game/city/troops.h"

namespace {

using Place = QuestTarget::Place;

constexpr std::size_t LED_TASKS = 12;
constexpr int LED_CHAPTERS = 2;

/// He was shown an empty plot, and still may want to build there.
bool is_pinned(const GameState& game, const GuideTarget& target, double seconds) {
    return target.pinned_until > seconds && rules::building_level(game, target.at.building) == 0 &&
           !rules::building_queue_entry(game, target.at.building);
}

/// There is nothing left to collect: the next bubble is elsewhere.
bool is_emptied(const GameState& game, const GuideTarget& target) {
    return target.at.collects && rules::stored(game, target.at.building) < 1;
}

GuideTarget to(QuestTarget at) {
    GuideTarget target;
    if (at.seen()) target.at = std::move(at);
    return target;
}

GuideTarget to_plaque() {
    GuideTarget target;
    target.plaque = true;
    return target;
}

}  // namespace

bool is_led(const GameState& game) {
    return game.quest_claimed.size() < LED_TASKS && game.chapter < LED_CHAPTERS;
}

GuideTarget next_guide_target(const GameState& game, const GuideTarget& now, double seconds) {
    if (is_pinned(game, now, seconds)) return now;
    const int step = now.at.step_level;
    if (step > 0 && rules::building_level(game, now.at.building) >= step) {
        QuestTask task;
        task.type = TaskType::building;
        task.key = now.at.goal.key;
        task.level = now.at.goal.level;
        QuestTarget next = rules::quest_target(game, task);
        if (next.step_level == 0) next.toast.clear();
        return to(std::move(next));
    }
    const QuestTask* const task = rules::current_quest(game);
    if (!task) return rules::chapter_complete(game) ? to_plaque() : GuideTarget();
    if (rules::quest_progress(game, *task).done() && (is_led(game) || !now.empty())) return to_plaque();
    if (!is_led(game) || !(now.empty() || now.plaque || is_emptied(game, now))) return now;
    QuestTarget next = rules::quest_target(game, *task);
    next.toast.clear();
    return to(std::move(next));
}

bool is_under_way(const GameState& game, const QuestTarget& target) {
    if (target.place == Place::building)
        return rules::building_queue_entry(game, target.building) ||
               (target.opens && rules::train_entry(game, target.building));
    if (target.place == Place::fog) return rules::scout_going(game);
    return std::ranges::any_of(game.marches, [&](const March& march) {
        return march.phase != MarchPhase::back && march.target == target.object;
    });
}

bool guides_to(const GameState& game, const GuideTarget& target, const QuestTask& task) {
    // Any fog will do. To find the best place in it takes longer than to find any other target.
    const bool leads_to_fog = target.at.place == Place::fog, is_for_scouts = task.type == TaskType::scout;
    if (leads_to_fog || is_for_scouts) return leads_to_fog && is_for_scouts;
    const QuestTarget wanted = rules::quest_target(game, task);
    if (target.plaque || wanted.place != target.at.place) return false;
    switch (wanted.place) {
        case Place::building:
            return wanted.building == target.at.building;
        case Place::object:
            return wanted.object == target.at.object;
        default:
            return false;
    }
}
