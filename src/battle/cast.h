#pragma once

#include "battle/troops.h"
#include "battle/units.h"

namespace battle {

/// A hero's skill or card at work: whom it reaches, and what came of it. It reaches the units of an area when
/// it aims at one, else one unit, else a whole side.
class Cast {
  public:
    Cast(BattleState& st, SideKey side, std::size_t hero, const std::optional<Aim>& aim,
         int more_targets = 0);

    /// Hits all that it reaches, with a strength in blows of the hero's squad.
    void hit(double k, Preference preference = {});
    /// Hits only the unit that the hero's own unit faces, or the whole enemy side.
    void hit_target(double k, Preference preference = {});
    void stun(int until, double rage_burn);
    void weaken(BuffKind kind, double value, int until);
    /// Friends other than the hero's own unit get a share.
    void protect(BuffKind kind, double value, int until, double ally_share = 1);
    void restore(double share, double ally_share);
    /// Strikes all that it reaches again in every second to come.
    void strike_again(double k, int until, bool burns);
    double steal_rage(double most);
    bool faces(Preference preference) const;

    const std::optional<Reach>& area() const { return area_; }
    double dealt() const { return dealt_; }
    double healed() const { return healed_; }
    int touched() const { return touched_; }

    /// Tells of it in the battle's log, with the seconds for which it lasts.
    void log(const std::string& name, Id sid, const std::string& outcome, int seconds) const;

  private:
    double strike(int unit, double k, Preference preference);
    void touch(int unit, double value);
    BattleEventArea event_area(int seconds) const;

    BattleState& st_;
    SideKey key_;
    BattleSide& side_;
    BattleSide& foe_;
    BattleHero& hero_;
    int hero_place_;
    std::optional<Reach> area_;
    int target_ = -1;
    double dealt_ = 0, healed_ = 0;
    int touched_ = 0;
    std::array<std::pair<int, double>, MAX_UNITS> received_{};
};

}  // namespace battle
