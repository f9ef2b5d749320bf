#pragma once

#include "base/boxed.h"
#include "base/geometry.h"
#include "base/json_reader.h"
#include "content/ids.h"
#include "content/kinds.h"

struct Fight;  // game/march/fight.h

enum class MarchKind : std::uint8_t {
    attack,
    gather,
    ruins,
    move,
    reinforce,
    scout,
    rally,       ///< the leader's, while the rally gathers
    rally_go,    ///< the leader's, with the whole army
    rally_join,  ///< a member's on its way to the leader
    cart,        ///< of the market
};
template <>
inline constexpr auto names_of<MarchKind> = std::array{
    "attack", "gather", "ruins", "move", "reinforce", "scout", "rally", "rally_go", "rally_join", "cart"};

/// Whether a march belongs to an army of several players.
constexpr bool is_rally(MarchKind kind) {
    return kind == MarchKind::rally || kind == MarchKind::rally_go || kind == MarchKind::rally_join;
}

enum class MarchPhase : std::uint8_t {
    out,
    idle,
    work,
    back,
    fight,
    fight_join,  ///< helps another march in its fight
    rally,       ///< within an army of several players
    srv,         ///< has arrived; what comes of it is decided elsewhere
    garrison,
};
template <>
inline constexpr auto names_of<MarchPhase> =
    std::array{"out", "idle", "work", "back", "fight", "fight_join", "rally", "srv", "garrison"};

/// Where a march goes: to an object of the map, to another player's march in the field, or, when empty, to
/// nothing but a cell. As a text it is the object's id, or "pm:u77:m5". A player's words make no new ids.
struct MarchTarget {
    Id object;
    Id uid, march;  ///< the other player and his march

    MarchTarget() = default;
    MarchTarget(Id object) : object(object) {}
    MarchTarget(const char* object) : object(object) {}
    MarchTarget(Id uid, Id march) : uid(uid), march(march) {}

    bool empty() const { return object.empty() && march.empty(); }
    bool is_march() const { return !march.empty(); }

    std::string text() const;
    bool read_json(json::Reader& in);

    friend bool operator==(const MarchTarget&, const MarchTarget&) = default;
};

/// One of several squads that move as one march.
struct Squad {
    HeroId hero, hero2;
    Army troops;
    Id owner, march;  ///< in an army of several players: whose squad, and which march of his

    static constexpr Fields fields{field("hero", &Squad::hero, omit_empty),
                                   field("hero2", &Squad::hero2, omit_empty), field("troops", &Squad::troops),
                                   field("owner", &Squad::owner, omit_empty),
                                   field("march", &Squad::march, omit_empty)};
};

/// What a march gathers, as planned on its arrival.
struct Gathering {
    Resource res{};
    double amount = 0;

    static constexpr Fields fields{field("res", &Gathering::res), field("amount", &Gathering::amount)};
};

/// Gathering that a battle in the field has interrupted.
struct GatherPause {
    MarchTarget target;
    MarchKind kind{};
    Resource res{};
    double amount = 0;     ///< what was still to be gathered
    std::int64_t end = 0;  ///< when it would have been done
    std::int64_t at = 0;   ///< when it was interrupted
    Vec2 to;

    static constexpr Fields fields{
        field("target", &GatherPause::target), field("kind", &GatherPause::kind),
        field("res", &GatherPause::res),       field("amount", &GatherPause::amount),
        field("end", &GatherPause::end),       field("t", &GatherPause::at),
        field("to", &GatherPause::to)};
};

/// The leader of the army in which a march moves.
struct ArmyLeader {
    Id uid, march;
    std::string name;

    static constexpr Fields fields{field("uid", &ArmyLeader::uid), field("mid", &ArmyLeader::march),
                                   field("name", &ArmyLeader::name)};
};

/// An army of the player outside his city. Places are in cells, times are game time in whole seconds.
struct March {
    Id id;  ///< "m" and a number
    MarchKind kind = MarchKind::attack;
    MarchPhase phase = MarchPhase::out;
    MarchTarget target;
    HeroId hero;   ///< the commander; none for scouts and carts
    HeroId hero2;  ///< brings skills only
    Army troops;
    int initial = 0;  ///< soldiers when it left
    std::vector<Squad> squads;
    bool stay = false;  ///< stands where it has won

    Vec2 from;  ///< the city when it left
    Vec2 to;    ///< where it goes; while it stands, where it stands
    std::vector<Vec2> path;
    std::int64_t start = 0, arrive = 0;
    Vec2 back_from;
    std::vector<Vec2> back_path;
    std::int64_t back_start = 0, back_end = 0;  ///< 0: not on its way home

    Resources cargo;
    std::int64_t work_start = 0, work_end = 0;  ///< `work_end` 0: it does not work
    std::optional<Gathering> gather;
    std::int64_t idle_since = 0;

    Boxed<Fight> fight;
    Id fight_host;                     ///< the own march whose fight this one has joined
    std::optional<Vec2> fight_centre;  ///< of its last fight, while it stands there
    std::int64_t battle_at = 0;        ///< when its last fight ended

    std::int64_t repath_at = 0;              ///< when it last got another way around something new
    std::int64_t chase_at = 0;               ///< when it last turned after a moving target
    std::optional<MarchPhase> target_phase;  ///< of a chased march, as last seen

    // Only in a kingdom.
    Id rally;  ///< to which it belongs; an army that its player leads elsewhere has left it
    std::optional<ArmyLeader> army;
    std::int64_t garrison_at = 0;  ///< when it began to hold an ally's city
    Id field_join;                 ///< the battle in the field that it has joined
    std::optional<GatherPause> gather_pause;
    Resources gross;  ///< a cart's load before the tax

    static constexpr Fields fields{field("id", &March::id, required),
                                   field("kind", &March::kind, required),
                                   field("phase", &March::phase, required),
                                   field("target", &March::target),
                                   field("hero", &March::hero),
                                   field("hero2", &March::hero2, omit_empty),
                                   field("troops", &March::troops),
                                   field("n0", &March::initial, omit_empty),
                                   field("squads", &March::squads, omit_empty),
                                   field("stay", &March::stay, omit_empty),
                                   field("from", &March::from),
                                   field("to", &March::to),
                                   field("path", &March::path),
                                   field("start", &March::start),
                                   field("arrive", &March::arrive),
                                   field("back_from", &March::back_from, omit_empty),
                                   field("back_path", &March::back_path, omit_empty),
                                   field("back_start", &March::back_start),
                                   field("back_end", &March::back_end),
                                   field("cargo", &March::cargo, omit_empty),
                                   field("work_start", &March::work_start, omit_empty),
                                   field("work_end", &March::work_end, omit_empty),
                                   field("gather", &March::gather),
                                   field("idle_since", &March::idle_since, omit_empty),
                                   field("fight", &March::fight),
                                   field("fight_host", &March::fight_host, omit_empty),
                                   field("fight_c", &March::fight_centre),
                                   field("battle_t", &March::battle_at, omit_empty),
                                   field("repath_t", &March::repath_at, omit_empty),
                                   field("chase_t", &March::chase_at, omit_empty),
                                   field("tgt_ph", &March::target_phase),
                                   field("rally", &March::rally, omit_empty),
                                   field("army", &March::army),
                                   field("garrison_at", &March::garrison_at, omit_empty),
                                   field("field_join", &March::field_join, omit_empty),
                                   field("gpause", &March::gather_pause),
                                   field("gross", &March::gross, omit_empty)};
};

extern template bool json::read(json::Reader&, March&);
extern template void json::write(json::Writer&, const March&);
