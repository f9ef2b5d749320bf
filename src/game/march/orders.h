#pragma once

#include "game/state.h"

// What a player tells an army that is out.

/// A point of the map in an order, or none where the order names a target. Clients send `{"v2": [x, y]}`, and
/// (-1, -1) for none.
struct OrderPoint {
    std::optional<Vec2> at;

    constexpr OrderPoint() = default;
    constexpr OrderPoint(Vec2 point) : at(point) {}

    void write_json(json::Writer& out) const;
    bool read_json(json::Reader& in);
};

/// How long a march takes, and how far it is.
struct MarchEta {
    double seconds = 0;
    double cells = 0;
    std::vector<Vec2> path;  ///< none after a band, which moves
};

/// What a march does next by itself.
enum class PhaseEnd : std::uint8_t { none, arrive, home, work_end };

namespace rules {

inline constexpr std::string_view RALLY_LOCKED = "Отряд в армии сбора — отступить может только лидер";

/// Calls a march home, out of a fight too.
ActionResult recall(GameState& state, Id march);
/// Whether it can be stopped on its way: scouts, carts and armies of several players never stand in the
/// field.
bool can_halt(const March& march);
/// Ends its fight by a retreat.
ActionResult retreat(GameState& state, Id march);
/// Stops it where it is.
ActionResult halt(GameState& state, Id march);

/// Why a march cannot be given that target or point; "" when it can.
std::string redirect_block(GameState& state, Id march, const MarchTarget& target, MarchKind kind,
                           OrderPoint to);
ActionResult redirect(GameState& state, Id march, const MarchTarget& target, MarchKind kind, OrderPoint to);
/// Leads a march on, without asking whether the player may send it there. `to` is for marches without a
/// target. False when there is no way.
bool lead_on(GameState& state, Id march, const MarchTarget& target, MarchKind kind, Vec2 to, std::int64_t t);

/// What an order would take, from where the march is or from another place.
MarchEta redirect_eta(GameState& state, Id march, const MarchTarget& target, OrderPoint to,
                      std::optional<Vec2> from = {});
/// The same for an army that follows a band, the way to where the band is now given.
MarchEta roam_chase_eta(GameState& state, const MapObject& band, std::vector<Vec2> path, const Army& army,
                        HeroId hero);

/// What ends the phase of a march, and in how many seconds.
std::pair<std::int64_t, PhaseEnd> phase_eta(const March& march, std::int64_t t);

}  // namespace rules
