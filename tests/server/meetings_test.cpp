#include "server/services/meetings.h"

#include "content/game.h"
#include "game/city/troops.h"
#include "game/defence/wall_fight.h"
#include "game/march/fight.h"
#include "game/march/position.h"
#include "game/march/reports.h"
#include "game/save.h"
#include "server/services/rallies.h"
#include "tests/server/neighbours.h"

namespace {

constexpr Troop FOOT = Neighbours::FOOT;

}  // namespace

TEST(Meetings, an_embassy_takes_in_only_whom_it_has_room_for) {
    Neighbours land;
    GameState& host = land.settle("anna", "lions");
    GameState& early = land.settle("boris", "lions");
    GameState& late = land.settle("clara", "lions");
    const Id first = land.send(early, land.city_of(host), MarchKind::reinforce, 800);
    EXPECT_EQ(land.realm.reinforce_room("anna"), 200) << "who is on his way has his place";
    // Somebody whom an older server let go all the same.
    const Id second = land.send(late, land.city_of(host), MarchKind::reinforce, 200);
    land.march(late, second).troops = {{FOOT, 300}};
    land.march(late, second).arrive = land.march(early, first).arrive + 5;
    late.touch();
    land.arrive(late, second);
    EXPECT_EQ(land.march(early, first).phase, MarchPhase::garrison);
    EXPECT_EQ(land.march(late, second).phase, MarchPhase::back);
    ASSERT_EQ(host.reinf_in.size(), 1U);
    EXPECT_EQ(host.reinf_in[0].uid, "boris"_id);
    EXPECT_EQ(land.realm.city("anna")->reinforcements, 1);
    EXPECT_EQ(land.alerts.back(), "clara: Посольство Правитель anna заполнено — отряд возвращается");

    host.alliance = "wolves";
    host.touch();
    land.wait(1);
    EXPECT_EQ(land.march(early, first).phase, MarchPhase::back) << "he is no ally any more";
    EXPECT_TRUE(host.reinf_in.empty());
}

TEST(Meetings, a_city_is_taken_once_by_those_who_reach_it_together) {
    Neighbours land;
    GameState& host = land.settle("anna", "lions");
    GameState& helper = land.settle("boris", "lions");
    host.troops = {{FOOT, 100}};
    land.arrive(helper, land.send(helper, land.city_of(host), MarchKind::reinforce, 100));
    const std::int64_t t = land.realm.now() + 600;
    for (const char* const uid : {"clara", "daria", "elena"}) {
        GameState& attacker = land.settle(uid);
        const Id army = land.send(attacker, land.city_of(host), MarchKind::attack, 1500);
        land.march(attacker, army).arrive = t;
        attacker.touch();
    }
    land.alerts.clear();
    land.realm.play(t);
    EXPECT_EQ(land.told["clara"].title, "Победа: город Правитель anna");
    EXPECT_GT(land.told["boris"].hold_until, t) << "whoever helped sees the fight before he reads its end";
    EXPECT_EQ(land.told["daria"].title, "Щит: Правитель anna");
    EXPECT_EQ(land.told["elena"].title, "Щит: Правитель anna");
    EXPECT_EQ(std::ranges::count(host.reports, ReportKind::defense, &Report::kind), 1);
    EXPECT_EQ(
        std::ranges::count_if(land.alerts, [](const auto& text) { return text.starts_with("anna: На"); }), 1);
}

TEST(Meetings, a_market_loses_no_sack_to_rounding) {
    Neighbours land;
    GameState& anna = land.settle("anna", "lions");
    GameState& boris = land.settle("boris", "lions");
    anna.resources[Resource::food] = 1000;
    const double before = boris.resources.get(Resource::food);
    const Reply sent = land.ask(anna, request::send_res, Id("boris"), Resources{{Resource::food, 600.5}});
    ASSERT_TRUE(sent.ok) << sent.text;
    EXPECT_EQ(sent.text, "Повозка идёт к Правитель boris: 489 еда (налог 18,5%)");
    EXPECT_EQ(anna.resources.get(Resource::food), 400);
    land.arrive(anna, anna.marches.back().id);
    EXPECT_EQ(boris.resources.get(Resource::food), before + 489);
    EXPECT_TRUE(anna.marches.back().cargo.empty());
    EXPECT_FALSE(land.ask(anna, request::send_res, Id("anna"), Resources{{Resource::food, 10}}).ok);
}

