/*
 * Describes the resource table as plain data, with `fields` tying each JSON key to its member.
 */
#pragma once

#include "content/table.h"

struct ResourceInfo {
    std::string name;

    static constexpr Fields fields{field("name", &ResourceInfo::name, required)};
};

/// A place on the map where a march gathers.
struct Source {
    double capacity = 0;
    double per_hour = 0;

    static constexpr Fields fields{field("capacity", &Source::capacity, required),
                                   field("per_hour", &Source::per_hour, required)};
};

struct ResourceTable {
    // EachKind refuses a file that leaves out a named resource, where ByKind would keep a default.
    EachKind<Resource, ResourceInfo> resources;
    ByLevel<Source> mana_points;
    double alliance_territory_bonus = 0;  ///< share by which own land speeds up gathering

    static constexpr Fields fields{
        field("resources", &ResourceTable::resources, required),
        field("mana_points", &ResourceTable::mana_points, required),
        field("alliance_territory_bonus", &ResourceTable::alliance_territory_bonus, required)};
};

// Stops including files from instantiating this reader themselves; the .cpp file does it.
extern template bool json::read(json::Reader&, ResourceTable&);
