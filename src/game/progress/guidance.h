#pragma once

#include "content/buildings.h"
#include "game/progress/quests.h"

// Which task comes next, and where the player has to go for it.

/// Where a task is done: at a building, at an object of the map, at a cell in the fog, or in a window. A task
/// that can be done nowhere now has at most a text that says why.
struct QuestTarget {
    enum class Place : std::uint8_t { none, building, object, fog, heroes, alliance };

    Place place = Place::none;
    BuildingId building;
    bool opens = false;     ///< the building's window is where it is done
    bool collects = false;  ///< what it has stored is asked for
    Id object;
    Vec2 cell;
    std::string toast;  ///< what the player is told when he goes there

    /// The building is only a step towards what the task asks for, and has to reach this level.
    int step_level = 0;
    Requirement goal;

    /// Whether something in the city or on the map can be pointed at.
    bool seen() const { return place == Place::building || place == Place::object || place == Place::fog; }
};

namespace rules {

/// The first task that is done and waits for its reward, else the first one that is open. Null in a chapter
/// whose tasks are all claimed, and after the last one.
const QuestTask* current_quest(const GameState& state);
/// Whether the wounded matter more than the task: new ones will soon find no bed, and nobody is healed.
bool heal_quest_on(const GameState& state);

QuestTarget quest_target(const GameState& state, const QuestTask& task);

/// What has to be built first on the way to the next level of a building; the building itself, with level 0,
/// when nothing has.
Requirement build_step(const GameState& state, BuildingId key);

/// The nearest cell in the fog that scouts can reach, and to which none are on their way; nothing when there
/// is none.
std::optional<Vec2> scout_cell(const GameState& state);
/// The scouts who are on their way into the same part of the fog, or anywhere into it; null when there are
/// none.
const March* scout_going(const GameState& state, std::optional<Vec2> cell = {});

}  // namespace rules
