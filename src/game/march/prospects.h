#pragma once

#include "game/march/forecast.h"

class SendPath;

/// The bridges and passes on a way.
struct Crossings {
    int bridges = 0, passes = 0;
};
Crossings crossings_of(const GameState& state, std::span<const Vec2> way);

/// The way of scouts to a cell.
struct ScoutWay {
    double seconds = 0;
    bool has_bridge = false;
    bool is_barred = false;  ///< they can't be sent there
};
ScoutWay scout_way(GameState& state, Vec2 cell);

/// What awaits an army that the player has not sent yet.
struct MarchProspect {
    std::string refusal;  ///< why it cannot go; "" when it can
    double soldiers = 0, power = 0, load = 0;
    FightWarning fight;

    std::optional<double> seconds;  ///< on its way, if there is one
    int faster = 0;                 ///< per cent, on the land of the player and his alliance
    bool flies = false;
    Crossings crossings;
};

/// Answers for a window that asks in every frame. It works anew only for what has changed.
class Prospects {
  public:
    /// Several squads go together, with `rally_block`. The cell is for armies without a target.
    const MarchProspect& of(GameState& state, const MarchTarget& target, MarchKind kind, Vec2 to,
                            const std::vector<Squad>& squads, bool is_rally);
    /// The army joins others at an ally's city first: that is its way.
    void gather_at(Id city, Vec2 cell) { gathers_at_ = {city, cell}; }
    /// Something else than the squads has changed: heroes, talents, the enemy.
    void forget() { asked_.reset(), warned_.reset(), chased_.reset(); }

  private:
    void see_way(GameState& state, const MarchTarget& target, std::optional<Vec2> there, const Army& army,
                 HeroId hero);
    void see_fight(const GameState& state, const MarchTarget& target, MarchKind kind,
                   const std::vector<Squad>& squads);

    using Question = std::tuple<std::int64_t, MarchTarget, MarchKind, Vec2, std::vector<Squad>, bool>;
    std::optional<Question> asked_;
    std::optional<std::tuple<MarchTarget, MarchKind, double, std::vector<Squad>>> warned_;
    std::optional<std::tuple<std::int64_t, MarchTarget, double>> chased_;
    double chase_seconds_ = 0;
    std::optional<std::pair<Id, Vec2>> gathers_at_;
    Boxed<SendPath> way_;
    MarchProspect prospect_;
};
