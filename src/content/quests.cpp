#include "content/quests.h"

std::optional<ResourceChoice> ResourceChoice::parse(std::string_view text) {
    if (text == "any") return ResourceChoice{};
    const auto res = kind_named<Resource>(text);
    if (!res) return std::nullopt;
    return ResourceChoice{res};
}

double QuestTask::goal() const {
    switch (type) {
        case TaskType::building:
        case TaskType::hero_level:
            return level;
        case TaskType::gathered:
            return amount;
        case TaskType::boss:
        case TaskType::alliance:
            return 1;
        default:
            return count;
    }
}

template bool json::read(json::Reader&, QuestTable&);
