#pragma once

#include "base/json_reader.h"
#include "game/state.h"

/// How the kingdom is, for those who run it.
struct ServerStatus {
    bool ok = true;
    std::int64_t now = 0, uptime_s = 0;
    std::int64_t wait_s = 0;  ///< until the clock has reached `now`, where it was ahead once

    std::size_t players = 0, online = 0, marches = 0;
    std::size_t objects = 0, gates = 0, flags = 0, alliances = 0;
    int next_id = 0, map_v = 1, min_client = 0;
    std::string terrain_md5;

    std::int64_t calls_total = 0;
    std::size_t calls_last_min = 0;
    std::int64_t send_fail = 0, send_wait = 0;  ///< messages that were lost, and states that had to wait
    std::size_t world_msg_max = 0;

    double tick_ms = 0;                     ///< the last second of the world
    OrderedMap<std::string, double> steps;  ///< of that second, in milliseconds, and what finding ways took
    double mem_mb = 0;

    // Of the storage.
    std::int64_t gen = 0, saves = 0, save_fail = 0, errors = 0;
    bool saving = false;
    double save_ms = 0;
    std::size_t save_max_bytes = 0, world_bytes = 0, world_objs_bytes = 0, part_max_bytes = 0;
    std::size_t parts = 0, world_parts = 0, world_orphans = 0;

    OrderedMap<std::string, json::Raw> services;

    void write_other(json::Keys& keys) const {
        for (const auto& [key, value] : services) keys(key, value);
    }
    static constexpr auto keyless = std::tuple{&ServerStatus::services};
    static constexpr Fields fields{field("ok", &ServerStatus::ok),
                                   field("now", &ServerStatus::now),
                                   field("uptime_s", &ServerStatus::uptime_s),
                                   field("wait_s", &ServerStatus::wait_s),
                                   field("players", &ServerStatus::players),
                                   field("online", &ServerStatus::online),
                                   field("marches", &ServerStatus::marches),
                                   field("objs", &ServerStatus::objects),
                                   field("gates", &ServerStatus::gates),
                                   field("flags", &ServerStatus::flags),
                                   field("alliances", &ServerStatus::alliances),
                                   field("next_id", &ServerStatus::next_id),
                                   field("map_v", &ServerStatus::map_v),
                                   field("min_client", &ServerStatus::min_client),
                                   field("ter_md5", &ServerStatus::terrain_md5),
                                   field("calls_total", &ServerStatus::calls_total),
                                   field("calls_last_min", &ServerStatus::calls_last_min),
                                   field("send_fail", &ServerStatus::send_fail),
                                   field("send_wait", &ServerStatus::send_wait),
                                   field("world_msg_max", &ServerStatus::world_msg_max),
                                   field("tick_ms", &ServerStatus::tick_ms),
                                   field("tick_parts", &ServerStatus::steps),
                                   field("mem_mb", &ServerStatus::mem_mb),
                                   field("gen", &ServerStatus::gen),
                                   field("saves", &ServerStatus::saves),
                                   field("save_fail", &ServerStatus::save_fail),
                                   field("errors", &ServerStatus::errors),
                                   field("saving", &ServerStatus::saving),
                                   field("save_ms", &ServerStatus::save_ms),
                                   field("save_max_bytes", &ServerStatus::save_max_bytes),
                                   field("world_bytes", &ServerStatus::world_bytes),
                                   field("world_objs_bytes", &ServerStatus::world_objs_bytes),
                                   field("part_max_bytes", &ServerStatus::part_max_bytes),
                                   field("parts_n", &ServerStatus::parts),
                                   field("world_parts", &ServerStatus::world_parts),
                                   field("world_orphans", &ServerStatus::world_orphans)};
};
