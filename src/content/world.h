/*
 * Describes the world map as it is read from JSON: camps, behemoths, computer cities, gates, the
 * holy land and the rings, gathered in `WorldTable`. Most structs map one key to one member
 * through `fields`. `CampReward` and `Footprint` also take keys that name a resource or a kind of
 * object, which their `read_other` sorts into the right slot. Gates and the holy land may come
 * without names, and `Tables::settle` fills those in later.
 */
#pragma once

#include "content/guards.h"
#include "content/ids.h"
#include "content/rings.h"

// In JSON the resources stand directly beside `commander_exp`, not in an object of their own. A
// key that `fields` doesn't know goes to `read_other`, which fails if it names no resource either.
struct CampReward {
    Resources res;  ///< cut to the free load of the march
    double commander_exp = 0;
    bool speedup = false;  ///< one of 60 minutes

    static constexpr Fields fields{field("commander_exp", &CampReward::commander_exp)};
    // The members that `read_other` fills, listed here because no entry of `fields` mentions them.
    static constexpr auto keyless = std::tuple{&CampReward::res, &CampReward::speedup};
    bool read_other(json::Reader& in, std::string_view key);
};

// Unlike the rest, `reward` may be left out; the camp then gives nothing.
struct Camp {
    CampId id;
    std::string name;
    int level = 0;
    Army army;
    CampReward reward;
    int respawn_min = 0;

    static constexpr Fields fields{
        field("id", &Camp::id, required),       field("name", &Camp::name, required),
        field("level", &Camp::level, required), field("army", &Camp::army, required),
        field("reward", &Camp::reward),         field("respawn_min", &Camp::respawn_min, required)};
};

struct Behemoth {
    BehemothId id;
    std::string name;
    double hp = 0, atk = 0, def = 0;
    double respawn_h = 0;
    std::string trait;
    std::string reward;  ///< in words

    static constexpr Fields fields{
        field("id", &Behemoth::id, required),       field("name", &Behemoth::name, required),
        field("hp", &Behemoth::hp, required),       field("atk", &Behemoth::atk, required),
        field("def", &Behemoth::def, required),     field("respawn_h", &Behemoth::respawn_h, required),
        field("trait", &Behemoth::trait, required), field("reward", &Behemoth::reward, required)};
};

struct AiCity {
    AiCityId id;
    std::string name;
    // Race and level may be missing in JSON, and a city is then one of orcs at level 5.
    Race race = Race::orcs;
    int level = 5;
    double power = 0;
    double loot_share = 0;
    Range<double> revenge_hours;  ///< when it strikes back
    std::string note;

    static constexpr Fields fields{field("id", &AiCity::id, required),
                                   field("name", &AiCity::name, required),
                                   field("race", &AiCity::race),
                                   field("level", &AiCity::level),
                                   field("power", &AiCity::power, required),
                                   field("loot_share", &AiCity::loot_share, required),
                                   field("revenge_hours", &AiCity::revenge_hours, required),
                                   field("note", &AiCity::note, required)};
};

/// Room that the pictures of objects take when they are placed on the ring map, in cells.
struct Footprint {
    // Empty for a kind that JSON doesn't name, which keeps "not told" apart from a size of 0.
    ByKind<ObjectKind, std::optional<double>> half;  ///< half height, also half width
    // Has a key of its own, unlike `half`, as both are told by kind and their keys would clash.
    ByKind<ObjectKind, double> label_hw;             ///< half width of the name below; 0: none
    // This and the two below hold unless JSON tells otherwise.
    double label_h = 0.75;
    double water = 1.6;
    double gap = 0.35;

    static constexpr Fields fields{field("label_hw", &Footprint::label_hw),
                                   field("label_h", &Footprint::label_h), field("water", &Footprint::water),
                                   field("gap", &Footprint::gap)};
    // `half` has no key: its kinds stand directly among the keys of the footprint, so "gap" and
    // the like can't serve as names of kinds.
    static constexpr auto keyless = std::tuple{&Footprint::half};
    /// Every other key is a kind of object.
    bool read_other(json::Reader& in, std::string_view key);
};

// The tables of camps, behemoths and cities have to be there, even if empty. Gates, holy land,
// rings and footprint may be missing.
struct WorldTable {
    std::array<int, 2> map_size{};  ///< the offline map; a kingdom knows its own side
    int fog_chunk = 0;              ///< side of a chunk of fog, in cells
    int fog_chunk_big = 16;         ///< the same on large maps
    int map_v_default = 1;
    double scout_radius = 0;  ///< fog that scouts open, in cells
    Table<Camp> camps;
    Table<Behemoth> behemoths;
    Table<AiCity> ai_cities;
    Footprint footprint;
    // A garrison may name a guard instead of telling an army; `Tables::settle` then copies that
    // army in.
    ByKind<GateKind, GateInfo> gates;
    HolyTable holy;
    RingTable rings;

    static constexpr Fields fields{field("map_size", &WorldTable::map_size, required),
                                   field("fog_chunk", &WorldTable::fog_chunk, required),
                                   field("fog_chunk_big", &WorldTable::fog_chunk_big),
                                   field("map_v_default", &WorldTable::map_v_default),
                                   field("scout_radius", &WorldTable::scout_radius, required),
                                   field("camps", &WorldTable::camps, required),
                                   field("behemoths", &WorldTable::behemoths, required),
                                   field("ai_cities", &WorldTable::ai_cities, required),
                                   field("footprint", &WorldTable::footprint),
                                   field("gates", &WorldTable::gates),
                                   field("holy", &WorldTable::holy),
                                   field("rings", &WorldTable::rings)};
};

// Spares those who include this from compiling the reader; the definition is in world.cpp.
extern template bool json::read(json::Reader&, WorldTable&);
