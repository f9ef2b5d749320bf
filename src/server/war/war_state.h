#pragma once

#include "game/season/war.h"
#include "kingdom/map_object.h"
#include "protocol/season.h"

/// An army that the server sends from the fort of another kingdom to a holy place.
struct WarAiMarch {
    Id id;
    Id camp;
    Id target;
    Army army;
    Vec2 from, to;
    std::int64_t start = 0, arrive = 0;
    std::vector<Vec2> path;

    static constexpr Fields fields{field("id", &WarAiMarch::id, required),
                                   field("k", &WarAiMarch::camp, required),
                                   field("target", &WarAiMarch::target, required),
                                   field("army", &WarAiMarch::army, required),
                                   field("from", &WarAiMarch::from),
                                   field("to", &WarAiMarch::to),
                                   field("start", &WarAiMarch::start),
                                   field("arrive", &WarAiMarch::arrive, required),
                                   field("path", &WarAiMarch::path)};
};

/// A season of the war, as it is stored. Its map stands in the kingdom.
struct WarState {
    std::int64_t season = -1;  ///< below 0: there was none yet
    std::int64_t seed = 0;
    OrderedMap<Id, std::int64_t> score;    ///< of the camps
    OrderedMap<Id, std::int64_t> points;   ///< of the players
    OrderedMap<Id, std::int64_t> next_ai;  ///< when another kingdom sends its next army
    std::vector<WarAiMarch> ai;
    std::vector<NewsLine> log;  ///< the newest first
    bool is_over = false;
    OrderedMap<Id, bool> members;      ///< who has moved his city here
    OrderedMap<Id, Vec2> homes;        ///< where it stood before
    OrderedMap<Id, Id> camps;          ///< of the alliances that have sworn to one
    OrderedMap<Id, std::string> tags;  ///< theirs, when they did
    OrderedMap<Id, std::int64_t> alliance_points;

    static constexpr Fields fields{field("n", &WarState::season, required),
                                   field("seed", &WarState::seed),
                                   field("score", &WarState::score),
                                   field("pts", &WarState::points),
                                   field("next_ai", &WarState::next_ai),
                                   field("ai", &WarState::ai),
                                   field("log", &WarState::log),
                                   field("done", &WarState::is_over),
                                   field("members", &WarState::members),
                                   field("home", &WarState::homes),
                                   field("camps", &WarState::camps),
                                   field("atags", &WarState::tags),
                                   field("apts", &WarState::alliance_points)};
};
