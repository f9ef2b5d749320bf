#pragma once

#include "content/quests.h"
#include "game/state.h"

// Chapters of tasks lead the player on. A task is done when what it counts has reached its goal.

/// A task as clients name it: of all that they send, its id counts.
struct TaskRef {
    Id id;

    TaskRef() = default;
    TaskRef(Id id) : id(id) {}

    static constexpr Fields fields{field("id", &TaskRef::id, required)};
};

/// How far a task is; `have` never exceeds `need`.
struct TaskProgress {
    std::int64_t have = 0, need = 1;

    bool done() const { return have >= need; }
};

namespace rules {

/// Null when all are done.
const QuestChapter* current_chapter(const GameState& state);
TaskProgress quest_progress(const GameState& state, const QuestTask& task);
/// The task of the current chapter with that id, or null.
const QuestTask* quest_by_id(const GameState& state, Id id);
bool chapter_complete(const GameState& state);

bool can_claim_quest(const GameState& state, const TaskRef& task);
bool claim_quest(GameState& state, const TaskRef& task);
bool claim_chapter(GameState& state);

}  // namespace rules
