/*
 * Carries out one use of a skill or card and keeps the sums of what it did. The constructor fixes
 * whom it reaches, and the effect methods then work on the area if there is one, else on the
 * target unit, else on a whole side. Hits and healing are added both to the cast and to the hero,
 * while touch keeps a list of reached units for the log. log reads these sums, so it belongs after
 * the effects.
 */
#include "battle/cast.h"

#include "base/format.h"
#include "battle/battle_sim.h"
#include "battle/trace.h"

namespace battle {

Cast::Cast(BattleState& st, SideKey side, std::size_t hero, const std::optional<Aim>& aim, int more_targets)
    : st_(st),
      key_(side),
      side_(st.side(side)),
      foe_(st.side(other(side))),
      hero_(side_.heroes[hero]),
      hero_place_(static_cast<int>(hero)) {
    // Without an aim, or for a hero without a unit, target_ stays -1 and area_ empty, which the
    // other methods read as the whole side.
    if (!aim || hero_.unit < 0) return;
    target_ = st.unit(hero_.unit).target;
    area_ = reach_of(st, side, hero_.unit, aim, aim->max + more_targets);
}

void Cast::touch(int unit, double value) {
    const auto end = received_.begin() + touched_;
    const auto known =
        std::find_if(received_.begin(), end, [&](const auto& one) { return one.first == unit; });
    // A new unit goes into the slot just past the used ones, which is where known already points,
    // so the sum below lands in it. Repeated hits on a unit add up in one entry.
    if (known == end) received_[static_cast<std::size_t>(touched_++)] = {unit, 0};
    known->second += value;
}

double Cast::strike(int unit, double k, Preference preference) {
    const double landed = battle::hit(foe_, skill_blow(st_, key_, hero_.squad, unit) * k, unit, preference);
    dealt_ += landed;
    hero_.damage += landed;
    side_.skill_dmg += landed;
    return landed;
}

void Cast::hit(double k, Preference preference) {
    if (!area_) return hit_target(k, preference);
    // The falloff weakens each hit alike: a k of 2 with a falloff of 0.7 strikes every enemy unit
    // with 1.4.
    for (const int unit : area_->enemies) touch(unit, strike(unit, k * area_->falloff, preference));
}

void Cast::hit_target(double k, Preference preference) {
    const double landed = strike(target_, k, preference);
    // Units are listed only for casts over an area, since only their events name targets.
    if (area_ && target_ >= 0 && landed > 0) touch(target_, landed);
}

void Cast::stun(int until, double rage_burn) {
    const auto prolong = [&](int& stun_until) { stun_until = std::max(stun_until, until); };
    if (area_)
        for (const int unit : area_->enemies) prolong(st_.unit(unit).stun_until);
    else
        prolong(target_ < 0 ? foe_.stun_until : st_.unit(target_).stun_until);

    const UnitSet reached = area_ ? area_->enemies.set() : set_of(target_);
    // With neither area nor target all enemy heroes lose rage, otherwise only those whose unit was
    // reached.
    for (BattleHero& foe : foe_.heroes)
        if ((!area_ && target_ < 0) || (reached & set_of(foe.unit)))
            foe.rage = std::max(0.0, foe.rage - rage_burn);
}

void Cast::weaken(BuffKind kind, double value, int until) {
    const Buff buff{kind, value, until};
    if (area_) {
        for (const int unit : area_->enemies) {
            st_.unit(unit).buffs.push_back(buff);
            // A value of 0 still enters the unit in the list, so it counts as touched.
            touch(unit, 0);
        }
    } else {
        (target_ < 0 ? foe_.buffs : st_.unit(target_).buffs).push_back(buff);
    }
}

void Cast::protect(BuffKind kind, double value, int until, double ally_share) {
    if (value == 0) return;
    if (!area_) {
        side_.buffs.push_back({kind, value, until});
        return;
    }
    for (const int unit : area_->allies) {
        // The hero's own unit gets the full value: with 0.2 and a share of 0.5 the other allies
        // get 0.1.
        const double share = unit == hero_.unit ? 1 : ally_share;
        st_.unit(unit).buffs.push_back({kind, value * share, until});
        touch(unit, 0);
    }
}

void Cast::restore(double share, double ally_share) {
    const auto restore_in = [&](Pool pool, double part) {
        const double back = battle::restore(st_, side_, part, pool);
        healed_ += back;
        hero_.heal += back;
        return back;
    };
    const Pool squad{.squad = hero_.squad};
    if (!area_) {
        restore_in(squad, share);
        return;
    }
    for (const int unit : area_->allies)
        touch(unit,
              unit == hero_.unit ? restore_in(squad, share) : restore_in({.unit = unit}, share * ally_share));
}

void Cast::strike_again(double k, int until, bool burns) {
    // The pulse outlives this cast, so it keeps the hero's place instead of a reference, and the
    // units reached now instead of the area.
    SkillPulse pulse{.until = until, .k = k, .hero = hero_place_, .burns = burns, .unit = target_};
    if (area_) {
        pulse.k *= area_->falloff;
        pulse.units = area_->enemies.set();
        for (const int unit : area_->enemies) touch(unit, 0);
        // An area that caught no one leaves no pulse behind.
        if (pulse.units == 0) return;
    }
    side_.pulses.push_back(pulse);
}

double Cast::steal_rage(double most) {
    double stolen = 0;
    for (BattleHero& foe : foe_.heroes) {
        if (target_ >= 0 && foe.unit != target_) continue;
        // The smallest of three limits holds for each hero: with 40 rage, a most of 60 and a cap
        // of 30, he loses 30.
        const double part = std::min({foe.rage, most, st_.rules.caps.rage_steal});
        foe.rage -= part;
        stolen += part;
    }
    return stolen;
}

bool Cast::faces(Preference preference) const {
    return std::any_of(foe_.groups.begin(), foe_.groups.end(), [&](const BattleGroup& group) {
        return group.count >= 1 && Pool{.unit = target_}.has(group) && preference.has(group);
    });
}

BattleEventArea Cast::event_area(int seconds) const {
    // Reads area_ unchecked, so it may be called only for a cast over an area, as log does.
    BattleEventArea area{.shape = area_->shape,
                         .centre = (area_->center * 100).rounded() / 100,
                         .radius = area_->r,
                         .seconds = seconds,
                         .towards = area_->to};
    for (int i = 0; i < touched_; ++i) {
        const auto& [unit, value] = received_[static_cast<std::size_t>(i)];
        area.targets.push_back({unit, math::to_int(math::round(value))});
    }
    return area;
}

void Cast::log(const std::string& name, Id sid, const std::string& outcome, int seconds) const {
    std::string text = area_ ? text::filled("%s: «%s» — задело %s, %s", hero_.name, name,
                                            BattleSim::units_word(touched_), outcome)
                             : text::filled("%s: «%s» — %s", hero_.name, name, outcome);
    // If a cast both healed and hit, the event carries the healing as its value.
    const bool heal = healed_ > 0;
    BattleEvent& event = add_event(st_, key_, BattleEventKind::skill, hero_.name, name,
                                   heal ? healed_ : dealt_, heal, std::move(text));
    event.hero = hero_.id;
    event.skill = sid;
    if (area_) event.area = event_area(seconds);
}

}  // namespace battle
