#include <gtest/gtest.h>

#include "game/actions.h"
#include "game/defence/assault.h"
#include "game/defence/defend.h"
#include "game/defence/raids.h"
#include "game/defence/scouting.h"
#include "game/defence/wall.h"
#include "game/defence/wall_fight.h"
#include "game/march/battle_report.h"
#include "game/march/reports.h"
#include "game/progress/ruler.h"
#include "meadow.h"

namespace {

/// A meadow whose only neighbour is the computer's city of raiders.
class Border : public Meadow {
  public:
    const Id camp = put(ObjectKind::ai, beside_home(20, 0), [](MapObject& city) { city.sub = "raider"; });

    Border() {
        state.ai = {{"raider", {.base_power = 2000, .obj = camp}}};
        state.shield_until = 0;
        state.touch();
    }

    /// Lets a raid arrive, and the player see how it ends.
    void be_raided() {
        rules::launch_ai_attack(state, "raider", state.now(), "Набег");
        ASSERT_EQ(state.incoming.size(), 1U);
        play(static_cast<double>(state.incoming[0].arrive - state.now()));
    }
};

void set_wall(Meadow& meadow, WallState wall) {
    WallRules& rules = meadow.tables.game.wall;
    rules.burn_min_abs = 100;
    rules.burn_share = 0;
    rules.regen_after_s = 600;
    rules.regen_share = 0.01;
    for (BuildingLevel& level : meadow.building("wall").levels) level.dur = 5000;
    meadow.state.wall_s = wall;
    meadow.state.touch();
}

}  // namespace

