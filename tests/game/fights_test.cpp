#include "game/march/fights.h"

#include <gtest/gtest.h>

#include "game/march/fight_places.h"
#include "game/march/forecast.h"
#include "game/march/reports.h"
#include "meadow.h"

namespace {

void be_weak_camp(MapObject& object) { object.sub = "goblin_0"; }
void be_strong_camp(MapObject& object) { object.sub = "goblin_2"; }

/// A troll that two fights can hurt at once.
void be_troll(MapObject& object) {
    object.sub = "troll";
    object.hp_left = 120'000;
}

const Report& last_report(const Meadow& meadow) { return meadow.state.reports.front(); }

/// All soldiers that a player has left, wherever they are.
double alive(const GameState& state) {
    double n = army_size(state.troops) + army_size(state.wounded);
    for (const March& march : state.marches) n += army_size(march.troops);
    return n;
}

}  // namespace

TEST(Fights, bring_loot_home_and_lose_nobody_uncounted) {
    Meadow meadow;
    GameState& state = meadow.state;
    const Id camp = meadow.put(ObjectKind::camp, meadow.beside_home(15, 0), be_weak_camp);
    const Id id = meadow.send(camp, MarchKind::attack);
    meadow.arrive(id);
    ASSERT_EQ(meadow.march(id).phase, MarchPhase::fight);
    EXPECT_EQ(meadow.march(id).fight->enemy.commander, "Вожак стоянки");
    EXPECT_TRUE(state.reports.empty());

    meadow.play(static_cast<double>(meadow.march(id).fight->end - state.now()));
    const Report& report = last_report(meadow);
    EXPECT_TRUE(report.win);
    EXPECT_EQ(report.title, "Победа: Гоблинский дозор");
    EXPECT_EQ(report.loot.get(Resource::food), 100);
    EXPECT_EQ(meadow.march(id).cargo.get(Resource::food), 100);
    EXPECT_EQ(meadow.march(id).phase, MarchPhase::idle) << "after a camp an army waits for orders";
    EXPECT_FALSE(meadow.object(camp).alive);
    EXPECT_EQ(state.stats[Counter::camps_1], 1);

    const TroopRow& row = report.battle->troops_me.at(0);
    EXPECT_EQ(row.initial, 300);
    EXPECT_EQ(row.left + row.wounded + row.dead + army_size(report.light), 300);
    EXPECT_EQ(alive(state), 1000 - row.dead);
    EXPECT_EQ(report.battle->replay.frames.size(), static_cast<std::size_t>(report.battle->seconds) + 1);
}

TEST(Fights, cost_nothing_until_they_end) {
    Meadow meadow;
    const Id camp = meadow.put(ObjectKind::camp, meadow.beside_home(15, 0), be_strong_camp);
    meadow.arrive(meadow.send(camp, MarchKind::attack));
    int changes = 0;
    const Connection counted = meadow.state.changed.connect([&] { ++changes; });
    const std::string before = state_text(meadow.state, Form::store);
    meadow.play(1);
    meadow.play(1);
    EXPECT_EQ(changes, 0);
    meadow.state.last_seen -= 2;
    EXPECT_EQ(state_text(meadow.state, Form::store), before);
}

TEST(Fights, end_for_all_when_one_retreats) {
    Meadow meadow;
    GameState& state = meadow.state;
    const Id camp = meadow.put(ObjectKind::camp, meadow.beside_home(15, 0), be_strong_camp);
    rules::unlock_hero(state, (state.heroes.begin()->first == "tilda"_id) ? "edgar" : "tilda");
    const Id first = meadow.send(camp, MarchKind::attack, 400);
    meadow.arrive(first);
    const std::int64_t alone = meadow.march(first).fight->end;

    ASSERT_TRUE(action::send_march(state, MarchTarget(camp), Army{{Meadow::FOOT, 400}},
                                   OrNone<HeroId>((state.heroes.begin() + 1)->first), MarchKind::attack));
    const Id second = state.marches.back().id;
    meadow.march(second).arrive = state.now() + 3;
    state.touch();
    meadow.play(3);
    ASSERT_EQ(meadow.march(second).phase, MarchPhase::fight_join);
    EXPECT_NE(meadow.march(first).fight->end, alone);
    EXPECT_NE(rules::march_pos(state, meadow.march(first)), rules::march_pos(state, meadow.march(second)));

    meadow.play(2);
    ASSERT_TRUE(action::retreat(state, second));
    for (const Id id : {first, second}) EXPECT_EQ(meadow.march(id).phase, MarchPhase::back);
    EXPECT_EQ(last_report(meadow).title, "Отступление: Лагерь налётчиков");
    EXPECT_EQ(last_report(meadow).battle->seconds, 5);
    EXPECT_FALSE(action::retreat(state, second));
}

