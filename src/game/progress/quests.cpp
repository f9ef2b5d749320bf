#include "game/progress/quests.h"

#include "game/city/buildings.h"
#include "game/heroes/forces.h"
#include "game/heroes/heroes.h"
#include "game/march/gathering.h"
#include "game/progress/rewards.h"

namespace {

double highest_hero(const GameState& state) {
    int highest = 0;
    for (const auto& [id, record] : state.heroes)
        if (const auto hero = rules::own_hero(state, id)) highest = std::max(highest, hero->level);
    return highest;
}

/// With what armies still at work have gathered so far.
double gathered(const GameState& state, const ResourceChoice& res) {
    return state.stats.get(gathered_of(res.only)) + rules::gathering_now(state, res.only);
}

bool knows_alliance(const GameState& state) {
    return state.is_offline() || !state.alliance.empty() || state.stats.first_alliance;
}

double counted(const GameState& state, const QuestTask& task) {
    switch (task.type) {
        case TaskType::building:
            return rules::building_level(state, task.key);
        case TaskType::collect:
            return state.stats.get(Counter::collect);
        case TaskType::scout:
            return state.stats.get(Counter::scout);
        case TaskType::ruins:
            return state.stats.get(Counter::ruins);
        case TaskType::trained:
            return state.stats.get(Counter::trained);
        case TaskType::defeat_camp:
            return state.stats.get(camps_of(task.level));
        case TaskType::gathered:
            return gathered(state, task.res);
        case TaskType::raid_ai:
            return state.stats.get(Counter::raids);
        case TaskType::defend:
            return state.stats.get(Counter::defends);
        case TaskType::hero_level:
            return highest_hero(state);
        case TaskType::boss:
            return state.stats.bosses.get(task.id_boss);
        case TaskType::power:
            return rules::power(state);
        case TaskType::alliance:
            return knows_alliance(state);
    }
    return 0;
}

}  // namespace

const QuestChapter* rules::current_chapter(const GameState& state) {
    const std::vector<QuestChapter>& chapters = data().quests.chapters;
    const auto place = static_cast<std::size_t>(state.chapter);
    return place < chapters.size() ? &chapters[place] : nullptr;
}

TaskProgress rules::quest_progress(const GameState& state, const QuestTask& task) {
    const auto need = math::to_int<std::int64_t>(task.goal());
    return {std::min(math::to_int<std::int64_t>(counted(state, task)), need), need};
}

const QuestTask* rules::quest_by_id(const GameState& state, Id id) {
    const QuestChapter* const chapter = current_chapter(state);
    if (!chapter) return nullptr;
    const auto found = std::ranges::find(chapter->tasks, id, &QuestTask::id);
    return found == chapter->tasks.end() ? nullptr : &*found;
}

bool rules::chapter_complete(const GameState& state) {
    const QuestChapter* const chapter = current_chapter(state);
    return chapter && std::ranges::all_of(chapter->tasks, [&](const QuestTask& task) {
               return state.quest_claimed.contains(task.id);
           });
}

bool rules::can_claim_quest(const GameState& state, const TaskRef& ref) {
    const QuestTask* const task = quest_by_id(state, ref.id);
    return task && !state.quest_claimed.contains(ref.id) && quest_progress(state, *task).done();
}

bool rules::claim_quest(GameState& state, const TaskRef& ref) {
    if (!can_claim_quest(state, ref)) return false;
    state.call.after_ok([](const ActionResult&) {}, "Награда задания не выдана: сервер не засчитал задание");
    state.quest_claimed[ref.id] = true;
    give_reward(state, quest_by_id(state, ref.id)->reward);
    state.commit();
    return true;
}

bool rules::claim_chapter(GameState& state) {
    if (!chapter_complete(state)) return false;
    state.call.after_ok([](const ActionResult&) {}, "Глава не завершена на сервере — награда не выдана");
    const QuestChapter& chapter = *current_chapter(state);
    ++state.chapter;
    give_reward(state, chapter.reward);
    state.commit();
    return true;
}