TEST(Raids, strike_an_empty_city_and_are_seen_before_they_are_told) {
    Border border;
    GameState& state = border.state;
    state.troops.clear();
    state.resources = {{Resource::food, 100'000}, {Resource::wood, 10}};
    ShownCity shown;
    shown.look(state);
    border.news();
    border.be_raided();
    const Report& report = state.reports.front();
    EXPECT_FALSE(report.win);
    EXPECT_EQ(report.title, "Город ограблен: Лесная Вольница");
    EXPECT_EQ(report.battle->why, BattleEnd::empty);
    EXPECT_EQ(report.battle->replay.frames.size(), 10U);
    EXPECT_EQ(report.hold_until, report.time + 12);
    EXPECT_EQ(report.loot, (Resources{{Resource::food, 24'000}}));
    EXPECT_EQ(state.shield_until, report.time + 8 * 3600);

    int told = 0;
    const Connection listens = state.report_added.connect([&](const Report&) { ++told; });
    EXPECT_TRUE(shown.look(state).held);
    EXPECT_EQ(shown.look(state).resources.get(Resource::food), 100'000);
    EXPECT_EQ(shown.look(state).shield_until, 0);
    EXPECT_TRUE(rules::wall_fight_now(state));
    border.play(12);
    EXPECT_EQ(told, 1);
    EXPECT_FALSE(shown.look(state).held);
    EXPECT_EQ(shown.look(state).resources.get(Resource::food), 76'000);
    EXPECT_TRUE(rules::wall_burning(state, state.sys_time()));
}

TEST(Raids, are_only_told_when_the_player_was_away) {
    Border border;
    GameState& state = border.state;
    rules::launch_ai_attack(state, "raider", state.now(), "Набег");
    int shown = 0;
    std::vector<Report> told;
    const Connection looks = state.wall_fight.connect([&](const Report&) { ++shown; });
    const Connection listens =
        state.report_added.connect([&](const Report& report) { told.push_back(report); });
    border.play(static_cast<double>(state.incoming[0].arrive - state.now()) + 3600);
    EXPECT_EQ(shown, 0);
    ASSERT_EQ(told.size(), 1U);
    EXPECT_GT(told[0].hold_until, told[0].time) << "his card says that they fought at the wall";
}

TEST(Raids, hide_their_loot_from_a_client_who_has_only_the_head_of_the_report) {
    Meadow meadow;
    GameState& state = meadow.state;
    state.mode = GameState::Mode::predicting;
    ShownCity shown;
    shown.look(state);
    state.resources[Resource::food] = 10;
    state.reports = {{.id = "r1",
                      .kind = ReportKind::defense,
                      .side = ReportSide::defense,
                      .hold_until = state.now() + 20}};
    EXPECT_EQ(shown.look(state).resources.get(Resource::food), 1e6);
    meadow.wait(20);
    EXPECT_EQ(shown.look(state).resources.get(Resource::food), 10);
}

TEST(Raids, are_beaten_back_or_bounce_off_a_shield) {
    Border border;
    border.be_raided();
    EXPECT_TRUE(border.state.reports.front().win);
    EXPECT_EQ(border.state.stats[Counter::defends], 1);
    EXPECT_TRUE(border.state.wall_s.empty());

    border.state.shield_until = border.state.now() + 100'000;
    border.news();
    border.be_raided();
    EXPECT_EQ(border.news().back(), "Щит отразил атаку: Лесная Вольница");
    EXPECT_EQ(border.state.reports.size(), 1U);
}

TEST(Raids, that_are_due_are_not_met_by_an_order) {
    struct Line : CallLink {
        int send_call(std::string_view, std::string) override { return 1; }
        void on_ack(int, Answer, std::string) override {}
    } line;
    Border border;
    GameState& state = border.state;
    state.mode = GameState::Mode::predicting;
    state.net = &line;
    state.speedups[Speedup::min_5] = 1;
    const HeroId hero = rules::defending_hero(state);
    Report old{.id = "r1", .kind = ReportKind::camp, .win = true, .hero = hero};
    CommanderRow row;
    row.id = hero, row.level = 1;
    old.battle = BattleReport{.commanders_me = {row}};
    state.reports = {old};
    rules::launch_ai_attack(state, "raider", state.now(), "Набег");
    border.wait(static_cast<double>(state.incoming[0].arrive - state.now()));
    state.build_queue = {{{state.now() - 60, state.now() + 60}, "farm", 2}};
    EXPECT_TRUE(action::use_speedup(state, QueueKind::build, BuildingId("farm"), Speedup::min_5));
    EXPECT_TRUE(state.build_queue.empty());
    EXPECT_EQ(json::text(state.reports), json::text(std::vector{old}));
    rules::tick(state);
    EXPECT_TRUE(state.incoming.empty());
    EXPECT_EQ(state.reports.size(), 2U);
}

TEST(Raids, begin_only_once_the_town_hall_is_high_enough) {
    constexpr double DAY = 86'400;
    Border border;
    GameState& state = border.state;
    state.ai["raider"].next_raid = state.now() + 86'400;
    state.buildings["town_hall"] = 4;
    state.touch();
    border.play(5.5 * DAY);
    EXPECT_TRUE(state.incoming.empty() && state.reports.empty());
    state.buildings["town_hall"] = 5;
    state.touch();
    border.play(static_cast<double>(state.ai["raider"].next_raid - state.now()));
    EXPECT_EQ(state.incoming.size(), 1U);
}

TEST(Raids, keep_their_crossings_when_their_way_is_shortened) {
    const std::vector<WaterLine> river{{.points = {{50, 0}, {50, 100}}}};
    const Water water(river);
    const std::vector<Vec2> path{{10, 50}, {30, 51}, {48, 60}, {52, 60}, {90, 50}};
    EXPECT_EQ(rules::cap_path(path, 4, water), (std::vector<Vec2>{{10, 50}, {48, 60}, {52, 60}, {90, 50}}));
}

TEST(Wall, burns_rests_and_grows) {
    Meadow meadow;
    const std::int64_t now = meadow.state.now();
    set_wall(meadow, {.durability = 3000, .at = now, .burns_until = now + 1200});
    const auto at = [&](double minutes) {
        return rules::wall_at(meadow.state.wall_s, 5000, static_cast<double>(now) + minutes * 60);
    };
    EXPECT_EQ(at(10), 2000);
    EXPECT_EQ(at(20), 1000);
    EXPECT_EQ(at(30), 1000);
    EXPECT_EQ(at(31), 1050);
    EXPECT_EQ(at(200), 5000);
    meadow.play(109 * 60);
    EXPECT_FALSE(meadow.state.wall_s.empty());
    meadow.play(60);
    EXPECT_TRUE(meadow.state.wall_s.empty()) << "a whole wall needs no record";
}

TEST(Wall, falls_in_the_very_second_and_stands_up_again) {
    Meadow meadow;
    const std::int64_t now = meadow.state.now();
    set_wall(meadow, {.durability = 150, .at = now, .burns_until = now + 1200});
    meadow.play(89);
    EXPECT_GT(meadow.state.wall_s.durability, 0);
    meadow.play(1);
    EXPECT_EQ(meadow.state.wall_s, (WallState{.durability = 0, .at = now + 90, .burns_until = now + 90}));
    EXPECT_EQ(meadow.news().back(), "Стена разрушена — город отстроит её сам");
}

TEST(Wall, is_put_out_for_gems) {
    Meadow meadow;
    GameState& state = meadow.state;
    EXPECT_EQ(rules::extinguish_block(state), "Город не горит");
    set_wall(meadow, {.durability = 3000, .at = state.now(), .burns_until = state.now() + 1200});
    state.gems = 29;
    EXPECT_EQ(rules::extinguish_block(state), "Не хватает самоцветов: нужно 30, есть 29");
    state.gems = 35;
    meadow.play(60);
    EXPECT_EQ(action::extinguish(state).text, "Пожар потушен: −30 самоцветов");
    EXPECT_EQ(state.gems, 5);
    EXPECT_EQ(rules::wall_now(state), 2900);
    EXPECT_FALSE(rules::wall_burning(state, state.sys_time()));
}

TEST(Assault, takes_from_one_player_what_it_gives_the_other) {
    Meadow one;
    Meadow two;
    one.state.pname = "Ворон";
    two.state.pname = "Лис";
    for (Meadow* const player : {&one, &two}) player->state.shield_until = 0;
    two.state.troops = {{Meadow::FOOT, 50}};
    two.state.resources = {{Resource::food, 1'000'000}};
    const Id march = one.send({}, MarchKind::move, 900, one.beside_home(20, 0));
    const double room = rules::cargo_room(one.state, one.march(march));

    rules::pvp_battle(one.state, march, two.state, one.state.now());
    const Report& attack = one.state.reports.at(0);
    const Report& defence = two.state.reports.at(0);
    EXPECT_EQ(attack.title, "Победа: город Лис");
    EXPECT_EQ(defence.title, "Город ограблен: Ворон");
    EXPECT_EQ(attack.loot, defence.loot);
    EXPECT_GT(attack.loot.get(Resource::food), 0);
    EXPECT_LE(attack.loot.get(Resource::food), room);
    EXPECT_EQ(two.state.resources.get(Resource::food) + one.march(march).cargo.get(Resource::food),
              1'000'000);
    EXPECT_EQ(attack.battle->troops_enemy[0].initial, 50);
    EXPECT_EQ(attack.battle->foe_dead + attack.battle->foe_wounded, army_size(defence.lost));
    EXPECT_EQ(one.march(march).phase, MarchPhase::back);
    EXPECT_FALSE(two.state.wall_s.empty());
    const PublicProfile winner = rules::public_profile(one.state), loser = rules::public_profile(two.state);
    EXPECT_GT(winner.killed, 0);
    EXPECT_EQ(winner.killed, army_size(defence.lost));
    EXPECT_EQ(winner.kills.get("1"_id), winner.killed);
    EXPECT_EQ(winner.kill_points, 2 * winner.killed);
    EXPECT_EQ(loser.killed, army_size(attack.lost));
    EXPECT_EQ(loser.dead, attack.battle->foe_dead);

    rules::pvp_battle(one.state, march, two.state, one.state.now());
    EXPECT_EQ(one.state.reports.front().title, "Щит: Лис");
    EXPECT_EQ(two.state.reports.size(), 1U);
}

TEST(Assault, fails_where_allies_hold_an_empty_city_under_its_hero) {
    struct Allies : World {
        GameState* player = nullptr;
        Id march;
        std::vector<Reinforcer> reinforcers(Id, std::int64_t) override {
            return {{player, player->uid, march}};
        }
    };
    Meadow one, two, ally;
    one.state.pname = "Ворон";
    two.state.shield_until = 0;
    two.state.troops.clear();
    Allies allies;
    allies.player = &ally.state;
    allies.march = ally.send({}, MarchKind::move, 900, ally.beside_home(20, 0));
    ally.march(allies.march).phase = MarchPhase::garrison;
    two.state.world = &allies;

    const Id march = one.send({}, MarchKind::move, 300, one.beside_home(20, 0));
    rules::pvp_battle(one.state, march, two.state, one.state.now());
    const Report& defence = two.state.reports.at(0);
    EXPECT_EQ(defence.title, "Оборона удержана: Ворон");
    ASSERT_EQ(defence.battle->commanders_me.size(), 1U);
    EXPECT_EQ(defence.battle->commanders_me[0].id, two.hero);
    const AllyRow& row = defence.battle->allies.at(0);
    EXPECT_EQ(row.initial, 900);
    EXPECT_EQ(army_size(ally.march(allies.march).troops), 900 - row.lost);
    EXPECT_EQ(ally.state.reports.at(0).title, "Подкрепление: оборона удержана");
}

TEST(Scouts, tell_less_than_they_see_until_the_watchtower_is_high) {
    for (const auto& [seen, told] :
         {std::pair{12345.0, 12000.0}, {99.0, 99.0}, {150.0, 150.0}, {1049.0, 1000.0}})
        EXPECT_EQ(rules::fuzz(seen, 0.05), told);
    EXPECT_EQ(rules::fuzz(12345.4, 0), 12345);

    Border border;
    GameState& state = border.state;
    ASSERT_TRUE(
        action::send_march(state, MarchTarget(border.camp), Army(), OrNone<HeroId>(), MarchKind::scout));
    border.arrive(state.marches.back().id);
    const Report& report = state.reports.at(0);
    EXPECT_EQ(report.title, "Разведка: Лесная Вольница");
    EXPECT_EQ(report.scout->resources.get(Resource::food), report.scout->resources.get(Resource::gold));
    EXPECT_GT(army_size(report.scout->troops), 0);
    EXPECT_EQ(state.stats[Counter::scout_city], 1);
}