TEST(Fights, bring_no_second_prize_to_who_arrives_as_they_end) {
    Meadow meadow;
    GameState& state = meadow.state;
    const Id camp = meadow.put(ObjectKind::camp, meadow.beside_home(15, 0), be_weak_camp);
    const Id late = meadow.send(camp, MarchKind::attack);
    meadow.march(late).arrive += 10'000;
    ASSERT_TRUE(action::send_march(state, MarchTarget(camp), Army{{Meadow::FOOT, 300}},
                                   OrNone<HeroId>((state.heroes.begin() + 1)->first), MarchKind::attack));
    const Id first = state.marches.back().id;
    meadow.arrive(first);
    meadow.march(late).arrive = meadow.march(first).fight->end;
    state.touch();
    meadow.arrive(late);
    EXPECT_EQ(state.stats[Counter::camps_1], 1);
    EXPECT_EQ(meadow.march(late).phase, MarchPhase::idle);
    EXPECT_EQ(meadow.news().back(), "Цель пропала — отряд стоит на месте");
}

TEST(Fights, over_one_behemoth_add_up) {
    Meadow meadow;
    GameState& state = meadow.state;
    const Id troll = meadow.put(ObjectKind::boss, meadow.beside_home(15, 0), be_troll);
    const auto deal = [&](double damage) {
        const Id id = Id("m" + std::to_string(state.next_id++));
        Fight fight{.end = state.now(),
                    .target = troll,
                    .enemy = {.kind = ObjectKind::boss, .name = "Пещерный тролль"},
                    .hp0 = 120'000};
        fight.state = BattleSim::start({.groups = {{.key = Meadow::FOOT, .count = 10}}},
                                       {.groups = {{.count = 120'000 - damage}}}, {.boss = BattleBoss{}});
        BattleSim::retreat(fight.state, SideKey::a);
        March march{.id = id, .phase = MarchPhase::fight, .target = troll, .hero = meadow.hero};
        march.fight = std::move(fight);
        for (BattleGroup& group : march.fight->state.side(SideKey::a).groups) group.march = id;
        state.marches.push_back(std::move(march));
        rules::finish_fight(state, id, state.now());
    };
    deal(30'000);
    deal(20'000);
    EXPECT_EQ(meadow.object(troll).hp_left, 70'000);
    EXPECT_EQ(last_report(meadow).title, "Бой: Пещерный тролль");
    deal(70'000);
    EXPECT_FALSE(meadow.object(troll).alive);
    EXPECT_TRUE(last_report(meadow).win);
    EXPECT_EQ(state.medals, 2);
    deal(70'000);
    EXPECT_EQ(state.medals, 2) << "only the fight that kills it wins its prize";
}

TEST(Fights, keep_clear_of_each_other) {
    Meadow meadow;
    GameState& state = meadow.state;
    Fight fight{.end = state.now() + 100, .pos = {50, 55}, .slots = {{.march = "m1", .dir = {-1, 0}}}};
    March march{.id = "m1", .phase = MarchPhase::fight};
    march.fight = std::move(fight);
    state.marches.push_back(std::move(march));
    const Vec2 dir = rules::slot_dir(rules::spread_dir(state, {0, 1}, {50, 50}, 2.7, "m2", state.now()));
    EXPECT_EQ(dir, (Vec2{0.707, 0.707}));
    EXPECT_EQ(rules::spread_dir(state, {0, 1}, {50, 50}, 2.7, "m2", state.now() + 100), (Vec2{0, 1}));
}

TEST(Forecast, warns_of_fights_that_are_hard_to_win) {
    Meadow meadow;
    const auto level = [&](const char* camp, double soldiers) {
        const Id id =
            meadow.put(ObjectKind::camp, meadow.beside_home(15, 0), [=](MapObject& o) { o.sub = camp; });
        const std::vector<Squad> squads{{.hero = meadow.hero, .troops = {{Meadow::FOOT, soldiers}}}};
        return rules::fight_warn(meadow.state, squads, meadow.object(id), MarchKind::attack).level;
    };
    EXPECT_EQ(level("goblin_0", 300), FightWarning::Level::none);
    EXPECT_EQ(level("goblin_2", 50), FightWarning::Level::low);
    const Id troll = meadow.put(ObjectKind::boss, meadow.beside_home(15, 9), be_troll);
    const std::vector<Squad> squads{{.troops = {{Meadow::FOOT, 1}}}};
    EXPECT_FALSE(rules::fight_forecast(meadow.state, squads, meadow.object(troll)));
}

TEST(Reports, say_what_became_of_the_losses) {
    Report report{.back_city = {{Meadow::FOOT, 16}}, .light = {{Meadow::FOOT, 10}}};
    report.battle = BattleReport{.troops_me = {{.initial = 500, .wounded = 70, .dead = 20, .left = 400}}};
    const LossSums sums = rules::loss_sums(report);
    EXPECT_EQ(sums.total(), 90);
    EXPECT_EQ(rules::loss_text(sums, Race::humans),
              "потери −90 (погибли 20, тяжело ранены 70: в госпиталь 54, в город 16) · легко ранены 10 — в "
              "строю");
    EXPECT_EQ(rules::loss_text({}, Race::humans, 5), "потерь нет · враг −5");
}

TEST(Reports, push_out_the_oldest) {
    Meadow meadow;
    for (int i = 0; i < 41; ++i) rules::add_report(meadow.state, {.time = i});
    EXPECT_EQ(meadow.state.reports.size(), 40U);
    EXPECT_EQ(last_report(meadow).time, 40);
    EXPECT_EQ(meadow.state.reports.back().time, 1);
    EXPECT_NE(meadow.state.reports[0].id, meadow.state.reports[1].id);
}
