/*
 * Checks the live events and the season pass by their effects on points, alerts and the map. Most
 * battles are not fought: a test writes a finished report into the player's state, lets a second
 * pass so that the services look at it, and then reads the result through the same request a
 * client would use. Time is moved by hand, often to the last second of an event and then over its
 * edge. Points add up within an event, so tests either compare differences or count from a fresh
 * land.
 */
#include "game/march/reports.h"
#include "game/march/targets.h"
#include "game/season/events.h"
#include "server/services/garrisons.h"
#include "tests/server/neighbours.h"

namespace {

/// It begins in an invasion of the undead, of which 16 hours are left.
struct Season : Neighbours {
    using Neighbours::Neighbours;

    LiveView view(GameState& player) { return ask(player, request::live).view; }
    std::int64_t points(GameState& player) { return view(player).event->pts; }

    // Filled by position in the tests, so the order of the fields matters. Left alone, it is a won
    // battle of level 1 without losses.
    struct Foe {
        ReportKind kind;
        const char* sub;
        int level = 1;
        const char* name = "Враг";
        const char* title = "";
        int dead = 0, wounded = 0;
        bool win = true;
    };
    /// The player has fought, and the kingdom has looked at it.
    void fought(GameState& player, const Foe& foe) {
        Report report{.kind = foe.kind,
                      .side = foe.kind == ReportKind::defense ? ReportSide::defense : ReportSide::attack,
                      .title = foe.title,
                      .time = realm.now(),
                      .win = foe.win,
                      .target = foe.name};
        BattleReport& battle = report.battle.emplace();
        battle.enemy.sub = foe.sub;
        battle.enemy.level = foe.level;
        battle.foe_dead = foe.dead;
        battle.foe_wounded = foe.wounded;
        rules::add_report(player, std::move(report));
        // The report is counted only when time goes on, so points read before this would be the
        // old ones.
        wait(1);
    }
    // Jumps from the end of one event to the next. It does nothing if the wanted kind is already
    // on, and would not return for a kind that never comes.
    void wait_for(EventKind kind) {
        while (live::event_at(realm.now()).kind != kind) realm.play(live::event_at(realm.now()).end);
    }
};

std::vector<const MapObject*> event_camps(const Realm& realm) {
    std::vector<const MapObject*> camps;
    for (const MapObject* const camp : realm.home.kingdom.objects.of(ObjectKind::camp))
        if (camp->event) camps.push_back(camp);
    return camps;
}

}  // namespace

TEST(LiveEvents, each_is_about_other_enemies) {
    Season land;
    GameState& anna = land.settle("anna");
    // Undead give 25 points a level and goblins 10, so level 5 makes 125 and a roaming band of
    // level 3 makes 30. Level 0 still counts as one level. A lost battle, or an enemy the event is
    // not about, gives nothing.
    const struct {
        EventKind event;
        Season::Foe foe;
        int points;
    } battles[] = {{EventKind::undead, {ReportKind::camp, "undead_2", 2}, 50},
                   {EventKind::undead, {ReportKind::camp, "undead_5", 5, "Склеп Тьмы"}, 125},
                   {EventKind::undead, {ReportKind::camp, "", 0, "Склеп нежити"}, 25},
                   {EventKind::undead, {ReportKind::camp, "undead_2", 2, "", "", 0, 0, false}, 0},
                   {EventKind::undead, {ReportKind::camp, "goblin_2", 2}, 0},
                   {EventKind::undead, {ReportKind::boss, "dragon", 2}, 0},
                   {EventKind::goblins, {ReportKind::camp, "goblin_2", 2}, 20},
                   {EventKind::goblins, {ReportKind::roam, "", 3}, 30},
                   {EventKind::goblins, {ReportKind::camp, "undead_3", 3}, 0},
                   {EventKind::goblins, {ReportKind::mana, "", 3}, 0}};
    for (const auto& [event, foe, points] : battles) {
        land.wait_for(event);
        // Earlier rows have left points behind, so only the difference belongs to this battle.
        const std::int64_t before = land.points(anna), pass = land.view(anna).season->points;
        land.fought(anna, foe);
        EXPECT_EQ(land.points(anna) - before, points) << foe.sub << foe.level;
        // The pass gets the event's points and 5 more for a win, even over an enemy that the event
        // ignores: a goblin camp beaten among the undead gives 0 and 5.
        EXPECT_EQ(land.view(anna).season->points - pass, points + (foe.win ? 5 : 0)) << foe.sub;
    }
}

