/*
 * Runs the heroes' skill cards through a battle. set_up_cards settles which cards of a family fall
 * silent and then lets the passive ones act once; fire_cards tests the self-firing ones on each
 * call, and fire_after_skill those that follow a hero's cast. Both pass a card on to fire, which
 * lets act work through a Cast and then notes the results on the card. silenced_by and casts carry
 * over from call to call, and fire_cards also reads the blows noted in the side's now, so these
 * must be in place before it.
 */
#include "battle/cards.h"

#include "base/format.h"
#include "battle/battle_sim.h"
#include "battle/cast.h"
#include "battle/skills.h"
#include "battle/trace.h"

namespace battle {

namespace {

// Buffs end at a given second, so a second this far off keeps one for good; 1 << 30 still fits
// into an int.
constexpr int WHOLE_BATTLE = 1 << 30;
constexpr double NOTABLE = 0.01;  ///< share of an army's strength from which on the log tells of a card

void silence_weaker(BattleHero& first, BattleHero& second) {
    if (first.squad != second.squad || first.march != second.march) return;
    for (BattleCard& one : first.cards)
        for (BattleCard& two : second.cards) {
            if (one.family != two.family || !one.silenced_by.empty() || !two.silenced_by.empty()) continue;
            if (one.value < two.value)
                one.silenced_by = second.name;
            else
                two.silenced_by = first.name;
        }
}

// On a side without groups the lambda is never called, so front() is not reached.
bool several_squads(const BattleSide& side) {
    return std::any_of(side.groups.begin(), side.groups.end(),
                       [&](const BattleGroup& group) { return group.squad != side.groups.front().squad; });
}

void act_at_once(BattleState& st, SideKey key, std::size_t place, const BattleCard& card,
                 std::size_t first_group) {
    BattleSide& side = st.side(key);
    BattleHero& hero = side.heroes[place];
    // Starts at first_group, so that groups which were there before the newcomers do not get the
    // bonus.
    const auto strengthen = [&] {
        for (std::size_t i = first_group; i < side.groups.size(); ++i)
            if (Pool{.squad = hero.squad}.has(side.groups[i])) side.groups[i].bonus_atk += card.value;
    };
    switch (card.kind) {
        case CardKind::atk:
            strengthen();
            break;
        case CardKind::breach:
            // Counts only for side a, and only while side b has a garrison.
            if (key == SideKey::a && st.garrison_b) strengthen();
            break;
        case CardKind::rage_start:
            hero.rage = rage_add(st, hero.rage, card.value);
            break;
        case CardKind::banner:
            // Only the side's very first hero can raise the banner, and only over groups of more
            // than one squad; the buff then goes to the whole side.
            if (place == 0 && !hero.second && several_squads(side))
                side.buffs.push_back({BuffKind::atk, card.value, WHOLE_BATTLE});
            break;
        // Other passive kinds do nothing at this point; active_card finds them for callers that
        // need them.
        default:
            break;
    }
}

/// Lets a card do its work. Answers what the log says of it, if there is a log.
std::string act(BattleState& st, BattleHero& hero, const BattleCard& card, Cast& cast) {
    const double ally_share = card.target ? card.target->ally_k.value_or(1) : 1;
    // Takes the text as a function, so that nothing is formatted when the battle keeps no log.
    const auto told = [&](const auto& text) { return traced(st) ? text() : std::string(); };
    switch (card.kind) {
        case CardKind::burst:
            cast.hit(card.value * hero.power);
            return told([&] { return text::filled("урон %s", BattleSim::fmt(cast.dealt())); });
        case CardKind::heal:
            cast.restore(card.value, ally_share);
            return told(
                [&] { return text::filled("в строй вернулись %d бойцов", math::to_int(cast.healed())); });
        case CardKind::shield: {
            const int dur = card.seconds.value_or(3);
            cast.protect(BuffKind::reduce, card.value, st.t + dur);
            return told(
                [&] { return text::filled("входящий урон −%d%% на %d с", percent(card.value), dur); });
        }
        case CardKind::frost: {
            const int dur = card.seconds.value_or(5);
            // card.atk is a negative share, which is why the log line turns its sign: -0.2 is told
            // as a cut of 20 %.
            cast.weaken(BuffKind::atk, card.atk, st.t + dur);
            return told([&] { return text::filled("атака врага −%d%% на %d с", percent(-card.atk), dur); });
        }
        case CardKind::rage:
            hero.rage += card.value;
            return told([&] { return text::filled("+%d ярости", math::to_int(card.value)); });
        case CardKind::rage_regen:
            hero.rage_plus += card.value;
            return told(
                [&] { return text::filled("+%d ярости в секунду до конца боя", math::to_int(card.value)); });
        default:
            return {};
    }
}

bool is_notable(const BattleState& st, SideKey key, const BattleHero& hero, const BattleCard& card,
                const Cast& cast) {
    if (cast.touched() >= 2 || card.kind == CardKind::rage_regen) return true;
    double enemy_health = 0;
    // Measured by the initial counts, so the bar does not sink as the enemy dies: 10000 soldiers
    // of 10 health make 100000, and a hit is told from 1000 on.
    for (const BattleGroup& group : st.side(other(key)).groups) enemy_health += group.initial * group.hp;
    return (cast.dealt() > 0 && cast.dealt() >= NOTABLE * enemy_health) ||
           (cast.healed() > 0 && cast.healed() >= NOTABLE * first_count(st.side(key), {.squad = hero.squad}));
}

void fire(BattleState& st, SideKey key, std::size_t place, BattleCard& card) {
    BattleHero& hero = st.side(key).heroes[place];
    Cast cast(st, key, place, card.target);
    // The card has to act before the notes below, as the cast's sums and the test for the log
    // depend on it.
    const std::string what = act(st, hero, card, cast);

    // This count also keeps a card of type below from firing a second time.
    card.casts += 1;
    card.damage += cast.dealt();
    card.heal += cast.healed();
    if (traced(st) && is_notable(st, key, hero, card, cast))
        cast.log(card.name, card.id, what, card.seconds.value_or(1));
}

bool was_struck(const BattleSide& side, int squad) {
    for (std::size_t i = 0; i < side.groups.size(); ++i)
        if (side.now.regular[i] > 0 && Pool{.squad = squad}.has(side.groups[i])) return true;
    return false;
}

bool fires(const BattleState& st, const BattleSide& side, const BattleHero& hero, const BattleCard& card,
           Random& draws) {
    const Pool squad{.squad = hero.squad};
    switch (card.type) {
        case CardType::every:
            return card.every > 0 && st.t % card.every == 0 && !stunned(st, side, hero.unit);
        case CardType::below:
            // Fires once in a battle, when the squad falls under its share: with below at 0.5 and
            // 1000 soldiers at first, at fewer than 500.
            return card.casts == 0 && count(side, squad) < card.below * first_count(side, squad);
        case CardType::chance: {
            // A card that answers a hit taken works even while its unit is stunned; one tied to
            // the side's own strike does not.
            const bool occasion = card.on == CardTrigger::hit_taken
                                      ? was_struck(side, hero.squad)
                                      : side.now.raw > 0 && !stunned(st, side, hero.unit);
            // Draws only when there is an occasion, so the sequence of random numbers depends on
            // the order of these tests.
            return occasion && draws.chance(card.chance);
        }
        default:
            return false;
    }
}

}  // namespace

void set_up_cards(BattleState& st, SideKey key, std::size_t first_hero, std::size_t first_group) {
    std::vector<BattleHero>& heroes = st.side(key).heroes;
    for (std::size_t i = first_hero; i < heroes.size(); ++i)
        for (std::size_t j = i + 1; j < heroes.size(); ++j) silence_weaker(heroes[i], heroes[j]);
    // A second pass, because silencing must be settled for all newcomers first: a bonus once given
    // by act_at_once is not taken back.
    for (std::size_t i = first_hero; i < heroes.size(); ++i)
        for (const BattleCard& card : heroes[i].cards)
            if (card.type == CardType::passive && card.silenced_by.empty())
                act_at_once(st, key, i, card, first_group);
}

BattleCard* active_card(BattleHero& hero, CardKind kind) {
    // The pointer leads into the hero's own vector and holds only until cards are added or removed
    // there.
    for (BattleCard& card : hero.cards)
        if (card.type == CardType::passive && card.kind == kind && card.silenced_by.empty()) return &card;
    return nullptr;
}

void fire_cards(BattleState& st, SideKey key, Random& draws) {
    BattleSide& side = st.side(key);
    for (std::size_t i = 0; i < side.heroes.size(); ++i) {
        BattleHero& hero = side.heroes[i];
        // A hero whose squad has less than one soldier left fires no cards.
        if (hero.cards.empty() || count(side, {.squad = hero.squad}) < 1) continue;
        for (BattleCard& card : hero.cards)
            if (card.silenced_by.empty() && fires(st, side, hero, card, draws)) fire(st, key, i, card);
    }
}

void fire_after_skill(BattleState& st, SideKey key, std::size_t place, Random& draws) {
    for (BattleCard& card : st.side(key).heroes[place].cards)
        if (card.type == CardType::after_skill && card.silenced_by.empty() && draws.chance(card.chance))
            fire(st, key, place, card);
}

}  // namespace battle
