/*
 * Gives heroes cards and sides artifacts, then checks when these act, how often and how strongly.
 * Passive cards are judged right after start, the others after some seconds, by casts, log lines
 * or counts of soldiers. Counts, stuns and buffs are often set by hand between start and the first
 * step, so that a single condition decides the outcome.
 */
#include <gtest/gtest.h>

#include "tests/battle/armies.h"

namespace {

using namespace armies;
using enum SideKey;

BattleCard card(CardType type, CardKind kind, double v) {
    // Cards made here share one family, which makes them rivals as soon as they meet in a squad.
    BattleCard card{.id = "card", .name = "Карта", .family = "family"};
    card.type = type;
    card.kind = kind;
    card.value = v;
    // Certain to fire, so that luck does not blur the counts.
    card.chance = 1;
    return card;
}

BattleHero with_card(BattleCard card, int squad = 0) {
    BattleHero leader = hero({}, 0, squad);
    leader.cards = {std::move(card)};
    return leader;
}

TEST(Cards, of_a_family_only_the_strongest_acts_in_a_squad) {
    const auto silenced = [](double first, double second, int squad) {
        BattleHero one = with_card(card(CardType::passive, CardKind::atk, first));
        BattleHero two = with_card(card(CardType::passive, CardKind::atk, second), squad);
        two.name = "Помощник";
        const BattleState st = start({.groups = {idlers(1, 0), idlers(1, 1)}, .heroes = {one, two}}, {});
        const std::vector<BattleHero>& heroes = st.side(a).heroes;
        return heroes[0].cards[0].silenced_by + "/" + heroes[1].cards[0].silenced_by;
    };
    // The weaker card names the hero who silences it. Of two equal cards the earlier one stays,
    // and in different squads neither is silenced.
    EXPECT_EQ(silenced(0.10, 0.12, 0), "Помощник/");
    EXPECT_EQ(silenced(0.12, 0.12, 0), "/Герой");
    EXPECT_EQ(silenced(0.10, 0.12, 1), "/");
}

TEST(Cards, passive_cards_act_from_the_start) {
    const BattleHero first = with_card(card(CardType::passive, CardKind::atk, 0.1));
    BattleState st = start({.groups = {idlers(1, 0), idlers(1, 1)}, .heroes = {first}}, {});
    EXPECT_EQ(st.side(a).groups[0].bonus_atk, 0.1);
    EXPECT_EQ(st.side(a).groups[1].bonus_atk, 0);

    const BattleHero bearer = with_card(card(CardType::passive, CardKind::banner, 0.1));
    // A banner needs another squad to act on: alone it gives no buff, with a second squad it gives
    // one.
    EXPECT_TRUE(start({.groups = {idlers(1, 0)}, .heroes = {bearer}}, {}).side(a).buffs.empty());
    EXPECT_EQ(start({.groups = {idlers(1, 0), idlers(1, 1)}, .heroes = {bearer}}, {}).side(a).buffs.size(),
              1u);

    const BattleForce breakers{.groups = {idlers(1)},
                               .heroes = {with_card(card(CardType::passive, CardKind::breach, 0.1))}};
    for (const bool walls : {false, true}) {
        st = start(breakers, breakers, {.rules = {}, .garrison_b = walls});
        // Both sides carry the card, but it helps only the attackers, and only against a garrison.
        EXPECT_EQ(st.side(a).groups[0].bonus_atk, walls ? 0.1 : 0);
        EXPECT_EQ(st.side(b).groups[0].bonus_atk, 0);
    }
}

/// How often the attackers' card has fired after so many seconds.
int firings(BattleCard card, int seconds, const std::function<void(BattleState&)>& change = {}) {
    BattleState st = start({.groups = {soldiers(1000)}, .heroes = {with_card(std::move(card))}},
                           {.groups = {soldiers(1000)}});
    // The change is made after start, so the starting strength is still that of 1000 soldiers.
    if (change) change(st);
    run(st, seconds);
    return st.side(a).heroes[0].cards[0].casts;
}

TEST(Cards, fire_when_their_moment_comes) {
    BattleCard every = card(CardType::every, CardKind::rage, 1);
    every.every = 5;
    // Seconds 5, 10 and 15 make 3. A stun until 7 swallows the first of them, and it is not made
    // up for later.
    EXPECT_EQ(firings(every, 16), 3);
    EXPECT_EQ(firings(every, 16, [](BattleState& st) { st.side(a).stun_until = 7; }), 2);

    BattleCard below = card(CardType::below, CardKind::rage, 1);
    below.below = 0.5;
    EXPECT_EQ(firings(below, 5), 0);
    // 499 of 1000 is just under half. The side stays below for all five seconds, yet the card
    // fires once.
    EXPECT_EQ(firings(below, 5, [](BattleState& st) { st.side(a).groups[0].count = 499; }), 1);

    const auto stunned = [](BattleState& st) { st.side(a).stun_until = 2; };
    BattleCard chance = card(CardType::chance, CardKind::rage, 1);
    EXPECT_EQ(firings(chance, 3), 3);
    // Stunned through second 2, the squad can set the card off only in second 3.
    EXPECT_EQ(firings(chance, 3, stunned), 1);
    chance.on = CardTrigger::hit_taken;
    // Blows taken do not depend on the squad's own strikes, so the stun changes nothing.
    EXPECT_EQ(firings(chance, 3, stunned), 3);
    // Less than one soldier counts as no squad, and its card stays still.
    EXPECT_EQ(firings(chance, 3, [](BattleState& st) { st.side(a).groups[0].count = 0.9; }), 0);
}

TEST(Cards, change_casts_and_follow_them) {
    BattleHero leader = hero({.kind = SkillKind::volley, .k = 1, .hits = 2}, 1000);
    leader.cards = {card(CardType::passive, CardKind::skill_crit, 1),
                    card(CardType::passive, CardKind::forge, 2),
                    card(CardType::after_skill, CardKind::rage_regen, 12)};
    BattleState st = start({.groups = {soldiers(1000)}, .heroes = {leader}}, {.groups = {idlers(1000)}});
    BattleSim::step(st);
    ASSERT_EQ(st.log.size(), 2u);
    EXPECT_TRUE(st.log[0].text.ends_with(" (крит умения ×1,5)")) << st.log[0].text;
    EXPECT_NEAR(st.side(a).skill_dmg, st.side(a).now.raw * 1.5, 1e-6);
    // The skill's 2 hits and 2 more from forge make 4; the first lands in second 1, so the last
    // lands in second 4.
    EXPECT_EQ(st.side(a).pulses.at(0).until, 4);
    EXPECT_EQ(st.log[1].text, "Герой: «Карта» — +12 ярости в секунду до конца боя");
    EXPECT_EQ(st.log[1].skill, "card"_id);
    // The last 12 are the card's regeneration, which already counts in the second it fires.
    EXPECT_EQ(st.side(a).heroes[0].rage, 86 + 16 + 12);
}

TEST(Artifacts, strike_past_shields_and_loss_cap) {
    BattleState st =
        start({.groups = {idlers(1000)}, .arts = {{.name = "Рог", .effect = {.every = 2, .k = 1}}}},
              {.groups = {idlers(1000)}});
    st.side(a).groups[0].atk = 1e4;
    // Stunned, the attackers strike no blows of their own, so all damage comes from the artifact,
    // which the stun does not stop.
    st.side(a).stun_until = 9;
    st.side(b).buffs = {{BuffKind::reduce, 0.5, 9}};
    run(st, 2);
    // This is about 307,000 against 100,000 health, so everyone falls. Neither the halving shield
    // nor the cap on plain losses shows in it.
    const double damage = BattleSim::round_damage(1000, 1e4, 1, 0, 0) * BattleSim::mass_k(1000);
    EXPECT_EQ(st.side(b).groups[0].count, 0);
    EXPECT_EQ(st.log.at(0).text, "Артефакт «Рог»: урон " + BattleSim::fmt(damage));
    EXPECT_EQ(st.log[0].killed, 1000);
}

TEST(Artifacts, help_once_when_the_side_is_in_need) {
    BattleState st =
        start({.groups = {idlers(1000)},
               .arts = {{.name = "Перо",
                         .power = 2,
                         .effect = {.kind = ArtifactKind::revive, .below = 0.4, .revive = 0.1}}}},
              {.groups = {idlers(1000)}});
    run(st, 3);
    EXPECT_TRUE(st.log.empty());
    // 300 of 1000 is below 0.4. The artifact returns 0.1 × power 2 × 1000 = 200 soldiers, which
    // makes 500; the second time it is spent and the count stays 300.
    for (const double expected : {500.0, 300.0}) {
        st.side(a).groups[0].count = 300;
        BattleSim::step(st);
        EXPECT_NEAR(st.side(a).groups[0].count, expected, 1e-9);
    }
    EXPECT_EQ(st.log.at(0).text, "Артефакт «Перо»: в строй вернулись 200");
}

}  // namespace