TEST(Meetings, a_city_moves_when_its_wall_has_fallen) {
    Neighbours land;
    GameState& anna = land.settle("anna");
    GameState& ally = land.settle("boris", "lions");
    GameState& owner = land.settle("clara", "lions");
    const Id helper = land.send(ally, land.city_of(owner), MarchKind::reinforce, 100);
    land.arrive(ally, helper);
    anna.troops = {{FOOT, 5000}};
    owner.troops.clear();
    const Id attack = land.send(anna, land.city_of(owner), MarchKind::attack, 2000);
    land.arrive(anna, attack);
    EXPECT_TRUE(anna.reports.front().win);
    EXPECT_EQ(owner.reports.front().kind, ReportKind::defense);
    ASSERT_FALSE(owner.wall_s.empty());

    owner.wall_s.durability = 1;
    owner.touch();
    const Vec2 old = owner.home_pos();
    land.wait(120);
    EXPECT_TRUE(owner.wall_s.empty());
    EXPECT_GE(owner.home_pos().distance(anna.home_pos()), data().game.wall.relocate_far);
    EXPECT_NE(owner.home_pos(), old);
    EXPECT_EQ(land.realm.city("clara")->at(), owner.home_pos());
    EXPECT_EQ(owner.reports.front().kind, ReportKind::relocate);
    EXPECT_FALSE(owner.shield_until <= land.realm.now());
    for (const March& march : ally.marches) EXPECT_NE(march.phase, MarchPhase::garrison);
}

TEST(Meetings, an_allys_help_ends_no_work_before_now) {
    Neighbours land;
    GameState& owner = land.settle("anna", "lions");
    GameState& ally = land.settle("boris", "lions");
    const std::int64_t now = owner.now();
    owner.buildings["farm"] = 9;
    owner.build_queue = {{{now - 2 * DAY_S, now + 10}, "farm", 10, true}};
    EXPECT_EQ(land.ask(ally, request::help_all).n, 1);
    EXPECT_EQ(owner.buildings.get("farm"), 10);
    EXPECT_EQ(owner.collected_at.get("farm"), now) << "the new farm pays for hours in which it did not stand";
}

TEST(Meetings, only_the_last_word_on_an_alliance_counts) {
    Neighbours land;
    GameState& anna = land.settle("anna");
    Moment answer;
    land.realm.ask_alliance = [&answer](Id,
                                        std::string alliance) -> Task<std::optional<Realm::AllianceName>> {
        co_await answer.next();
        if (alliance == "unknown") co_return std::nullopt;
        co_return Realm::AllianceName{"Львы", "ЛЕВ"};
    };
    const auto join = [&](const std::string& alliance) {
        const std::string text = request::set_alliance.arguments_text({alliance});
        return land.answers.find("set_alliance", text)->run(anna, text);
    };
    auto first = join("lions");
    auto second = join("");
    EXPECT_TRUE(second.done());
    answer.come();
    ASSERT_TRUE(first.done());
    EXPECT_FALSE(request::set_alliance.answer(*first.take()).ok);
    EXPECT_TRUE(anna.alliance.empty());

    const int gems = anna.gems;
    auto third = join("lions");
    answer.come();
    EXPECT_EQ(request::set_alliance.answer(*third.take()).text,
              "Альянс [ЛЕВ] Львы · за первое вступление 200 самоцветов");
    EXPECT_EQ(anna.alliance, "lions"_id);
    EXPECT_EQ(anna.gems, gems + 200);
    auto fourth = join("unknown");
    answer.come();
    EXPECT_EQ(request::set_alliance.answer(*fourth.take()).text, "Nakama: вы не в этом альянсе");
    EXPECT_EQ(anna.alliance, "lions"_id);
}

