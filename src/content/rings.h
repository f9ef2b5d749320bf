/*
 * Describes the ring map as nested plain data with RingTable at the root. Most structs carry a
 * `fields` list that ties JSON keys to members, and the reader instantiated in the .cpp file fills
 * them from it. Keys marked required have to be in the file; the other members start with the
 * value given here, which serves as their default. A new member needs an entry in `fields` as
 * well, or the file can't set it.
 */
#pragma once

#include "content/ids.h"
#include "content/table.h"

// The ring map: its barriers, its lands, and what is placed where. Lengths of barriers are those of a map of
// 240 cells and grow with the map; angles are in degrees, from the x axis towards the y axis.

struct ThroneWall {
    // Kept as the file gives it, for a map of 240 cells; nothing in this struct scales it to the
    // real map.
    double r = 0, noise = 0;
    int n = 0;  ///< corners
    std::vector<double> gates;
    // One gate name serves the whole list of gates, unlike the rivers in RadialRivers, which have
    // a list of names.
    std::string gate_name, name;

    // Every key is required, so the zeros above are no defaults for the file, just a defined state
    // before reading.
    static constexpr Fields fields{field("r", &ThroneWall::r, required),
                                   field("noise", &ThroneWall::noise, required),
                                   field("n", &ThroneWall::n, required),
                                   field("gates", &ThroneWall::gates, required),
                                   field("gate_name", &ThroneWall::gate_name, required),
                                   field("name", &ThroneWall::name, required)};
};

// Has the shape of ThroneWall, but its crossings are bridges and have JSON keys of their own, so
// the two can't share one `fields` list.
struct RingRiver {
    double r = 0, noise = 0;
    int n = 0;
    std::vector<double> bridges;
    std::string bridge_name, name;

    static constexpr Fields fields{field("r", &RingRiver::r, required),
                                   field("noise", &RingRiver::noise, required),
                                   field("n", &RingRiver::n, required),
                                   field("bridges", &RingRiver::bridges, required),
                                   field("bridge_name", &RingRiver::bridge_name, required),
                                   field("name", &RingRiver::name, required)};
};

// The third barrier of this shape, with passes as its crossings. A change to what the barriers
// have in common has to be made in all three structs.
struct OuterRidge {
    double r = 0, noise = 0;
    int n = 0;
    std::vector<double> passes;
    std::string pass_name, name;

    static constexpr Fields fields{field("r", &OuterRidge::r, required),
                                   field("noise", &OuterRidge::noise, required),
                                   field("n", &OuterRidge::n, required),
                                   field("passes", &OuterRidge::passes, required),
                                   field("pass_name", &OuterRidge::pass_name, required),
                                   field("name", &OuterRidge::name, required)};
};

/// Rivers from the ring river to the edge of the map.
struct RadialRivers {
    // In degrees from the x axis towards the y axis, so 90 points along the y axis.
    std::vector<double> angles;
    double noise = 0;
    double step = 2.5;
    std::vector<double> bridges_d;
    double bridge_jitter = 2;
    std::vector<std::string> names;

    // Only `step` and `bridge_jitter` may be left out; they then stay at 2.5 and 2.
    static constexpr Fields fields{field("angles", &RadialRivers::angles, required),
                                   field("noise", &RadialRivers::noise, required),
                                   field("step", &RadialRivers::step),
                                   field("bridges_d", &RadialRivers::bridges_d, required),
                                   field("bridge_jitter", &RadialRivers::bridge_jitter),
                                   field("names", &RadialRivers::names, required)};
};

/// A colour laid over the ground: "#RRGGBBAA".
struct Tint {
    // Red is the highest byte and alpha the lowest: "#FF000080" is 0xFF000080, full red at alpha
    // 128. The initial 0 has alpha 0, so a tint that is left out shows nothing.
    std::uint32_t rgba = 0;

    // Wants the '#' and exactly eight hex digits, in upper or lower case. Short forms such as
    // "#FFF" and an empty text give nullopt.
    static std::optional<Tint> parse(std::string_view text);
    // Pads with zeros to eight digits, so parse takes the result back: 0xFF becomes "#000000FF".
    // Lower case input comes back in upper case.
    std::string text() const;
};

/// A race's land in the outer ring (1) and in the one within (2).
struct Sector {
    double a0 = 0, a1 = 0;
    // Race::none is just the state before reading, as the key is required.
    Race race = Race::none;
    std::string land1, land2;
    // Both are optional and stay fully transparent when the file has none.
    Tint tint1, tint2;

    static constexpr Fields fields{field("a0", &Sector::a0, required),
                                   field("a1", &Sector::a1, required),
                                   field("race", &Sector::race, required),
                                   field("land1", &Sector::land1, required),
                                   field("land2", &Sector::land2, required),
                                   field("tint1", &Sector::tint1),
                                   field("tint2", &Sector::tint2)};
};

