#include "battle/cast.h"

namespace battle {

Cast::Cast(BattleState& st, SideKey side, std::size_t hero, const std::optional<Aim>& aim, int more_targets)
    : st_(st),
      key_(side),
      side_(st.side(side)),
      foe_(st.side(other(side))),
      hero_(side_.heroes[hero]),
      hero_place_(static_cast<int>(hero)) {
    if (!aim || hero_.u < 0) return;
    target_ = st.units[static_cast<std::size_t>(hero_.u)].tgt;
    area_ = reach_of(st, side, hero_.u, aim, aim->max + more_targets);
}

double Cast::blow(int unit) const {
    return std::max(side_.now.raw, nominal_blow(st_, key_, hero_.squad, unit));
}

void Cast::touch(int unit, double value) {
    const auto end = received_.begin() + touched_;
    const auto known =
        std::find_if(received_.begin(), end, [&](const auto& one) { return one.first == unit; });
    if (known == end) received_[static_cast<std::size_t>(touched_++)] = {unit, 0};
    known->second += value;
}

void Cast::hit(double k, Preference preference) {
    if (!area_) return hit_target(k, preference);
    for (const int unit : area_->enemies) {
        const double landed = battle::hit(foe_, blow(unit) * k * area_->falloff, unit, preference);
        dealt_ += landed;
        touch(unit, landed);
    }
}

void Cast::hit_target(double k, Preference preference) {
    const double landed = battle::hit(foe_, blow(target_) * k, target_, preference);
    dealt_ += landed;
    if (area_ && target_ >= 0 && landed > 0) touch(target_, landed);
}

void Cast::stun(int until, double rage_burn) {
    const auto prolong = [&](int& stun_until) { stun_until = std::max(stun_until, until); };
    if (area_)
        for (const int unit : area_->enemies) prolong(st_.units[static_cast<std::size_t>(unit)].stun_until);
    else
        prolong(target_ < 0 ? foe_.stun_until : st_.units[static_cast<std::size_t>(target_)].stun_until);

    const UnitSet reached = area_ ? area_->enemies.set() : set_of(target_);
    for (BattleHero& foe : foe_.heroes)
        if ((!area_ && target_ < 0) || (reached & set_of(foe.u)))
            foe.rage = std::max(0.0, foe.rage - rage_burn);
}

void Cast::weaken(BuffKind kind, double value, int until) {
    const Buff buff{kind, value, until};
    if (area_) {
        for (const int unit : area_->enemies) {
            st_.units[static_cast<std::size_t>(unit)].buffs.push_back(buff);
            touch(unit, 0);
        }
    } else {
        (target_ < 0 ? foe_.buffs : st_.units[static_cast<std::size_t>(target_)].buffs).push_back(buff);
    }
}

void Cast::protect(BuffKind kind, double value, int until, double ally_share) {
    if (value == 0) return;
    if (!area_) {
        side_.buffs.push_back({kind, value, until});
        return;
    }
    for (const int unit : area_->allies) {
        const double share = unit == hero_.u ? 1 : ally_share;
        st_.units[static_cast<std::size_t>(unit)].buffs.push_back({kind, value * share, until});
        touch(unit, 0);
    }
}

void Cast::restore(double share, double ally_share) {
    const Pool squad{.squad = hero_.squad};
    if (!area_) {
        healed_ += battle::restore(st_, side_, share, squad);
        return;
    }
    for (const int unit : area_->allies) {
        const double back = unit == hero_.u ? battle::restore(st_, side_, share, squad)
                                            : battle::restore(st_, side_, share * ally_share, {.unit = unit});
        healed_ += back;
        touch(unit, back);
    }
}

void Cast::strike_again(double k, int until, bool burns) {
    Pulse pulse{.until = until, .k = k, .hero = hero_place_, .burns = burns, .u = target_};
    if (area_) {
        pulse.k *= area_->falloff;
        pulse.units = area_->enemies.set();
        for (const int unit : area_->enemies) touch(unit, 0);
        if (pulse.units == 0) return;
    }
    side_.pulses.push_back(pulse);
}

double Cast::steal_rage(double most) {
    double stolen = 0;
    for (BattleHero& foe : foe_.heroes) {
        if (target_ >= 0 && foe.u != target_) continue;
        const double part = std::min({foe.rage, most, st_.rules.caps.rage_steal});
        foe.rage -= part;
        stolen += part;
    }
    return stolen;
}

bool Cast::faces(Preference preference) const {
    return std::any_of(foe_.groups.begin(), foe_.groups.end(), [&](const BattleGroup& group) {
        return group.n >= 1 && Pool{.unit = target_}.has(group) && preference.has(group);
    });
}

BattleEventArea Cast::event_area(int dur) const {
    BattleEventArea area{.sh = area_->shape, .c = area_->center, .r = area_->r, .dur = dur};
    area.c = (area_->center * 100).rounded() / 100;
    if (area_->to) area.to = *area_->to;
    for (int i = 0; i < touched_; ++i) {
        const auto& [unit, value] = received_[static_cast<std::size_t>(i)];
        area.tg.push_back({unit, math::to_int(math::round(value))});
    }
    return area;
}

}  // namespace battle