TEST(LiveEvents, reward_milestones_at_once_and_the_best_at_the_end) {
    Season land;
    std::vector<GameState*> players;
    for (const char* const uid : {"anna", "boris", "clara", "daria", "elena"})
        players.push_back(&land.settle(uid));
    GameState& anna = *players[0];
    land.alerts.clear();
    const int medals = anna.medals;
    // 28 levels at 25 points make 700, which crosses three milestones with one battle; each must
    // be paid.
    land.fought(anna, {ReportKind::camp, "undead_6", 28});
    EXPECT_EQ(land.alerts,
              (std::vector<std::string>{"anna: Нашествие нежити: 100 очков — 600 мана, 1500 золото",
                                        "anna: Нашествие нежити: 300 очков — ускоритель 60 мин × 3",
                                        "anna: Нашествие нежити: 700 очков — медали × 3, 1500 мана"}));
    EXPECT_EQ(anna.medals, medals + 3);
    // Levels 1, 2, 3 and 0 give boris 25, clara 50, daria 75 and elena 25. With anna's 700 that
    // puts daria second and clara third.
    for (std::size_t i = 1; i < players.size(); ++i)
        land.fought(*players[i], {ReportKind::camp, "undead_2", static_cast<int>(i % 4)});

    const LiveView view = land.view(*players[2]);  // has 50 points, as many as nobody else
    EXPECT_EQ(view.event->rank, 3);
    EXPECT_EQ(view.event->players, 5);
    ASSERT_EQ(view.event->top.size(), 5U);
    EXPECT_EQ(view.event->top[0].name, "Правитель anna");
    EXPECT_FALSE(view.event->top[1].me);
    EXPECT_TRUE(view.event->top[2].me);
    // Indexes of the milestones already paid, not their points.
    EXPECT_EQ(land.view(anna).event->got, (std::vector{0, 1, 2}));
    EXPECT_EQ(view.next->name, "Турнир силы");

    // What was stored goes on, and gives nothing again.
    Season later;
    GameState& again = later.settle("anna");
    later.take_over(land, "events");
    // The same reports are shown to a kingdom that has taken over the stored points. They must be
    // known as counted, or the 700 would double.
    again.reports = anna.reports;
    again.touch();
    later.wait(1);
    EXPECT_EQ(later.points(again), 700);
    EXPECT_EQ(later.view(again).season->points, 705);

    land.alerts.clear();
    // One second before the end there are no prizes yet; the next second pays the first three
    // places and starts the new event from zero.
    land.realm.play(view.event->end - 1);
    EXPECT_TRUE(land.alerts.empty());
    land.wait(1);
    EXPECT_EQ(land.alerts,
              (std::vector<std::string>{"anna: Нашествие нежити: 1-е место — медали × 6, 6000 золото",
                                        "daria: Нашествие нежити: 2-е место — медали × 4, 4000 золото",
                                        "clara: Нашествие нежити: 3-е место — медали × 2, 2000 золото"}));
    EXPECT_EQ(land.points(anna), 0);
}

TEST(LiveEvents, take_place_only_when_players_can_take_part) {
    Season land;
    GameState& anna = land.settle("anna");
    land.fought(anna, {ReportKind::camp, "undead_2", 1});
    const std::int64_t undead_end = land.view(anna).event->end;
    // It is finished a day after the undead are gone, inside the tournament, where growth in power
    // would earn points.
    anna.build_queue = {{{land.realm.now(), undead_end + DAY_S}, "barracks", 9}};  // makes her stronger
    anna.touch();
    // Far enough to lie in the goblins' week, so the whole tournament falls into the outage below.
    const std::int64_t back = undead_end + 2 * DAY_S + 3600;
    land.realm.outage = {land.realm.now() + 1, back + 1};
    land.alerts.clear();
    land.realm.play(back);
    EXPECT_TRUE(anna.build_queue.empty());
    // The undead's prize is still paid, for its points were won before the outage. The tournament
    // pays nothing, though the barracks were finished in it.
    EXPECT_EQ(land.alerts,
              (std::vector<std::string>{"anna: Нашествие нежити: 1-е место — медали × 6, 6000 золото"}));
    EXPECT_EQ(land.view(anna).event->name, "Неделя гоблинов");
    land.fought(anna, {ReportKind::camp, "goblin_2", 2});
    EXPECT_EQ(land.points(anna), 20);
}

