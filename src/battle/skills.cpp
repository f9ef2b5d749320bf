/*
 * Runs the heroes' rage and what they spend it on. gain_rage fills it and cast_skills lets those
 * who are ready pay and cast. Each cast goes through prepare, where cards alter its numbers, and
 * act, which applies the effect by its kind. What lasts stays in the state as buffs and pulses,
 * and strike_pulses lands the pulses. The steps share the BattleState, so their order within a
 * second matters.
 */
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
    const auto point = std::ranges::find(text, '.');
    if (point == text.end()) return text + ",0";
    *point = ',';
    return text;
}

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

/// What cards have made of one cast.
struct Spell {
    double power = 1;
    int hits = 0, dur = 0;
    int more_targets = 0;
    std::string note;  ///< for the log
};

Spell prepare(const BattleState& st, BattleHero& hero, Random& draws) {
    const SkillEffect& effect = hero.skill.effect;
    Spell spell{.power = hero.power, .hits = effect.hits, .dur = effect.dur};
    BattleCard* const crit = active_card(hero, CardKind::skill_crit);
    if (crit && draws.chance(std::min(crit->value, st.rules.caps.crit.value_or(1)))) {
        spell.power *= crit->mult;
        crit->casts += 1;
        if (traced(st)) spell.note = text::filled(" (крит умения ×%s)", with_comma(crit->mult));
    }
    const bool lasts = effect.kind == SkillKind::volley || effect.kind == SkillKind::dot;
    if (BattleCard* const forge = lasts ? active_card(hero, CardKind::forge) : nullptr) {
        int& seconds = effect.kind == SkillKind::volley ? spell.hits : spell.dur;
        // Forge adds to at least one second: with a value of 2, 3 becomes 5 and 0 becomes 3. The
        // reference picks the number that gives this kind its length.
        seconds = std::max(1, seconds) + math::to_int(forge->value);
        spell.more_targets = 1;
        forge->casts += 1;
    }
    return spell;
}

/// What friends other than the hero's own unit get of a blessing.
double ally_share(const SkillEffect& effect, double otherwise) {
    return effect.target ? effect.target->ally_k.value_or(otherwise) : otherwise;
}

