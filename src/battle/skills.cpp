#include "battle/skills.h"

#include "base/format.h"
#include "base/json_writer.h"
#include "battle/battle_sim.h"
#include "battle/cards.h"
#include "battle/cast.h"
#include "battle/trace.h"

namespace battle {

namespace {

constexpr double RAGE_PER_FOE = 16;  ///< for each enemy unit that stands
constexpr double RAGE_TURN_CAP = 220;
constexpr double MOST_BLESSING = 1.3;  ///< how much a hero's power can raise shields and war cries

/// "1,5", "2,0"
std::string with_comma(double v) {
    std::string text = json::text(v);
    const std::size_t point = text.find('.');
    if (point == std::string::npos) return text + ",0";
    text[point] = ',';
    return text;
}

int percent(double share) { return math::to_int(math::round(share * 100)); }

/// What the log says of a cast, by the effect's own values.
std::string outcome(const SkillEffect& effect, int hits, int dur, double dealt, double healed) {
    const std::string damage = BattleSim::fmt(dealt);
    switch (effect.kind) {
        case SkillKind::shield:
            return text::filled("входящий урон −%d%% на %d с", percent(effect.reduce), dur);
        case SkillKind::fortify:
            return text::filled("атака врага −%d%% на %d с, ответный удар %s", percent(effect.enemy_atk), dur,
                                damage);
        case SkillKind::dot:
            return text::filled("горение %d с", dur);
        case SkillKind::heal:
            return text::filled("в строй вернулись %d бойцов", math::to_int(healed));
        case SkillKind::stun:
            return text::filled("враг скован на %d с, урон %s", dur, damage);
        case SkillKind::armor_break:
            return text::filled("урон %s, враг получает +%d%% урона %d с", damage, percent(effect.vuln), dur);
        case SkillKind::warcry:
            return text::filled("атака отряда +%d%% на %d с", percent(effect.atk), dur);
        case SkillKind::volley:
            return text::filled("залпы %d с, первый урон %s", hits, damage);
        default:
            return text::filled("урон %s", damage);
    }
}

void log_cast(BattleState& st, SideKey side, const BattleHero& hero, const Cast& cast, int hits, int dur,
              const std::string& note) {
    const bool heal = cast.healed() > 0;
    const std::string what = outcome(hero.skill.effect, hits, dur, cast.dealt(), cast.healed()) + note;
    std::string line = cast.area() ? text::filled("%s: «%s» — задело %s, %s", hero.name, hero.skill.name,
                                                  BattleSim::units_word(cast.touched()), what)
                                   : text::filled("%s: «%s» — %s", hero.name, hero.skill.name, what);
    BattleEvent& event = add_event(st, side, BattleEventKind::skill, hero.name, hero.skill.name,
                                   heal ? cast.healed() : cast.dealt(), heal, std::move(line));
    event.hid = hero.id;
    event.sid = "active"_id;
    if (cast.area()) event.area = cast.event_area(dur > 0 ? dur : std::max(1, hits));
}

/// What friends other than the hero's own unit get of a blessing.
double ally_share(const SkillEffect& effect, double otherwise) {
    return effect.target ? effect.target->ally_k.value_or(otherwise) : otherwise;
}

void cast_skill(BattleState& st, SideKey key, std::size_t place, Random& draws) {
    BattleSide& side = st.side(key);
    BattleHero& hero = side.heroes[place];
    const SkillEffect& effect = hero.skill.effect;
    double power = hero.power;
    std::string note;
    hero.casts += 1;

    if (BattleCard* card = active_card(hero, CardKind::skill_crit)) {
        if (draws.real() < std::min(card->v, st.rules.caps.crit.value_or(1))) {
            power *= card->mult;
            card->casts += 1;
            if (traced(st)) note = text::filled(" (крит умения ×%s)", with_comma(card->mult));
        }
    }

    int hits = effect.hits, dur = effect.dur, more_targets = 0;
    if (effect.kind == SkillKind::volley || effect.kind == SkillKind::dot) {
        if (BattleCard* card = active_card(hero, CardKind::forge)) {
            int& longer = effect.kind == SkillKind::volley ? hits : dur;
            longer = std::max(1, longer) + math::to_int(card->v);
            more_targets = 1;
            card->casts += 1;
        }
    }

    Cast cast(st, key, place, effect.target, more_targets);
    const double k = power * (cast.area() ? effect.target->k.value_or(effect.k) : effect.k);
    const double blessing = std::min(MOST_BLESSING, power);
    const Preference preference{effect.vs, effect.vs_mult};
    const int until = st.t + dur;

    switch (effect.kind) {
        case SkillKind::burst:
            cast.hit(k, preference);
            break;
        case SkillKind::volley:
            cast.hit(k, preference);
            cast.strike_again(k, st.t + hits - 1, false);
            break;
        case SkillKind::dot:
            cast.strike_again(k, until, true);
            break;
        case SkillKind::stun:
            cast.stun(until, effect.rage_burn);
            cast.hit(k);
            break;
        case SkillKind::armor_break:
            cast.hit(k);
            cast.weaken(BuffKind::vuln, effect.vuln, until);
            break;
        case SkillKind::warcry:
            cast.hit(k);
            side.buffs.push_back({BuffKind::atk, effect.atk * blessing, until});
            for (BattleHero& friendly : side.heroes)
                if (&friendly != &hero) friendly.rage += effect.rage_allies;
            break;
        case SkillKind::shield:
            cast.protect(BuffKind::reduce, effect.reduce * blessing, until, ally_share(effect, 0.6));
            cast.protect(BuffKind::reflect, effect.reflect, until);
            break;
        case SkillKind::fortify: {
            const double share = ally_share(effect, 0.5);
            cast.hit_target(effect.k * power);
            cast.protect(BuffKind::def, effect.def * power, until, share);
            cast.protect(BuffKind::enemy_atk, effect.enemy_atk, until, share);
            break;
        }
        case SkillKind::heal:
            cast.restore(effect.revive * power, ally_share(effect, 0.5));
            if (effect.atk != 0) side.buffs.push_back({BuffKind::atk, effect.atk, until});
            break;
        case SkillKind::dive:
            if (cast.faces(preference)) {
                cast.hit_target(effect.k * power, {effect.vs});
                note.clear();
            } else {
                cast.hit_target(effect.fallback * power);
                if (traced(st)) note = " (стрелков и магов нет — по всем)";
            }
            break;
        case SkillKind::berserk: {
            const double lost = 1 - count(side) / std::max(1.0, side.n0);
            cast.hit_target(effect.k * (1 + effect.grow * lost) * power);
            if (traced(st)) note = text::filled(" (потери отряда %d%%)", percent(lost));
            break;
        }
        case SkillKind::rage_steal: {
            cast.hit_target(effect.k * power);
            const double stolen = cast.steal_rage(effect.steal);
            hero.rage += stolen / 2;
            if (traced(st)) note = text::filled(" (украдено %d ярости)", math::to_int(stolen));
            break;
        }
    }
    if (effect.atk != 0 && effect.kind != SkillKind::heal && effect.kind != SkillKind::warcry)
        side.buffs.push_back({BuffKind::atk, effect.atk, st.t + (dur > 0 ? dur : 5)});

    hero.dmg += cast.dealt();
    hero.heal += cast.healed();
    side.skill_dmg += cast.dealt();
    if (cast.area()) {
        hero.hits += cast.touched();
        hero.best = std::max(hero.best, cast.touched());
    }
    if (traced(st)) log_cast(st, key, hero, cast, hits, dur, note);
    fire_after_skill(st, key, place, draws);
}

double strike_pulse(BattleState& st, SideKey key, const Pulse& pulse) {
    const BattleSide& side = st.side(key);
    BattleSide& foe = st.side(other(key));
    const BattleHero& hero = side.heroes[static_cast<std::size_t>(pulse.hero)];
    const SkillEffect& effect = hero.skill.effect;
    const Preference preference = pulse.burns ? Preference{} : Preference{effect.vs, effect.vs_mult};
    const auto strike_unit = [&](int unit) {
        if (unit >= 0 && count(foe, {.unit = unit}) < 1) return 0.0;
        const double blow = std::max(side.now.raw, nominal_blow(st, key, hero.squad, unit));
        return hit(foe, blow * pulse.k, unit, preference);
    };
    if (pulse.units == 0) return strike_unit(pulse.u);
    double landed = 0;
    for (int unit = 0; unit < static_cast<int>(st.units.size()); ++unit)
        if (pulse.units & set_of(unit)) landed += strike_unit(unit);
    return landed;
}

}  // namespace

double rage_add(const BattleState& st, double rage, double more) {
    const double cap = st.rules.caps.rage_start;
    if (st.even || more <= 0 || rage + more <= cap) return rage + more;
    return std::max(rage, cap);
}

void strike_pulses(BattleState& st, SideKey key) {
    BattleSide& side = st.side(key);
    for (const Pulse& pulse : side.pulses) {
        const double landed = strike_pulse(st, key, pulse);
        side.heroes[static_cast<std::size_t>(pulse.hero)].dmg += landed;
        side.skill_dmg += landed;
        if (!pulse.burns) continue;
        side.dot_dmg += landed;
        side.now.burnt += landed;
    }
}

bool is_ready(const BattleState& st, SideKey side, const BattleHero& hero) {
    return hero.rage >= BattleSim::RAGE_COST && !stunned(st, st.side(side), hero.u);
}

void cast_skills(BattleState& st, SideKey key, Random& draws) {
    BattleSide& side = st.side(key);
    for (std::size_t i = 0; i < side.heroes.size(); ++i) {
        BattleHero& hero = side.heroes[i];
        const bool ready = st.even && key == SideKey::b ? hero.was_ready : is_ready(st, key, hero);
        if (!ready) continue;
        if (st.even && hero.squad >= 0 && count(side, {.squad = hero.squad}) < 1) continue;
        hero.rage = std::max(0.0, hero.rage - BattleSim::RAGE_COST);
        cast_skill(st, key, i, draws);
    }
}

void gain_rage(BattleState& st, SideKey key) {
    BattleSide& side = st.side(key);
    int foes = 0;
    for (int unit = 0; unit < static_cast<int>(st.units.size()); ++unit)
        if (st.units[static_cast<std::size_t>(unit)].side != key &&
            count(st.side(other(key)), {.unit = unit}) >= 1)
            ++foes;
    const double gain =
        (side.now.raw > 0 ? BattleSim::RAGE_PER_S : 0) + RAGE_PER_FOE * std::max(1, foes) + side.comp;
    for (BattleHero& hero : side.heroes)
        if (!stunned(st, side, hero.u)) hero.rage += std::min(RAGE_TURN_CAP, gain + hero.rage_plus);
}

}  // namespace battle