TEST(LiveEvents, the_undead_rise_around_each_city_until_their_time_is_over) {
    Season land;
    GameState &anna = land.settle("anna"), &boris = land.settle("boris");
    boris.buildings["town_hall"] = 5;
    land.wait(1);
    const auto camps = event_camps(land.realm);
    ASSERT_GE(camps.size(), 5U);
    for (const MapObject* const camp : camps) {
        // Distance to the nearer of the two cities, as a camp belongs around either.
        const double far =
            std::min(camp->at().distance(anna.home_pos()), camp->at().distance(boris.home_pos()));
        EXPECT_TRUE(far > 6 && far < 13) << far;
        EXPECT_EQ(camp->sub.text(), "undead_" + std::to_string(camp->level));
    }

    land.wait_for(EventKind::power);
    EXPECT_TRUE(event_camps(land.realm).empty());
}

/// Small kingdoms of rings have no other undead before their passes.
TEST(LiveEvents, beaten_undead_rise_again_only_where_there_are_no_others) {
    for (const int map_v : {1, 2}) {
        SCOPED_TRACE(map_v);
        Season land(map_v);
        GameState& anna = land.settle("anna");
        anna.troops = {{Season::FOOT, 4500}};
        const Id target = event_camps(land.realm).at(0)->id;
        const Id march = land.send(anna, target, MarchKind::attack, 4500);
        // Stops as soon as the battle is reported, with 600 seconds as the limit.
        for (int i = 0; i < 600 && land.told[anna.uid].kind != ReportKind::camp; ++i) land.wait(1);
        ASSERT_TRUE(land.told[anna.uid].win);
        land.wait(1);
        EXPECT_EQ(land.points(anna), 25 * land.told[anna.uid].battle->enemy.level);
        // The march still exists, so the points came with the battle and not with the return home.
        EXPECT_TRUE(rules::march_by_id(anna, march));

        // A beaten camp may be gone or may stay as a dead object; both are fine here.
        const MapObject* camp = land.realm.object(target);
        EXPECT_FALSE(camp && camp->alive);
        land.wait(3600);
        camp = land.realm.object(target);
        // An hour later the camp stands again only on the second kind of map.
        EXPECT_EQ(camp && rules::obj_alive(*camp), map_v == 2);
        land.wait_for(EventKind::power);
        EXPECT_TRUE(event_camps(land.realm).empty());
    }
}

TEST(LiveEvents, the_tournament_counts_power_and_blood) {
    Season land;
    GameState &anna = land.settle("anna"), &boris = land.settle("boris");
    land.wait_for(EventKind::power);
    // Takes a negative number too, and returns all points so far, not the gain.
    const auto grow = [&](double soldiers) {
        anna.troops[Season::FOOT] += soldiers;
        anna.touch();
        land.wait(1);
        return land.points(anna);
    };
    const std::int64_t first = grow(1000);
    EXPECT_GT(first, 0);
    EXPECT_EQ(grow(-1000), first) << "what was won stays";
    land.fought(anna, {ReportKind::player, "", 1});
    // The score is the highest sum reached of growth and battles. Growth is back at 0 here, so the
    // win makes 50, which shows only if `first` was less. When the soldiers return, both parts
    // count and the sum is `first` + 50.
    EXPECT_EQ(land.points(anna), std::max<std::int64_t>(first, 50));
    EXPECT_EQ(grow(1000), first + 50);
    // Both defences are marked as won, and the title decides: a plundered city gives nothing, a
    // held one gives 30.
    land.fought(anna, {ReportKind::defense, "", 1, "", "Город ограблен: враг"});
    EXPECT_EQ(land.points(anna), first + 50);
    land.fought(anna, {ReportKind::defense, "", 1, "", "Оборона удержана: враг", 100, 100});
    EXPECT_EQ(land.points(anna), first + 80) << "blood does not count yet";
    const auto scout = [&] {
        // Tells the services directly, without a march of scouts.
        for (const auto& service : land.realm.services()) service->scouted(anna, boris, land.realm.now());
        land.wait(1);
        return land.view(anna).event->blood;
    };
    EXPECT_EQ(scout(), BloodPoints());

    EXPECT_EQ(land.view(anna).event->stage, 0);
    // The second stage begins after a day, and only from then on do losses and scouting count.
    land.wait(DAY_S);
    EXPECT_EQ(land.view(anna).event->stage, 1);
    const std::int64_t before = land.points(anna);
    // Too small to count: the next battle shows 3 and 9, without the 1 and 4 of this one.
    land.fought(anna, {ReportKind::field, "", 1, "", "", 1, 4, false});
    EXPECT_EQ(land.view(anna).event->blood, BloodPoints());
    land.fought(anna, {ReportKind::field, "", 1, "", "", 3, 9, false});
    EXPECT_EQ(land.view(anna).event->blood, (BloodPoints{3, 9, 0, 2}));
    // Scouting adds 20 to the 2 points of the battle.
    EXPECT_EQ(scout(), (BloodPoints{3, 9, 1, 22}));
    // Each `scout` also waits a second, so this try comes 1801 seconds after the one that counted,
    // and is too early. The next comes after 3601 and counts, so a refused try does not start the
    // pause anew.
    land.wait(1800);
    EXPECT_EQ(scout().scout, 1);
    land.wait(1799);
    EXPECT_EQ(scout().scout, 2);
    // 2 for the battle and 20 for each of the two scoutings that counted.
    EXPECT_EQ(land.points(anna), before + 42);
}