void act(BattleState& st, BattleSide& side, BattleHero& hero, Cast& cast, Spell& spell) {
    const SkillEffect& effect = hero.skill.effect;
    const double k = effect.k * spell.power;
    // An area may have its own strength: with k 2, an area's 0.8 and power 1.5, k is 3 but area_k
    // is 1.2. The target is dereferenced only for an area, since a skill may have none.
    const double area_k = cast.area() ? effect.target->k.value_or(effect.k) * spell.power : k;
    // A power of 2 raises a shield of 0.3 to 0.39, not to 0.6; a power below 1 still lowers it.
    const double blessing = std::min(MOST_BLESSING, spell.power);
    const Preference preference{effect.vs, effect.vs_mult};
    const int until = st.t + spell.dur;

    switch (effect.kind) {
        case SkillKind::burst:
            cast.hit(area_k, preference);
            break;
        case SkillKind::volley:
            cast.hit(area_k, preference);
            // One of the strikes has just been made, hence the minus one: 3 of them cast at second
            // 10 run until 12.
            cast.strike_again(area_k, st.t + spell.hits - 1, false);
            break;
        case SkillKind::dot:
            cast.strike_again(area_k, until, true);
            break;
        case SkillKind::stun:
            cast.stun(until, effect.rage_burn);
            cast.hit(area_k);
            break;
        case SkillKind::armor_break:
            cast.hit(area_k);
            // Weakened after the blow, so this cast's own blow gains nothing from it.
            cast.weaken(BuffKind::vuln, effect.vuln, until);
            break;
        case SkillKind::warcry:
            cast.hit(area_k);
            side.buffs.push_back({BuffKind::atk, effect.atk * blessing, until});
            for (BattleHero& friendly : side.heroes)
                if (&friendly != &hero) friendly.rage += effect.rage_allies;
            break;
        case SkillKind::shield:
            cast.protect(BuffKind::reduce, effect.reduce * blessing, until, ally_share(effect, 0.6));
            cast.protect(BuffKind::reflect, effect.reflect, until);
            break;
        case SkillKind::fortify:
            cast.hit_target(k);
            cast.protect(BuffKind::def, effect.def * spell.power, until, ally_share(effect, 0.5));
            cast.protect(BuffKind::enemy_atk, effect.enemy_atk, until, ally_share(effect, 0.5));
            break;
        case SkillKind::heal:
            cast.restore(effect.revive * spell.power, ally_share(effect, 0.5));
            if (effect.atk != 0) side.buffs.push_back({BuffKind::atk, effect.atk, until});
            break;
        case SkillKind::dive:
            if (cast.faces(preference)) {
                cast.hit_target(k, {effect.vs});
                spell.note.clear();
            } else {
                cast.hit_target(effect.fallback * spell.power);
                if (traced(st)) spell.note = " (стрелков и магов нет — по всем)";
            }
            break;
        case SkillKind::berserk: {
            // The share is of the whole side: 400 left of 1000 is 0.6 lost, and with grow 0.5 the
            // blow is 1.3 times as strong.
            const double lost = 1 - count(side) / std::max(1.0, side.initial);
            cast.hit_target(k * (1 + effect.grow * lost));
            if (traced(st)) spell.note = text::filled(" (потери отряда %d%%)", percent(lost));
            break;
        }
        case SkillKind::rage_steal: {
            cast.hit_target(k);
            const double stolen = cast.steal_rage(effect.steal);
            hero.rage += stolen / 2;
            if (traced(st)) spell.note = text::filled(" (украдено %d ярости)", math::to_int(stolen));
            break;
        }
    }
    // Heal and warcry have pushed their own attack buff above, and a second would count it twice.
    // A cast without a duration gets 5 seconds here.
    if (effect.atk != 0 && effect.kind != SkillKind::heal && effect.kind != SkillKind::warcry)
        side.buffs.push_back({BuffKind::atk, effect.atk, st.t + (spell.dur > 0 ? spell.dur : 5)});
}

void log_cast(const BattleHero& hero, const Cast& cast, const Spell& spell) {
    // The log tells of each unit of an area in rounded numbers, too.
    const double healed = cast.area() ? math::round(cast.healed()) : cast.healed();
    const std::string what =
        outcome(hero.skill.effect, spell.hits, spell.dur, cast.dealt(), healed) + spell.note;
    const int lasts = spell.dur > 0 ? spell.dur : std::max(1, spell.hits);
    cast.log(hero.skill.name, "active"_id, what, lasts);
}

void cast_skill(BattleState& st, SideKey key, std::size_t place, Random& draws) {
    BattleSide& side = st.side(key);
    BattleHero& hero = side.heroes[place];
    // Cards come first because Cast needs their extra targets. The log waits for act, which
    // settles the damage and the note, and fire_after_skill comes last.
    Spell spell = prepare(st, hero, draws);
    Cast cast(st, key, place, hero.skill.effect.target, spell.more_targets);
    act(st, side, hero, cast, spell);

    hero.casts += 1;
    if (cast.area()) {
        hero.hits += cast.touched();
        hero.best = std::max(hero.best, cast.touched());
    }
    if (traced(st)) log_cast(hero, cast, spell);
    fire_after_skill(st, key, place, draws);
}

