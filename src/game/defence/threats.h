#pragma once

#include "base/geometry.h"
#include "content/ids.h"
#include "content/kinds.h"

// What other cities have done to the player's, or are about to do.

/// How an AI city stands towards one player.
struct AiCityState {
    double base_power = 0;
    double loss = 0;  ///< share of the garrison that it lost
    std::int64_t loss_at = 0;
    std::int64_t shield_until = 0;
    std::int64_t revenge_at = 0;  ///< when it strikes back; 0: it has no reason to
    std::int64_t next_raid = 0;   ///< 0: never
    Race race = Race::orcs;
    Id obj;  ///< the city on the map

    static constexpr Fields fields{field("base_power", &AiCityState::base_power),
                                   field("loss", &AiCityState::loss),
                                   field("loss_at", &AiCityState::loss_at),
                                   field("shield_until", &AiCityState::shield_until),
                                   field("revenge_at", &AiCityState::revenge_at),
                                   field("next_raid", &AiCityState::next_raid),
                                   field("race", &AiCityState::race),
                                   field("obj", &AiCityState::obj)};
};

/// An AI city's army on its way to the player.
struct IncomingRaid {
    Id id;  ///< "i" and a number
    AiCityId ai;
    Army army;
    std::int64_t start = 0, arrive = 0;
    Vec2 from;
    std::string why;
    std::vector<Vec2> path;

    static constexpr Fields fields{field("id", &IncomingRaid::id, required),
                                   field("ai", &IncomingRaid::ai, required),
                                   field("army", &IncomingRaid::army),
                                   field("start", &IncomingRaid::start),
                                   field("arrive", &IncomingRaid::arrive, required),
                                   field("from", &IncomingRaid::from),
                                   field("why", &IncomingRaid::why),
                                   field("path", &IncomingRaid::path, omit_empty)};
};

/// A damaged wall. A whole one has no record.
struct WallState {
    int durability = 0;
    std::int64_t at = 0;                         ///< the second at which it was so
    std::int64_t burns_until = 0;                ///< the city burns until then
    std::optional<std::array<int, 2>> hit_from;  ///< home of the player who hit it last

    bool empty() const { return at == 0; }

    static constexpr Fields fields{field("d", &WallState::durability), field("t", &WallState::at),
                                   field("bu", &WallState::burns_until), field("by", &WallState::hit_from)};
};

/// An ally's army that helps to hold the city.
struct Reinforcement {
    Id uid;
    std::string name;
    Id mid;  ///< his march
    HeroId hero;
    std::string hero_name;
    Race race = Race::none;
    Army troops;

    static constexpr Fields fields{
        field("uid", &Reinforcement::uid, required),   field("name", &Reinforcement::name),
        field("mid", &Reinforcement::mid, required),   field("hero", &Reinforcement::hero),
        field("hero_name", &Reinforcement::hero_name), field("race", &Reinforcement::race),
        field("troops", &Reinforcement::troops)};
};
