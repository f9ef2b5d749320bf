#include "server/social/social.h"

#include "content/game.h"
#include "game/city/troops.h"
#include "game/march/reports.h"
#include "game/season/events.h"
#include "tests/server/neighbours.h"
#include "tests/server/phone.h"

namespace {

struct Allies : Neighbours {
    std::vector<std::string> messages;

    Allies() {
        heard.push_back(realm.messaged.connect([this](Id uid, const std::string& message) {
            messages.push_back(std::string(uid.text()) + ' ' + message);
        }));
    }

    /// A player has won a battle, or lost it.
    void fought(GameState& player, ReportKind kind, const char* name, int level = 1, bool win = true) {
        Report report{.kind = kind,
                      .side = ReportSide::attack,
                      .time = realm.now(),
                      .win = win,
                      .target = name,
                      .target_id = "k900"};
        report.battle.emplace().enemy.level = level;
        rules::add_report(player, std::move(report));
        wait(1);
    }
    std::vector<AllianceSocialView::Gift> gifts(GameState& player) {
        return ask(player, request::alliance_life).gifts;
    }
    int unopened(const GameState& player) {
        AllianceView view;
        for (const auto& service : realm.services()) service->show(player, view);
        return view.gifts;
    }
};

}  // namespace

// The arena.