TEST(Meetings, while_nobody_knows_the_alliances_only_the_last_question_goes_on) {
    Neighbours land;
    GameState& anna = land.settle("anna");
    Moment answer;
    std::vector<std::string> asked;
    bool is_known = false;
    land.realm.ask_alliance = [&](Id, std::string alliance) -> Task<std::optional<Realm::AllianceName>> {
        asked.push_back(alliance);
        co_await answer.next();
        co_return Realm::AllianceName{"Львы", "ЛЕВ", is_known};
    };
    std::vector<Task<std::optional<json::Raw>>> questions;
    const auto join = [&](const std::string& alliance) {
        const std::string text = request::set_alliance.arguments_text({alliance});
        questions.push_back(land.answers.find("set_alliance", text)->run(anna, text));
    };
    const auto asked_again = [&] {
        asked.clear();
        answer.come();
        return asked;
    };
    for (int i = 0; i < 20; ++i) join("bears" + std::to_string(i));
    join("lions");
    EXPECT_EQ(asked_again(), std::vector<std::string>{"lions"});
    EXPECT_EQ(std::ranges::count_if(questions, [](const auto& each) { return each.done(); }), 20);
    is_known = true;
    EXPECT_TRUE(asked_again().empty());
    EXPECT_EQ(anna.alliance, "lions"_id);

    is_known = false;
    join("bears");
    join("");
    join(std::string(100'000, 'x'));  // no id is so long
    EXPECT_TRUE(asked_again().empty());
    EXPECT_TRUE(anna.alliance.empty());
}

TEST(Meetings, a_rally_takes_only_those_who_are_there) {
    Neighbours land;
    GameState& leader = land.settle("anna", "lions");
    GameState& member = land.settle("boris", "lions");
    GameState& gone = land.settle("clara", "lions");
    land.put_fort("wolves", leader);

    const int wait = data().game.kingdom.rally_wait_s.back();
    ASSERT_TRUE(land.ask(leader, request::rally_start, Id("af900"), OrNone<HeroId>(land.hero(leader)),
                         Army{{FOOT, 1000}}, wait)
                    .ok);
    AllianceView view;
    for (const auto& service : land.realm.services()) service->show(member, view);
    ASSERT_EQ(view.rallies.size(), 1U);
    for (GameState* const player : {&member, &gone}) {
        const Reply joined = land.ask(*player, request::rally_join, view.rallies[0].id,
                                      OrNone<HeroId>(land.hero(*player)), Army{{FOOT, 500}});
        ASSERT_TRUE(joined.ok) << joined.text;
        land.march(*player, player->marches[0].id).arrive = land.realm.now() + 10;
        player->touch();
    }
    land.wait(20);
    EXPECT_EQ(member.marches[0].phase, MarchPhase::idle);
    ASSERT_TRUE(action::redirect(gone, gone.marches[0].id, MarchTarget(), MarchKind::move,
                                 OrderPoint(gone.home_pos() + Vec2{6, 0})));

    land.realm.play(view.rallies[0].launch_at);
    ASSERT_EQ(leader.marches[0].kind, MarchKind::rally_go);
    EXPECT_EQ(leader.marches[0].squads.size(), 2U);
    EXPECT_EQ(rules::troops_total(leader.marches[0].troops), 1500);
    EXPECT_EQ(leader.marches[0].initial, 1000) << "the others go home to their own cities";
    EXPECT_EQ(member.marches[0].phase, MarchPhase::rally);
    EXPECT_EQ(gone.marches[0].phase, MarchPhase::idle) << "he keeps his orders";

    const double before = land.soldiers(leader) + land.soldiers(member) - 500;
    land.arrive(leader, leader.marches[0].id);
    double dead = 0;
    for (const GameState* const player : {&leader, &member}) {
        const Report& report = land.told[player->uid];
        ASSERT_EQ(report.kind, ReportKind::afort);
        EXPECT_EQ(report.battle->rally_table.size(), 2U);
        EXPECT_EQ(report.battle->replay.groups_a.size(), 1U) << "they stand as one army";
        EXPECT_EQ(player->marches[0].phase, MarchPhase::back);
        dead += army_size(report.dead_rule) + army_size(report.dead_no_bed);
    }
    EXPECT_EQ(land.soldiers(leader) + land.soldiers(member) + dead, before);

    const Reply again = land.ask(gone, request::rally_start, Id("af900"), OrNone<HeroId>(land.hero(gone, 1)),
                                 Army{{FOOT, 100}}, -5);
    EXPECT_EQ(again.text, "Сбор объявлен: выход через 10:00") << "nobody offers to wait less than no time";
}

TEST(Meetings, a_rally_tells_how_it_ends_when_its_fight_is_over) {
    Neighbours land;
    GameState& leader = land.settle("anna", "lions");
    MapObjects& objects = land.realm.home.kingdom.objects;
    MapObject troll = *objects.of(ObjectKind::boss).front();
    troll.id = "b900";
    troll.put_at(leader.home_pos() + Vec2{9, 0});
    objects.put(std::move(troll));
    const int wait = data().game.kingdom.rally_wait_s.front();
    const Reply started = land.ask(leader, request::rally_start, Id("b900"),
                                   OrNone<HeroId>(land.hero(leader)), Army{{FOOT, 1000}}, wait);
    ASSERT_TRUE(started.ok) << started.text;
    land.wait(wait);
    land.arrive(leader, leader.marches[0].id);
    const std::int64_t over_at = land.realm.service<Rallies>()->all().front().over_at;
    ASSERT_GT(over_at, land.realm.now());

    // The kingdom stops and comes back meanwhile.
    Neighbours back;
    back.take_over(land, "rallies");
    back.realm.play(over_at - 1);
    EXPECT_EQ(back.alerts, std::vector<std::string>());
    for (Neighbours* const each : {&land, &back}) {
        each->alerts.clear();
        each->realm.play(over_at + 1);
        ASSERT_EQ(each->alerts.size(), 1U);
        EXPECT_TRUE(each->alerts[0].starts_with("anna: Сбор отбит: ")) << each->alerts[0];
    }
}

TEST(Meetings, a_garrison_reads_how_it_fared_when_the_fight_is_over) {
    Neighbours land;
    GameState& host = land.settle("anna", "lions");
    GameState& leader = land.settle("boris", "wolves");
    land.put_fort("lions", leader);
    ASSERT_TRUE(land.ask(host, request::fort_reinforce, Id("af900"), Army{{FOOT, 1000}}).ok);
    Alert call;
    const Connection heard = land.realm.alerted.connect([&call](const Alert& alert) {
        if (alert.text.starts_with("Альянс: На крепость объявлен сбор")) call = alert;
    });
    const int wait = data().game.kingdom.rally_wait_s.front();
    ASSERT_TRUE(land.ask(leader, request::rally_start, Id("af900"), OrNone<HeroId>(land.hero(leader)),
                         Army{{FOOT, 1000}}, wait)
                    .ok);
    land.wait(wait);
    EXPECT_EQ(call.uid, host.uid);
    EXPECT_GT(call.until, land.realm.now()) << "a garrison can still be strengthened";
    land.arrive(leader, leader.marches[0].id);
    const Report& report = land.told["anna"];
    ASSERT_EQ(report.kind, ReportKind::garrison);
    EXPECT_EQ(report.hold_until, land.realm.service<Rallies>()->all().front().over_at);
    EXPECT_LE(call.until, report.hold_until) << "whoever comes later reads how it ended";
    EXPECT_TRUE(rules::report_held(report, host.sys_time()));
    EXPECT_FALSE(rules::wall_fight_now(host)) << "his city is at peace";
}

TEST(Meetings, whoever_leaves_a_battle_in_the_field_and_joins_again_counts_once) {
    Neighbours land;
    GameState& attacker = land.settle("anna", "lions");
    GameState& helper = land.settle("boris", "lions");
    GameState& attacked = land.settle("clara");
    const Vec2 place = attacked.home_pos() + Vec2{7, 0};
    const Id prey = land.send(attacked, {}, MarchKind::move, 1500, place);
    land.arrive(attacked, prey);
    const MarchTarget target("clara", prey);
    const Id own = land.send(attacker, target, MarchKind::attack, 1500);
    land.arrive(attacker, own);
    ASSERT_EQ(land.march(attacker, own).phase, MarchPhase::fight);
    ASSERT_EQ(land.march(attacked, prey).phase, MarchPhase::fight);
    const auto joins = [&](Id march) {
        land.march(helper, march).path = {place, place};
        land.march(helper, march).arrive = land.realm.now() + 1;
        helper.touch();
        land.wait(1);
        EXPECT_EQ(land.march(helper, march).phase, MarchPhase::fight_join);
    };
    const Id help = land.send(helper, target, MarchKind::attack, 500);
    joins(help);
    land.wait(2);
    ASSERT_TRUE(action::recall(helper, help));
    ASSERT_EQ(land.march(helper, help).phase, MarchPhase::back);
    const double left = army_size(land.march(helper, help).troops);
    ASSERT_TRUE(action::redirect(helper, help, target, MarchKind::attack, OrderPoint()));
    joins(help);

    // Both leaders see the same battle, each from his side.
    BattleState seen = land.march(attacked, prey).fight->state;
    mirror(seen);
    EXPECT_EQ(json::text(seen, Form::store), json::text(land.march(attacker, own).fight->state, Form::store));
    const std::int64_t end = land.march(attacker, own).fight->end;
    land.realm.play(end);
    for (const GameState* const player : {&attacker, &helper, &attacked}) {
        ASSERT_FALSE(player->reports.empty());
        EXPECT_EQ(player->reports[0].kind, ReportKind::field);
        EXPECT_EQ(player->reports[0].time, end);
    }
    const Report& report = helper.reports[0];
    EXPECT_EQ(army_size(land.march(helper, help).troops) + army_size(report.lost), left);
}

/// Tables change, and a battle of last week may make no sense any more.
TEST(Meetings, whoever_fought_in_a_battle_that_is_lost_comes_home) {
    Neighbours land;
    GameState& attacker = land.settle("anna", "lions");
    GameState& attacked = land.settle("clara");
    const Id prey = land.send(attacked, {}, MarchKind::move, 1500, attacked.home_pos() + Vec2{7, 0});
    land.arrive(attacked, prey);
    const Id own = land.send(attacker, MarchTarget("clara", prey), MarchKind::attack, 1500);
    land.arrive(attacker, own);
    ASSERT_EQ(land.march(attacked, prey).phase, MarchPhase::fight);

    land.march(attacker, own).fight.reset();
    Neighbours again;
    for (GameState* const player : {&attacker, &attacked}) {
        MapObject city = *land.realm.city(player->uid);
        again.realm.home.kingdom.objects.put(std::move(city));
        ASSERT_FALSE(again.realm.add(player->uid, state_text(*player, Form::store), "salt"));
    }
    again.realm.clock.freeze(static_cast<double>(land.realm.now()));
    for (const auto& service : again.realm.services()) service->begin();
    again.wait(600);
    for (const char* const uid : {"anna", "clara"}) {
        EXPECT_TRUE(again.realm.player(uid)->marches.empty()) << uid;
        EXPECT_EQ(again.realm.player(uid)->troops.get(FOOT), 2000) << uid;
    }
}
