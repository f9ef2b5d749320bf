#pragma once

#include "content/bonuses.h"
#include "content/ids.h"
#include "content/table.h"

enum class ResearchBranch : std::uint8_t { economy, war };
template <>
inline constexpr auto names_of<ResearchBranch> = std::array{"economy", "war"};

struct ResearchItem {
    ResearchId id;
    std::string name;
    ResearchBranch branch = ResearchBranch::economy;
    Bonus effect{};
    double per_level = 0;
    std::string text;  ///< "{v}" is the bonus in percent
    Resources cost;    ///< of level 1
    int academy = 0;   ///< the academy's level for level 1, one more for each further one
    int max = 0;

    static constexpr Fields fields{field("id", &ResearchItem::id, required),
                                   field("name", &ResearchItem::name, required),
                                   field("branch", &ResearchItem::branch, required),
                                   field("effect", &ResearchItem::effect, required),
                                   field("per_level", &ResearchItem::per_level, required),
                                   field("text", &ResearchItem::text, required),
                                   field("cost", &ResearchItem::cost, required),
                                   field("academy", &ResearchItem::academy, required),
                                   field("max", &ResearchItem::max, required)};
};

struct ResearchTable {
    Table<ResearchItem> list;
    double cost_growth = 0;
    std::vector<double> time_s;  ///< by the level reached so far; the last one repeats
    double power_per_level = 0;

    static constexpr Fields fields{field("list", &ResearchTable::list, required),
                                   field("cost_growth", &ResearchTable::cost_growth, required),
                                   field("time_s", &ResearchTable::time_s, required),
                                   field("power_per_level", &ResearchTable::power_per_level, required)};
};

extern template bool json::read(json::Reader&, ResearchTable&);