TEST(Social, a_duel_moves_both_ratings_and_is_remembered_by_both) {
    Allies land;
    GameState &anna = land.settle("anna"), &boris = land.settle("boris"), &clara = land.settle("clara");
    land.settle("daria");
    land.settle("elena");
    anna.heroes[land.hero(anna)].level = 30;

    ArenaView view = land.ask(anna, request::arena);
    ASSERT_EQ(view.opponents.size(), 3U);
    EXPECT_EQ(view.opponents[0].uid, boris.uid);
    EXPECT_EQ(view.opponents[0].defence.size(), 3U);
    EXPECT_EQ(view.tries, 5);
    EXPECT_EQ(view.defence.front(), land.hero(anna)) << "the highest leads";
    EXPECT_TRUE(view.top.empty());
    EXPECT_EQ(view.week_end, 1'800'230'400);

    EXPECT_EQ(land.ask(anna, request::arena_fight, anna.uid, {}).text, "Нет такого соперника");
    const DuelAnswer won = land.ask(anna, request::arena_fight, boris.uid, {land.hero(anna)});
    ASSERT_TRUE(won.win);
    EXPECT_EQ(won.text, "Победа! Рейтинг 1016 (+16)");
    EXPECT_EQ(won.opponent_rating, 984);
    EXPECT_EQ(won.replay->name_b, boris.pname);
    EXPECT_EQ(land.alerts.back(), "boris: Арена: Правитель anna прошёл вашу оборону (рейтинг -16)");

    // Both have the same replay, also when the kingdom comes back.
    Allies again;
    again.join("anna");
    GameState& boris_again = again.join("boris");
    again.take_over(land, "social");
    view = again.ask(boris_again, request::arena);
    ASSERT_EQ(view.history.size(), 1U);
    EXPECT_FALSE(view.history[0].win);
    EXPECT_FALSE(view.history[0].attack);
    EXPECT_EQ(view.history[0].delta, -16);
    EXPECT_EQ(view.history[0].versus, anna.pname);
    EXPECT_EQ(view.history[0].replay.text, json::text(*won.replay, Form::wire));
    EXPECT_EQ(view.top.size(), 2U);
    EXPECT_TRUE(view.top[1].me);

    for (int i = 0; i < 4; ++i) EXPECT_TRUE(land.ask(anna, request::arena_fight, clara.uid, {}).ok);
    EXPECT_EQ(land.ask(anna, request::arena_fight, clara.uid, {}).text,
              "Боёв на сегодня больше нет (5 из 5) — новые после 00:00 UTC");
    land.wait(land.ask(anna, request::arena).reset_in);
    EXPECT_EQ(land.ask(anna, request::arena).tries, 5);
}

TEST(Social, a_defence_has_one_to_three_own_heroes) {
    Allies land;
    GameState& anna = land.settle("anna");
    const std::vector<HeroId> all{land.hero(anna, 3), land.hero(anna, 2), land.hero(anna, 1),
                                  land.hero(anna)};
    const auto defend = [&](const std::vector<HeroId>& heroes) {
        return land.ask(anna, request::arena_def, heroes);
    };
    EXPECT_EQ(defend(all).text, "В обороне от одного до трёх героев");
    EXPECT_FALSE(defend({}).ok);
    const std::string first = data().hero(all[1])->name;
    EXPECT_EQ(defend({HeroId("nobody"), all[1], all[1]}).text,
              "Оборона арены: " + first.substr(0, first.find(' ')));
    EXPECT_EQ(land.ask(anna, request::arena).defence, (std::vector<HeroId>{all[1]}));
    anna.heroes.erase(all[1]);
    EXPECT_EQ(land.ask(anna, request::arena).defence.size(), 3U);
}

TEST(Social, the_arenas_week_ends_once_with_prizes_for_all_who_fought) {
    Allies land;
    std::vector<GameState*> players;
    for (const char* const uid : {"anna", "boris", "clara", "daria", "elena"})
        players.push_back(&land.settle(uid, "lions"));
    for (std::size_t i = 0; i < 4; ++i) {
        players[i]->heroes[land.hero(*players[i])].level = 40 - 10 * static_cast<int>(i);
        players[i]->medals = 0;
    }
    for (std::size_t i = 0; i < 3; ++i)
        EXPECT_TRUE(land.ask(*players[i], request::arena_fight, players[i + 1]->uid, {}).win);
    const ArenaView before = land.ask(*players[0], request::arena);
    const auto prizes = [&] {
        std::vector<std::int64_t> counts;
        for (const GameState* const player : players)
            counts.push_back(std::ranges::count(player->reports, ReportKind::arena, &Report::kind));
        return counts;
    };
    land.realm.play(before.week_end - 1);
    EXPECT_EQ(prizes(), (std::vector<std::int64_t>{0, 0, 0, 0, 0}));
    land.realm.play(before.week_end);
    EXPECT_EQ(prizes(), (std::vector<std::int64_t>{1, 1, 1, 1, 0})) << "the fourth has only been attacked";
    EXPECT_GE(players[0]->medals, 8) << "the tournament ends in the same second, and may give more";
    EXPECT_EQ(players[3]->medals, 0);
    const Report& report = land.told[players[0]->uid];
    EXPECT_EQ(report.title, "Арена, неделя 14: 1-е место");
    EXPECT_EQ(report.extra[0], "Рейтинг 1016. Награда: медали × 8, 8000 золото");
    EXPECT_EQ(land.ask(*players[0], request::arena).rating, 1008);
    ASSERT_EQ(land.gifts(*players[4]).size(), 3U);
    EXPECT_EQ(land.gifts(*players[4])[0].why, "1-е место на арене");
    land.realm.play(before.week_end + 7200);
    EXPECT_EQ(prizes()[0], 1);

    const std::int64_t next_end = before.week_end + 7 * DAY_S;
    land.realm.outage = {before.week_end, next_end + 1};
    land.realm.clock.freeze(static_cast<double>(next_end - 1));
    land.wait(1);
    EXPECT_EQ(land.ask(*players[0], request::arena).rating, 1008) << "nobody could fight in that week";
}

// Alliances.

TEST(Social, donations_raise_technologies_for_all_members) {
    Allies land;
    GameState &anna = land.settle("anna", "lions"), &boris = land.settle("boris", "lions");
    for (const Resource res : {Resource::food, Resource::wood}) anna.resources[res] = 50'000;
    const auto donate = [&](const char* technology) {
        return land.ask(anna, request::donate, Id(technology));
    };

    EXPECT_EQ(donate("build").text, "Вклад в «Общая стройка»: +100 очков, вам +10 очков альянса");
    EXPECT_EQ(land.ask(boris, request::recommend, Id("build")).text,
              "Рекомендовано: «Общая стройка» — вклады ×1,5");
    EXPECT_EQ(donate("build").text,
              "Вклад в «Общая стройка»: +150 очков, вам +10 очков альянса. «Общая стройка» — уровень 1!");
    EXPECT_EQ(boris.al_buffs, (Bonuses{{Bonus::build_speed, 0.02}}));
    EXPECT_EQ(land.messages.back(),
              "boris {\"t\":\"al_feed\",\"text\":\"Исследование «Общая стройка» достигло 1 "
              "уровня: стройка быстрее на 2%\",\"now\":" +
                  std::to_string(land.realm.now()) + "}");

    for (int i = 0; i < 18; ++i) EXPECT_TRUE(donate("craft").ok);
    land.wait(60);
    EXPECT_EQ(donate("craft").text, "Вклады на исходе: 20 подряд сделаны, следующий через 29:00");
    AllianceSocialView view = land.ask(anna, request::alliance_life);
    EXPECT_EQ(view.tokens, 0);
    EXPECT_EQ(view.pts, 200);
    EXPECT_EQ(view.technologies[0].pts, 50);
    EXPECT_EQ(view.technologies[0].need, 500);
    EXPECT_EQ(view.technologies[2].level, 3);
    EXPECT_EQ(view.technologies[2].next, "выработка ресурсов в городе +12%");
    land.wait(view.token_in - 1);
    EXPECT_FALSE(donate("craft").ok);
    land.wait(1);
    EXPECT_TRUE(donate("craft").ok);

    boris.alliance = {};
    boris.touch();
    land.wait(1);
    EXPECT_TRUE(boris.al_buffs.empty());

    const int medals = anna.medals;
    EXPECT_EQ(land.ask(anna, request::alliance_buy, Id("medal")).text, "Куплено: медали × 1");
    EXPECT_EQ(anna.medals, medals + 1);
    EXPECT_EQ(land.ask(anna, request::alliance_buy, Id("sp5")).text, "Нужно 20 очков альянса, у вас 10");
}

TEST(Social, great_victories_leave_a_chest_for_each_member_once) {
    Allies land;
    GameState &anna = land.settle("anna", "lions"), &boris = land.settle("boris", "lions");
    const struct {
        ReportKind kind;
        const char* name;
        int level;
        bool win;
        int gifts;
    } battles[] = {{ReportKind::camp, "Застава гоблинов", 2, true, 0},
                   {ReportKind::camp, "Застава гоблинов", 3, true, 1},
                   {ReportKind::camp, "Склеп Тьмы", 1, true, 2},
                   {ReportKind::boss, "Тролль", 0, false, 2},
                   {ReportKind::boss, "Тролль", 0, true, 3},
                   {ReportKind::shrine, "Святилище", 0, true, 4},
                   {ReportKind::roam, "Банда", 5, true, 4}};
    for (const auto& [kind, name, level, win, gifts] : battles) {
        land.fought(anna, kind, name, level, win);
        EXPECT_EQ(land.unopened(boris), gifts) << name << level;
    }
    // A rally beats its target for all members in the same second.
    Report report{.kind = ReportKind::boss,
                  .time = land.realm.now(),
                  .win = true,
                  .target = "Дракон",
                  .target_id = "k7"};
    rules::add_report(anna, report);
    rules::add_report(boris, report);
    land.wait(1);
    EXPECT_EQ(land.unopened(boris), 5);

    const std::string first = land.gifts(boris)[0].id;
    boris.resources[Resource::food] = 0;
    EXPECT_EQ(land.ask(boris, request::open_gift, first).text,
              "Сундук 1 ур.: 3000 еда, 3000 дерево, 500 золото");
    EXPECT_EQ(boris.resources.get(Resource::food), 3000);
    EXPECT_EQ(land.ask(boris, request::open_gift, first).text, "Уже открыт");
    EXPECT_EQ(land.unopened(boris), 4);
    EXPECT_EQ(land.unopened(anna), 5);

    Allies again;
    GameState& boris_again = again.settle("boris", "lions");
    again.take_over(land, "social");
    EXPECT_EQ(again.unopened(boris_again), 4);
    EXPECT_FALSE(again.ask(boris_again, request::open_gift, first).ok);

    land.wait(DAY_S);
    EXPECT_EQ(land.unopened(boris), 0);
    EXPECT_EQ(land.ask(boris, request::open_gift, first).text, "Подарка нет — истёк или открыт");
}

TEST(Social, members_hear_of_gifts_at_once) {
    OpenKingdom kingdom({}, let_players_meet);
    Phone phone(kingdom, "anna");
    GameState &anna = *kingdom.realm.player("anna"), &boris = kingdom.join("boris");
    kingdom.play(1);
    anna.alliance = boris.alliance = "lions";
    anna.touch();
    rules::add_report(boris, {.kind = ReportKind::boss, .win = true, .target = "Дракон"});
    kingdom.play(1);
    EXPECT_EQ(phone.next<FeedMessage>().text,
              "Подарок альянса от Правитель boris: бегемот: Дракон — сундук каждому участнику");
}

TEST(Social, chests_get_better_as_they_are_opened) {
    Allies land;
    GameState& anna = land.settle("anna", "lions");
    const auto win_and_open = [&] {
        land.fought(anna, ReportKind::boss, "Тролль");
        return land.ask(anna, request::open_gift, land.gifts(anna).back().id).text;
    };
    for (int i = 0; i < 9; ++i) win_and_open();
    EXPECT_EQ(win_and_open(),
              "Сундук 1 ур.: 3000 еда, 3000 дерево, 500 золото. Уровень подарков альянса — 2!");
    for (int i = 0; i < 20; ++i) win_and_open();
    EXPECT_EQ(win_and_open(), "Сундук 3 ур.: 9000 еда, 9000 дерево, 1500 золото, ускоритель 15 мин × 1");
    const AllianceSocialView view = land.ask(anna, request::alliance_life);
    EXPECT_EQ(view.gift_level, 3);
    EXPECT_EQ(view.gift_exp, 310);
    EXPECT_EQ(view.gift_next, 600);
    EXPECT_EQ(view.feed.size(), 8U);
}

/// He may have won them while he was in none.
TEST(Social, whoever_joins_brings_gifts_for_his_victories) {
    Allies land;
    GameState &anna = land.settle("anna"), &boris = land.settle("boris", "lions");
    land.fought(anna, ReportKind::boss, "Тролль");
    for (Report& report : anna.reports) rules::keep_as_text(report);
    anna.alliance = "lions";
    anna.touch();
    land.wait(1);
    ASSERT_EQ(land.gifts(boris).size(), 1U);
    EXPECT_EQ(land.gifts(boris)[0].why, "бегемот: Тролль");
    anna.alliance = {};
    anna.touch();
    land.wait(1);
    anna.alliance = "lions";
    anna.touch();
    land.wait(1);
    EXPECT_EQ(land.gifts(boris).size(), 1U);
}

TEST(Social, older_kingdoms_are_read) {
    Allies land;
    GameState &anna = land.settle("anna", "lions"), &boris = land.settle("boris", "lions");
    const std::string gift =
        R"({"id":"g1_0","why":"х","who":"у","t":1800000000,"until":1800080000,"lv":2,"opened":["anna"]})";
    const std::string stored =
        R"({"arena":{"anna":{"rating":1120.5,"def":[],"day":0,"w":1,"hist":[{"t":1,"vs":"Борис",)"
        R"("win":true,"delta":16,"rating":1016,"attack":true,"replay":{"ga":[],"gb":[],"frames":[],"win":true}}]}},)"
        R"("week":13,"tz":"utc","al":{"lions":{"tech":{"roads":{"lv":2,"pts":10}},"gifts":[)" +
        gift + "," + gift + "]}}}";
    for (const auto& service : land.realm.services())
        if (service->key() == "social") {
            const auto fault = service->take(stored);
            ASSERT_FALSE(fault) << fault->text();
            service->begin();
        }
    const ArenaView view = land.ask(anna, request::arena);
    EXPECT_EQ(view.rating, 1120);
    ASSERT_EQ(view.history.size(), 1U);
    ArenaReplay replay;
    EXPECT_FALSE(view.history[0].replay.read(replay));
    EXPECT_TRUE(replay.win);
    EXPECT_EQ(land.unopened(anna), 0);
    EXPECT_EQ(land.unopened(boris), 2);
    EXPECT_NE(land.gifts(boris)[0].id, land.gifts(boris)[1].id);
    boris.touch();
    land.wait(1);
    EXPECT_EQ(boris.al_buffs, (Bonuses{{Bonus::march_speed, 0.04}}));
}
