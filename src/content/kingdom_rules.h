#pragma once

#include "base/geometry.h"
#include "content/table.h"

struct NavRules {
    ByKind<ObjectKind, std::optional<double>> r;  ///< obstacle radius
    double repath_s = 5, chase_s = 2;

    static constexpr Fields fields{field("r", &NavRules::r), field("repath_s", &NavRules::repath_s),
                                   field("chase_s", &NavRules::chase_s)};
};

/// Where squads may stand beside a city. Rectangles lie around the centre of their picture, in cells.
struct CityEdge {
    Rect city{-2.71, -2.93, 2.71, 2.49};
    Rect squad{-1.46, -2.29, 1.46, 0.85};
    double gap = 0.06;
    double free = 2.5;
    Rect fight{-3, -3.2, 3, 2.2};
    double fight_off = 1.6, compact_r = 12;
    ByKind<ObjectKind, std::optional<double>> obj;  ///< side of a picture that keeps squads off
    /// Foot of the city wall, as shares of the city's picture; the humans' serves races without their own.
    ByKind<Race, std::vector<Vec2>> base;
    ByKind<Race, std::optional<Range<double>>> gate;  ///< span of the gate, where no march stands
    double gate_pad = 0.6;
    double wall = 0.2, feet = 0.3, turn_deg = 180, wall_sep = 1.5;

    static constexpr Fields fields{field("city", &CityEdge::city),
                                   field("squad", &CityEdge::squad),
                                   field("gap", &CityEdge::gap),
                                   field("free", &CityEdge::free),
                                   field("fight", &CityEdge::fight),
                                   field("fight_off", &CityEdge::fight_off),
                                   field("compact_r", &CityEdge::compact_r),
                                   field("obj", &CityEdge::obj),
                                   field("base", &CityEdge::base),
                                   field("gate", &CityEdge::gate),
                                   field("gate_pad", &CityEdge::gate_pad),
                                   field("wall", &CityEdge::wall),
                                   field("feet", &CityEdge::feet),
                                   field("turn_deg", &CityEdge::turn_deg),
                                   field("wall_sep", &CityEdge::wall_sep)};
};

struct KingdomRules {
    std::string host;
    std::string server_key;  ///< goes out with every client, so it is no secret
    std::int64_t seed = 0;
    double land_speed = 0.1;                  ///< share by which own land speeds up marches
    std::optional<double> march_terrain_cap;  ///< and its ceiling
    double city_avoid_r = 4;
    int help_max = 0;
    double help_min_s = 0, help_share = 0;
    std::vector<int> rally_wait_s;
    int flags_max = 0;
    double flag_link = 0;
    Resources flag_cost, fort_cost;
    int flag_radius = 0, fort_radius = 0;
    double flag_build_s = 0, fort_build_s = 0;
    double flag_dur = 0, fort_dur = 0;
    Army flag_guard, fort_guard;
    double dur_regen_after_s = 0, dur_regen_share = 0;
    double ring_move_shield_h = 8;
    CityEdge city_edge;
    OrderedMap<Id, Army> armies;  ///< guards of gates, under names of their own

    static constexpr Fields fields{field("host", &KingdomRules::host, required),
                                   field("server_key", &KingdomRules::server_key, required),
                                   field("seed", &KingdomRules::seed, required),
                                   field("land_speed", &KingdomRules::land_speed),
                                   field("march_terrain_cap", &KingdomRules::march_terrain_cap),
                                   field("city_avoid_r", &KingdomRules::city_avoid_r),
                                   field("help_max", &KingdomRules::help_max, required),
                                   field("help_min_s", &KingdomRules::help_min_s, required),
                                   field("help_share", &KingdomRules::help_share, required),
                                   field("rally_wait_s", &KingdomRules::rally_wait_s, required),
                                   field("flags_max", &KingdomRules::flags_max, required),
                                   field("flag_link", &KingdomRules::flag_link, required),
                                   field("flag_cost", &KingdomRules::flag_cost, required),
                                   field("fort_cost", &KingdomRules::fort_cost, required),
                                   field("flag_radius", &KingdomRules::flag_radius, required),
                                   field("fort_radius", &KingdomRules::fort_radius, required),
                                   field("flag_build_s", &KingdomRules::flag_build_s, required),
                                   field("fort_build_s", &KingdomRules::fort_build_s, required),
                                   field("flag_dur", &KingdomRules::flag_dur, required),
                                   field("fort_dur", &KingdomRules::fort_dur, required),
                                   field("flag_guard", &KingdomRules::flag_guard, required),
                                   field("fort_guard", &KingdomRules::fort_guard, required),
                                   field("dur_regen_after_s", &KingdomRules::dur_regen_after_s, required),
                                   field("dur_regen_share", &KingdomRules::dur_regen_share, required),
                                   field("ring_move_shield_h", &KingdomRules::ring_move_shield_h),
                                   field("city_edge", &KingdomRules::city_edge)};
    static constexpr auto keyless = std::tuple{&KingdomRules::armies};
    /// Every other key is the name of an army.
    bool read_other(json::Reader& in, std::string_view key);

    /// The army of that name, or null.
    const Army* army(Id name) const;
};

extern template bool json::read(json::Reader&, KingdomRules&);