struct NewWorld {
    int map_v = 1;
    int size = 0;

    // Neither key is required, so an absent size stays 0 and an absent map_v stays 1.
    static constexpr Fields fields{field("map_v", &NewWorld::map_v), field("size", &NewWorld::size)};
};

/// Where forest grows and where the land stays open.
struct ForestRules {
    bool on = false;
    // With 1200 here, a map with a side of 1200 has the rules in force and one of 1199 is still
    // below the mark. With both defaults, 0 and `on` false, they are off.
    int on_size = 0;      ///< in force from this side of the map on; 0: by `on` alone
    double keep = 0;      ///< extra distance of objects from water
    double room = 0.8;    ///< share of open ground that a home needs around it
    // A share from 0 to 1: 0.75 leaves a quarter of the land for what is not open field.
    double share = 0.75;  ///< open field among all land
    double k_ridge = 1.6, k_wall = 1, k_river = 0.9, k_seam = 0.6, k_home = 0;
    double gate_r = 5, cut_r = 1.5;
    int pocket_min = 60;
    int speck_size = 600, speck_gap = 2, speck_side = 3, speck_n = 9;

    // No key is required, so a file can change one number and keep the defaults of the rest.
    static constexpr Fields fields{field("on", &ForestRules::on),
                                   field("on_size", &ForestRules::on_size),
                                   field("keep", &ForestRules::keep),
                                   field("room", &ForestRules::room),
                                   field("share", &ForestRules::share),
                                   field("k_ridge", &ForestRules::k_ridge),
                                   field("k_wall", &ForestRules::k_wall),
                                   field("k_river", &ForestRules::k_river),
                                   field("k_seam", &ForestRules::k_seam),
                                   field("k_home", &ForestRules::k_home),
                                   field("gate_r", &ForestRules::gate_r),
                                   field("cut_r", &ForestRules::cut_r),
                                   field("pocket_min", &ForestRules::pocket_min),
                                   field("speck_size", &ForestRules::speck_size),
                                   field("speck_gap", &ForestRules::speck_gap),
                                   field("speck_side", &ForestRules::speck_side),
                                   field("speck_n", &ForestRules::speck_n)};
};

/// Objects of an inner ring while the live respawn is off.
struct RingFill {
    // The counts start at 0, so a ring that the file leaves out asks for no objects, whatever its
    // levels say.
    int camps = 0;
    std::vector<CampId> camp_subs;  ///< from the weak ones outside to the strong ones inside
    int nodes = 0;
    // Here the pair is a direction and not just a span: [2, 5] means level 2 outside and level 5
    // inside.
    Range<int> node_lv{1, 1};  ///< outside, inside
    int mana = 0, mana_lv = 1;
    int ruins = 0, ruins_lv = 1;

    static constexpr Fields fields{field("camps", &RingFill::camps), field("camp_subs", &RingFill::camp_subs),
                                   field("nodes", &RingFill::nodes), field("node_lv", &RingFill::node_lv),
                                   field("mana", &RingFill::mana),   field("mana_lv", &RingFill::mana_lv),
                                   field("ruins", &RingFill::ruins), field("ruins_lv", &RingFill::ruins_lv)};
};

struct FillRules {
    // The limit holds for the fallback: a city at place 7 without an entry gets 3.
    OrderedMap<AiCityId, int> ai_zone;  ///< without an entry a city's place in its list, at most 3
    double province_r = 12;
    int province_min = 6;
    double home_gap = 14;
    double ridge_min = 6;
    Range<double> ally_r{8, 20};
    // Their JSON keys are "2" and "3", which can't be C++ names; hence the different member names.
    RingFill ring2, ring3;

    static constexpr Fields fields{field("ai_zone", &FillRules::ai_zone),
                                   field("province_r", &FillRules::province_r),
                                   field("province_min", &FillRules::province_min),
                                   field("home_gap", &FillRules::home_gap),
                                   field("ridge_min", &FillRules::ridge_min),
                                   field("ally_r", &FillRules::ally_r),
                                   field("2", &FillRules::ring2),
                                   field("3", &FillRules::ring3)};
};

/// How many objects each area of a zone is to hold, and of which levels.
struct SpawnZone {
    // An entry of just {"camp": 5} asks for five camps in each area, all of level 1, and for
    // nothing else, since the other counts stay 0.
    int camp = 0, node = 0, mana = 0, ruins = 0, rally = 0;
    Range<int> camp_lv{1, 1}, node_lv{1, 1};
    // Single levels, not ranges as for camps and nodes. A rally starts from 4 where the others
    // start from 1.
    int mana_lv = 1, ruins_lv = 1, rally_lv = 4;

