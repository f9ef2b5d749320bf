#pragma once

#include "content/ids.h"
#include "content/rewards.h"
#include "content/table.h"

enum class TaskType : std::uint8_t {
    building,
    collect,
    scout,
    ruins,
    trained,
    defeat_camp,
    gathered,
    raid_ai,
    defend,
    hero_level,
    boss,
    power,
    alliance,
};
template <>
inline constexpr auto names_of<TaskType> =
    std::array{"building", "collect", "scout",      "ruins", "trained", "defeat_camp", "gathered",
               "raid_ai",  "defend",  "hero_level", "boss",  "power",   "alliance"};

/// One resource, or "any" of them.
struct ResourceChoice {
    std::optional<Resource> only;

    static std::optional<ResourceChoice> parse(std::string_view text);
    std::string_view text() const { return only ? name_of(*only) : "any"; }
};

/// A task of a chapter or of the newcomers' path. A type reads only its own values.
struct QuestTask {
    Id id;
    TaskType type{};
    std::string text;
    Reward reward;
    BuildingId key;  ///< building
    int level = 1;   ///< of the building, the camp or the hero
    int count = 1;
    ResourceChoice res;
    double amount = 1;  ///< gathered
    BehemothId id_boss;

    /// When the task is done: the level, count or amount to reach.
    double goal() const;

    static constexpr Fields fields{field("id", &QuestTask::id),
                                   field("type", &QuestTask::type, required),
                                   field("text", &QuestTask::text, required),
                                   field("reward", &QuestTask::reward),
                                   field("key", &QuestTask::key),
                                   field("level", &QuestTask::level),
                                   field("count", &QuestTask::count),
                                   field("res", &QuestTask::res),
                                   field("amount", &QuestTask::amount),
                                   field("id_boss", &QuestTask::id_boss)};
};

struct QuestChapter {
    std::string title;
    std::vector<QuestTask> tasks;
    Reward reward;

    static constexpr Fields fields{field("title", &QuestChapter::title, required),
                                   field("tasks", &QuestChapter::tasks, required),
                                   field("reward", &QuestChapter::reward, required)};
};

struct QuestTable {
    std::vector<QuestChapter> chapters;

    static constexpr Fields fields{field("chapters", &QuestTable::chapters, required)};
};

extern template bool json::read(json::Reader&, QuestTable&);
