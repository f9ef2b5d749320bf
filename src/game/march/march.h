#pragma once

#include "base/geometry.h"
#include "content/ids.h"
#include "content/kinds.h"

enum class MarchKind : std::uint8_t {
    attack,
    gather,
    ruins,
    move,
    reinforce,
    scout,
    rally,
    rally_go,
    rally_join,
    cart,
};
template <>
inline constexpr auto names_of<MarchKind> = std::array{
    "attack", "gather", "ruins", "move", "reinforce", "scout", "rally", "rally_go", "rally_join", "cart"};

enum class MarchPhase : std::uint8_t { out, idle, work, back, fight, fight_join, rally, srv, garrison };
template <>
inline constexpr auto names_of<MarchPhase> =
    std::array{"out", "idle", "work", "back", "fight", "fight_join", "rally", "srv", "garrison"};

/// One of several squads that move as one march.
struct Squad {
    HeroId hero;
    Army troops;

    static constexpr Fields fields{field("hero", &Squad::hero, omit_empty), field("troops", &Squad::troops)};
};

/// An army of the player outside his city. Places are in cells, times are game time in seconds.
struct March {
    Id id;  ///< "m" and a number
    MarchKind kind = MarchKind::attack;
    MarchPhase phase = MarchPhase::out;
    Id target;
    HeroId hero;
    Army troops;
    std::vector<Squad> squads;
    Vec2 from, to;
    std::vector<Vec2> path;
    double start = 0, arrive = 0;
    Vec2 back_from;
    std::vector<Vec2> back_path;
    double back_start = 0, back_end = 0;
    std::int64_t repath_t = 0;  ///< when it last got another way

    static constexpr Fields fields{field("id", &March::id, required),
                                   field("kind", &March::kind, required),
                                   field("phase", &March::phase, required),
                                   field("target", &March::target),
                                   field("hero", &March::hero),
                                   field("troops", &March::troops),
                                   field("squads", &March::squads, omit_empty),
                                   field("from", &March::from),
                                   field("to", &March::to),
                                   field("path", &March::path),
                                   field("start", &March::start),
                                   field("arrive", &March::arrive),
                                   field("back_from", &March::back_from, omit_empty),
                                   field("back_path", &March::back_path, omit_empty),
                                   field("back_start", &March::back_start),
                                   field("back_end", &March::back_end),
                                   field("repath_t", &March::repath_t, omit_empty)};
};