    static constexpr Fields fields{
        field("camp", &SpawnZone::camp),         field("node", &SpawnZone::node),
        field("mana", &SpawnZone::mana),         field("ruins", &SpawnZone::ruins),
        field("rally", &SpawnZone::rally),       field("camp_lv", &SpawnZone::camp_lv),
        field("node_lv", &SpawnZone::node_lv),   field("mana_lv", &SpawnZone::mana_lv),
        field("ruins_lv", &SpawnZone::ruins_lv), field("rally_lv", &SpawnZone::rally_lv)};
};

/// From this day of a world on, camps and nodes reach this level.
struct AgeCap {
    double days = 0;
    int level = 0;
    // Read by position, as in Range: [10, 8] means level 8 from day 10 on. Changing the order of
    // this tuple changes the meaning of existing files.
    static constexpr auto row = std::tuple{&AgeCap::days, &AgeCap::level};
};

// Covers camps and rallies alone; the nodes, mana and ruins of SpawnZone have no entry here.
struct ObjectLife {
    double camp = 6, rally = 24;

    static constexpr Fields fields{field("camp", &ObjectLife::camp), field("rally", &ObjectLife::rally)};
};

/// The live respawn; it is off without zones.
struct SpawnRules {
    // Zones count from 1 without gaps: in a map, the key "3" right after "1" is refused. When this
    // is empty the respawn is off, and the inner rings rely on the RingFill data instead.
    ByLevel<SpawnZone> zones;
    int min_size = 1200;
    // The default is a single step, level 6 from day 0, so without this key the age of a world
    // makes no difference.
    std::vector<AgeCap> age_cap{{0, 6}};
    int cell = 100, sample = 4, tries = 20;
    // At 0.1 a quota of 50 allows 5 new objects in a pass, so an empty area takes at least ten
    // passes to fill.
    double limit = 0.1;  ///< share of a quota that is placed in one pass
    double foreign_city = 5;
    double old_gap = 6, old_hold_s = 3600;
    ObjectLife life_h;
    Range<double> regen_min{30, 60};
    double pass_s = 60;
    bool fog_upd = true;

    static constexpr Fields fields{
        field("zones", &SpawnRules::zones),     field("min_size", &SpawnRules::min_size),
        field("age_cap", &SpawnRules::age_cap), field("cell", &SpawnRules::cell),
        field("sample", &SpawnRules::sample),   field("tries", &SpawnRules::tries),
        field("limit", &SpawnRules::limit),     field("foreign_city", &SpawnRules::foreign_city),
        field("old_gap", &SpawnRules::old_gap), field("old_hold_s", &SpawnRules::old_hold_s),
        field("life_h", &SpawnRules::life_h),   field("regen_min", &SpawnRules::regen_min),
        field("pass_s", &SpawnRules::pass_s),   field("fog_upd", &SpawnRules::fog_upd)};
};

// The root of the ring map's data. The three barriers, the radial rivers and the sectors are
// required; everything else has a default.
struct RingTable {
    ThroneWall throne;
    RingRiver venets;
    OuterRidge ridge;
    RadialRivers radial;
    // Half of the opening: 2.1 makes a pass 4.2 wide in all.
    double ridge_bank = 2.1;  ///< half width of passes and throne gates
    std::vector<Sector> sectors;
    // Lands 1 and 2 belong to a race and stand in Sector; 0 and 3 exist once for the whole map, so
    // they stand here.
    std::string land0, land3;
    Tint tint0, tint3;
    double biome_warp = 5;
    NewWorld new_world;
    int min_client = 0, size_min_client = 0;
    std::vector<int> resize_sizes;
    // This member hides the function `field` inside the struct, which is why the list below has to
    // call it as `::field`.
    ForestRules field;
    FillRules fill;
    SpawnRules spawn;

    // Without the leading `::` the name would find the member `field`, which can't be called, and
    // the list would not compile.
    static constexpr Fields fields{::field("throne", &RingTable::throne, required),
                                   ::field("venets", &RingTable::venets, required),
                                   ::field("ridge", &RingTable::ridge, required),
                                   ::field("radial", &RingTable::radial, required),
                                   ::field("ridge_bank", &RingTable::ridge_bank),
                                   ::field("sectors", &RingTable::sectors, required),
                                   ::field("land0", &RingTable::land0),
                                   ::field("land3", &RingTable::land3),
                                   ::field("tint0", &RingTable::tint0),
                                   ::field("tint3", &RingTable::tint3),
                                   ::field("biome_warp", &RingTable::biome_warp),
                                   ::field("new_world", &RingTable::new_world),
                                   ::field("min_client", &RingTable::min_client),
                                   ::field("size_min_client", &RingTable::size_min_client),
                                   ::field("resize_sizes", &RingTable::resize_sizes),
                                   ::field("field", &RingTable::field),
                                   ::field("fill", &RingTable::fill),
                                   ::field("spawn", &RingTable::spawn)};
};

// Keeps the reader of this large table from being instantiated in each file that includes the
// header.
extern template bool json::read(json::Reader&, RingTable&);
