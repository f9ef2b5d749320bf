#pragma once

#include "content/ids.h"
#include "content/table.h"

/// A building that has to stand at a level before another one is built.
struct Requirement {
    BuildingId key;
    int level = 0;
};

/// What a level costs and gives. From `produces` on, each value belongs to the buildings named beside it.
struct BuildingLevel {
    Resources cost;
    double time_s = 0;
    std::string requires_text;         ///< "Стена 2, Казармы 2"
    std::vector<Requirement> needs;    ///< the same, once the tables are loaded
    std::optional<Resource> produces;  ///< farm, sawmill, quarry, mine
    double per_hour = 0;               ///< the same
    double capacity = 0;               ///< the same
    double dur = 0;                    ///< wall
    double alert_s = 0;                ///< watchtower: how long before an attack the alarm starts
    double reinforce_cap = 0;          ///< embassy: room for allies' troops
    double tax = 0;                    ///< market: share kept of what is sent
    double daily_limit = 0;            ///< market

    static constexpr Fields fields{field("cost", &BuildingLevel::cost, required),
                                   field("time_s", &BuildingLevel::time_s, required),
                                   field("requires", &BuildingLevel::requires_text),
                                   field("produces", &BuildingLevel::produces),
                                   field("per_hour", &BuildingLevel::per_hour),
                                   field("capacity", &BuildingLevel::capacity),
                                   field("dur", &BuildingLevel::dur),
                                   field("alert_s", &BuildingLevel::alert_s),
                                   field("reinforce_cap", &BuildingLevel::reinforce_cap),
                                   field("tax", &BuildingLevel::tax),
                                   field("daily_limit", &BuildingLevel::daily_limit)};
    static constexpr auto keyless = std::tuple{&BuildingLevel::needs};
};

struct Building {
    BuildingId id;
    std::string name;  ///< the common one, which requirements use
    ByKind<Race, std::string> race_names;
    std::string role;
    int max_level = 0;
    int unlock_town_hall = 0;
    ByLevel<BuildingLevel> levels;

    static constexpr Fields fields{field("name", &Building::name, required),
                                   field("race_names", &Building::race_names),
                                   field("role", &Building::role, required),
                                   field("max_level", &Building::max_level, required),
                                   field("unlock_town_hall", &Building::unlock_town_hall, required),
                                   field("levels", &Building::levels, required)};
    static constexpr auto keyless = std::tuple{&Building::id};
};

using BuildingTable = Table<Building>;

/// The building with that common name; empty when there is none.
BuildingId building_key_by_name(const BuildingTable& buildings, std::string_view name);

extern template bool json::read(json::Reader&, BuildingTable&);