TEST(LiveEvents, soldiers_who_come_back_are_no_growth) {
    Season land;
    GameState& anna = land.settle("anna");
    // The end of the undead is the beginning of the tournament, from which growth is measured.
    const std::int64_t begins = land.view(anna).event->end;
    // Sends 1000 soldiers out of sight: 700 into a fort and 300 to the healers until `healed`.
    const auto part_with = [&](std::int64_t healed) {
        land.realm.home.kingdom.objects.put({.id = "af900", .kind = ObjectKind::afort});
        garrisons::put_in(land.realm, anna, "af900", {{Season::FOOT, 700}});
        anna.troops[Season::FOOT] -= 300;
        anna.heal_queue = {{land.realm.now(), healed}, {{Season::FOOT, 300}}};
        anna.touch();
        land.wait(1);
    };
    const auto points_when_all_are_back = [&] {
        garrisons::take_back(land.realm, anna, "af900");
        land.realm.play(anna.heal_queue.end + 1);
        return land.points(anna);
    };
    const auto grow = [&] {
        anna.troops[Season::FOOT] += 1000;
        anna.touch();
        land.wait(1);
        return land.points(anna);
    };
    // They are away when the tournament begins and come back during it, so a measure of the army
    // at home alone would take them for growth.
    part_with(begins + 100);
    land.realm.play(begins);
    EXPECT_EQ(points_when_all_are_back(), 0);
    const std::int64_t first = grow();
    EXPECT_GT(first, 0);

    // An older version measured without them, and under another name.
    part_with(land.realm.now() + 100);
    Service& events =
        **std::ranges::find(land.realm.services(), "events", [](const auto& each) { return each->key(); });
    std::string stored = events.stored().text;
    const std::string_view name = R"("power":{)";
    // `replace` throws if the name is not found, so the test also fails when the stored form
    // changes.
    stored.replace(stored.find(name), name.size(), R"("base":{)");
    ASSERT_FALSE(events.take(stored));
    events.begin();
    EXPECT_EQ(points_when_all_are_back(), first);
    // Another 1000 soldiers bring as much as the first 1000 did, and those who came back add
    // nothing.
    EXPECT_EQ(grow(), 2 * first);
}

TEST(Pass, gives_each_level_once_in_its_season) {
    Season land;
    GameState& anna = land.settle("anna");
    const auto claim = [&](int level) { return static_cast<bool>(action::season_claim(anna, level)); };
    // 39 levels at 25 points and 5 for the win make 980; the goblins, out of their time, add only
    // their 5.
    land.fought(anna, {ReportKind::camp, "undead_6", 39});
    land.fought(anna, {ReportKind::camp, "goblin_1", 1});
    ASSERT_EQ(land.view(anna).season->points, 985);
    EXPECT_FALSE(claim(0));
    EXPECT_FALSE(claim(10));
    // Three more wins at 5 each lift 985 to 1000, enough for level 10.
    for (int i = 0; i < 3; ++i) land.fought(anna, {ReportKind::market, "", 0});
    land.alerts.clear();
    EXPECT_TRUE(claim(10));
    EXPECT_FALSE(claim(10));
    // Levels may be claimed in any order, and `claimed` keeps the order of claiming.
    EXPECT_TRUE(claim(3));
    // One past the last of the 30 levels.
    EXPECT_FALSE(claim(31));
    EXPECT_EQ(
        land.alerts,
        (std::vector<std::string>{
            "anna: Пропуск, уровень 10: рамка аватара «Бронзовый венец», медали × 4, ускоритель 60 мин × 3",
            "anna: Пропуск, уровень 3: 600 мана"}));
    const PassView pass = *land.view(anna).season;
    EXPECT_EQ(pass.claimed, (std::vector{10, 3}));
    EXPECT_EQ(pass.levels.size(), 30U);

    land.realm.play(pass.end);
    const PassView next = *land.view(anna).season;
    EXPECT_EQ(next.number, pass.number + 1);
    EXPECT_EQ(next.points, 0);
    EXPECT_TRUE(next.claimed.empty());
    // The new season starts without points, so even the first level is out of reach.
    EXPECT_FALSE(claim(1));
}