double strike_pulse(BattleState& st, SideKey key, const SkillPulse& pulse) {
    const BattleSide& side = st.side(key);
    BattleSide& foe = st.side(other(key));
    const BattleHero& hero = side.heroes[static_cast<std::size_t>(pulse.hero)];
    const SkillEffect& effect = hero.skill.effect;
    const Preference preference = pulse.burns ? Preference{} : Preference{effect.vs, effect.vs_mult};
    const auto strike_unit = [&](int unit) {
        // A unit without troops takes nothing. A negative unit names none in particular and skips
        // this test.
        if (unit >= 0 && count(foe, {.unit = unit}) < 1) return 0.0;
        // The blow is worked out anew at each strike from the present state; the pulse itself
        // brings only its factor k.
        return hit(foe, skill_blow(st, key, hero.squad, unit) * pulse.k, unit, preference);
    };
    if (pulse.units == 0) return strike_unit(pulse.unit);
    double landed = 0;
    for (int unit = 0; unit < static_cast<int>(st.units.size()); ++unit)
        if (pulse.units & set_of(unit)) landed += strike_unit(unit);
    return landed;
}

}  // namespace

double rage_add(const BattleState& st, double rage, double more) {
    const double cap = st.rules.caps.rage_start;
    // With a cap of 500, 400 and 200 make 500, while 600 stays 600 rather than falling to the cap.
    // Even battles know no cap, and losses are applied in full.
    if (st.even || more <= 0 || rage + more <= cap) return rage + more;
    return std::max(rage, cap);
}

void strike_pulses(BattleState& st, SideKey key) {
    BattleSide& side = st.side(key);
    // Each pulse on the list strikes, with no look at its end, so the list must hold only those
    // still due.
    for (const SkillPulse& pulse : side.pulses) {
        const double landed = strike_pulse(st, key, pulse);
        side.heroes[static_cast<std::size_t>(pulse.hero)].damage += landed;
        side.skill_dmg += landed;
        if (!pulse.burns) continue;
        side.dot_dmg += landed;
        side.now.burnt += landed;
    }
}

bool is_ready(const BattleState& st, SideKey side, const BattleHero& hero) {
    return hero.rage >= BattleSim::RAGE_COST && !stunned(st, st.side(side), hero.unit);
}

void cast_skills(BattleState& st, SideKey key, Random& draws) {
    BattleSide& side = st.side(key);
    // Heroes act in turn, so rage shared by one can make a later one ready in this same call,
    // where readiness is read afresh.
    for (std::size_t i = 0; i < side.heroes.size(); ++i) {
        BattleHero& hero = side.heroes[i];
        // In an even battle side b goes by the flag recorded earlier, so rage stolen or a stun
        // suffered since then does not stop its cast. The flag has to be set before this call.
        const bool ready = st.even && key == SideKey::b ? hero.was_ready : is_ready(st, key, hero);
        if (!ready) continue;
        // Troops are counted now, though: a hero whose squad has fallen does not cast. A negative
        // squad skips the test.
        if (st.even && hero.squad >= 0 && count(side, {.squad = hero.squad}) < 1) continue;
        // Paid before the cast, so rage the skill brings in comes on top. Zero is the floor, as a
        // hero ready by the flag may have less than the cost left.
        hero.rage = std::max(0.0, hero.rage - BattleSim::RAGE_COST);
        cast_skill(st, key, i, draws);
    }
}

void gain_rage(BattleState& st, SideKey key) {
    BattleSide& side = st.side(key);
    int foes = 0;
    for (int unit = 0; unit < static_cast<int>(st.units.size()); ++unit)
        if (st.unit(unit).side != key && count(st.side(other(key)), {.unit = unit}) >= 1) ++foes;
    // Three standing foes give 48 and none still gives 16, the count being at least one. The
    // per-second part depends on side.now.raw, so that has to be filled before.
    const double gain =
        (side.now.raw > 0 ? BattleSim::RAGE_PER_S : 0) + RAGE_PER_FOE * std::max(1, foes) + side.comp;
    // The cap limits one gain, not the store: 200 and a plus of 50 add 220. A stunned hero gets
    // nothing.
    for (BattleHero& hero : side.heroes)
        if (!stunned(st, side, hero.unit)) hero.rage += std::min(RAGE_TURN_CAP, gain + hero.rage_plus);
}

}  // namespace battle
