#pragma once

#include "game/season/war.h"
#include "protocol/season.h"

/// An army that another kingdom sends from its fort to a holy place.
struct RivalMarch {
    Id id;
    Id camp;
    Id target;
    Army army;
    Vec2 from, to;
    std::int64_t start = 0, arrive = 0;
    std::vector<Vec2> path;

    static constexpr Fields fields{field("id", &RivalMarch::id, required),
                                   field("k", &RivalMarch::camp, required),
                                   field("target", &RivalMarch::target, required),
                                   field("army", &RivalMarch::army, required),
                                   field("from", &RivalMarch::from),
                                   field("to", &RivalMarch::to),
                                   field("start", &RivalMarch::start),
                                   field("arrive", &RivalMarch::arrive, required),
                                   field("path", &RivalMarch::path)};
};

/// A season of the war, as it is stored. Its map stands in the kingdom.
struct WarState {
    std::int64_t number = -1;  ///< below 0: there was none yet
    std::int64_t seed = 0;
    OrderedMap<Id, std::int64_t> score;       ///< of the camps
    OrderedMap<Id, std::int64_t> points;      ///< of the players
    OrderedMap<Id, std::int64_t> next_march;  ///< when another kingdom sends its next army
    std::vector<RivalMarch> marches;
    std::vector<NewsLine> log;  ///< the newest first
    bool is_over = false;
    OrderedMap<Id, bool> members;      ///< who has moved his city here
    OrderedMap<Id, Vec2> homes;        ///< where it stood before
    OrderedMap<Id, Id> camps;          ///< of the alliances that have sworn to one
    OrderedMap<Id, std::string> tags;  ///< theirs, when they did
    OrderedMap<Id, std::int64_t> alliance_points;

    static constexpr Fields fields{field("n", &WarState::number, required),
                                   field("seed", &WarState::seed),
                                   field("score", &WarState::score),
                                   field("pts", &WarState::points),
                                   field("next_ai", &WarState::next_march),
                                   field("ai", &WarState::marches),
                                   field("log", &WarState::log),
                                   field("done", &WarState::is_over),
                                   field("members", &WarState::members),
                                   field("home", &WarState::homes),
                                   field("camps", &WarState::camps),
                                   field("atags", &WarState::tags),
                                   field("apts", &WarState::alliance_points)};
};
