#include "server/war/war.h"

#include "battle/battle_sim.h"
#include "game/march/fight.h"
#include "game/save.h"
#include "kingdom/homes.h"
#include "server/object_texts.h"
#include "server/war/war_map.h"
#include "server/world_record.h"
#include "tests/server/neighbours.h"

namespace {

constexpr Troop FOOT = Neighbours::FOOT;
const std::int64_t WAR_ENDS = war::season_at(Stand::START).war_end;

/// Neighbours in the last hours of a war.
struct Front : Neighbours {
    War& war = *realm.service<War>();
    Camps& camps = *realm.service<Camps>();

    explicit Front(std::int64_t before_end = 7200) {
        realm.clock.freeze(static_cast<double>(WAR_ENDS - before_end));
        wait(1);
    }

    GameState& settle_at_front(const char* uid, Id alliance = {}) {
        GameState& player = settle(uid, alliance);
        const WarMoveAnswer moved = ask(player, request::war_move);
        EXPECT_TRUE(moved.ok && moved.camp == camps.of(player)) << moved.text;
        return player;
    }
    const MapObject& shrine(Id id) const { return *camps.shrine(id); }
    /// A march that reaches its target in a second.
    Id send_close(GameState& player, Id target, double soldiers) {
        player.troops[FOOT] += soldiers;
        const Id id = send(player, target, MarchKind::attack, 100);
        March& sent = march(player, id);
        sent.troops = {{FOOT, soldiers}};
        sent.arrive = realm.now() + 1;
        player.troops[FOOT] -= soldiers - 100;
        player.touch();
        return id;
    }
    std::int64_t points(Id uid) const { return camps.season.points.get(uid); }
    bool was_told(const std::string& text) const { return std::ranges::count(alerts, text) > 0; }
};

}  // namespace

TEST(War, moves_cities_there_and_home) {
    Front land;
    GameState& anna = land.settle("anna", "lions");
    GameState& ally = land.settle("boris", "lions");
    GameState& foe = land.settle("clara");
    const Id helper = land.send(ally, land.city_of(anna), MarchKind::reinforce, 100);
    land.arrive(ally, helper);
    const Id attack = land.send(foe, land.city_of(anna), MarchKind::attack, 100);
    anna.incoming.push_back({.id = "i1", .ai = "raider", .arrive = land.realm.now() + 9000});
    const Vec2 old = anna.home_pos();
    const Fog fog = anna.fog;

    const Reply moved = land.ask(anna, request::war_move);
    ASSERT_TRUE(moved.ok);
    EXPECT_EQ(moved.text, "Город перенесён на земли раздора, к лагерю «Тарвелия»");
    EXPECT_EQ(land.march(ally, helper).phase, MarchPhase::back);
    EXPECT_EQ(land.march(foe, attack).phase, MarchPhase::back);
    EXPECT_TRUE(land.was_told("boris: Правитель anna перенёс город, ваши войска возвращаются"));
    EXPECT_TRUE(land.was_told("clara: Цель переехала, отряд возвращается"));
    EXPECT_TRUE(anna.incoming.empty());
    EXPECT_EQ(land.realm.city("anna")->at(), anna.home_pos());
    EXPECT_EQ(anna.kingdom, &land.realm.war->kingdom);
    const MapObjects& home = land.realm.home.kingdom.objects;
    EXPECT_FALSE(home.find("p_anna"));
    EXPECT_FALSE(home_zone_ok(home, old + Vec2{1, 0})) << "nobody takes the place";
    std::string shown;
    for (const SharedText& piece : ObjectTexts(land.realm.home.kingdom).seen(foe.fog)) shown += *piece;
    EXPECT_EQ(shown.find("plot"), shown.npos);
    EXPECT_FALSE(land.ask(anna, request::war_move).ok);

    const Id out = land.send(anna, {}, MarchKind::move, 100, anna.home_pos() + Vec2{8, 0});
    EXPECT_EQ(land.ask(anna, request::war_home).text, "Сначала верните все отряды в город");
    ASSERT_TRUE(action::recall(anna, out));
    land.wait(600);
    ASSERT_TRUE(land.ask(anna, request::war_home).ok);
    EXPECT_EQ(anna.home_pos(), old);
    EXPECT_EQ(land.realm.city("anna")->at(), old);
    EXPECT_EQ(anna.fog, fog);
    EXPECT_FALSE(land.realm.war->kingdom.objects.find("p_anna"));
    EXPECT_TRUE(home.of(ObjectKind::plot).empty());
}

TEST(War, has_no_place_for_a_city_when_its_land_is_full) {
    Front land;
    GameState& anna = land.settle("anna", "lions");
    MapObjects& objects = land.realm.war->kingdom.objects;
    constexpr int APART = 12;  // nothing fits between them
    for (int x = 0; x < Kingdom::WAR_SIZE; x += APART)
        for (int y = 0; y < Kingdom::WAR_SIZE; y += APART) {
            MapObject city{.id = Id("p_" + std::to_string(objects.size())), .kind = ObjectKind::player};
            city.put_at({1.0 * x, 1.0 * y});
            objects.put(std::move(city));
        }
    const Vec2 home = anna.home_pos();
    EXPECT_EQ(land.ask(anna, request::war_move).text, "На землях раздора пока нет места — попробуйте позже");
    EXPECT_EQ(anna.map_id, MapName::home);
    EXPECT_EQ(land.realm.city("anna")->at(), home);
    EXPECT_TRUE(land.camps.season.camps.empty()) << "they can still swear to another camp";
}

TEST(War, lets_alliances_swear_in_turn) {
    Front land;
    const char* const camps[] = {"k1", "k2", "k3", "k1"};
    for (std::size_t i = 0; i < std::size(camps); ++i) {
        const std::string name(1, static_cast<char>('a' + i));
        GameState& player = land.settle_at_front(name.c_str(), Id("al" + name));
        EXPECT_EQ(land.war.camp_of(player), Id(camps[i]));
        EXPECT_EQ(player.war_camp, Id(camps[i]));
    }
    GameState& lonely = land.settle("e");
    EXPECT_EQ(land.war.camp_of(lonely), "k1"_id);
    lonely.alliance = "alb";
    lonely.touch();
    land.wait(1);
    EXPECT_EQ(lonely.war_camp, "k2"_id);
    EXPECT_EQ(lonely.war_buffs, land.camps.bonuses("k2")) << "also at home";
}

TEST(War, makes_land_for_a_city_once_at_each_camp) {
    Front land;
    GameState& anna = land.settle_at_front("anna");
    land.settle_at_front("boris", "lions");
    const MapObjects& objects = land.realm.war->kingdom.objects;
    const auto come_again = [&] {
        EXPECT_TRUE(land.ask(anna, request::war_home).ok);
        EXPECT_TRUE(land.ask(anna, request::war_move).ok);
    };
    const std::size_t before = objects.size();
    come_again();
    EXPECT_EQ(objects.size(), before) << "looking for more room in a full land makes everybody wait";
    anna.alliance = "bears";
    anna.touch();
    come_again();
    EXPECT_EQ(anna.war_camp, "k2"_id);
    EXPECT_GT(objects.size(), before) << "nobody has been there before";
}

TEST(War, gives_a_holy_place_once_to_those_who_fight_side_by_side) {
    Front land;
    GameState& anna = land.settle_at_front("anna", "lions");
    GameState& boris = land.settle_at_front("boris", "lions");
    const Id place = "w2";
    const MapObject before = land.shrine(place);
    ASSERT_NE(before.owner, "k1"_id);
    const Id first = land.send_close(anna, place, 60000);
    const Id second = land.send_close(boris, place, 50000);
    land.wait(2);
    ASSERT_EQ(land.march(anna, first).phase, MarchPhase::fight);
    ASSERT_EQ(land.march(boris, second).phase, MarchPhase::fight);
    const std::int64_t score = land.camps.season.alliance_points.get("lions");
    land.wait(300);
    EXPECT_EQ(land.shrine(place).owner, "k1"_id);
    EXPECT_EQ(land.shrine(place).holder_tag, "ЛЕВ");
    EXPECT_EQ(land.shrine(place).garrison, war::owners_guard(before.level)) << "nobody kills the new one";
    const std::int64_t killed = rules::troops_total(before.garrison);
    EXPECT_EQ(land.points("anna") + land.points("boris"), killed / 10 + 200 * before.level);
    EXPECT_GE(land.camps.season.alliance_points.get("lions"), score + 100 * before.level);
    EXPECT_LT(land.camps.season.alliance_points.get("lions"), score + 200 * before.level);
    EXPECT_TRUE(land.was_told("anna: Война королевств: [ЛЕВ] Правитель " +
                              std::string(land.points("anna") > 0 ? "anna" : "boris") + " взял «" +
                              before.name + "» — " + before.bonus_text));
    EXPECT_EQ(anna.war_buffs, before.bonus);
}

TEST(War, counts_the_fallen_of_overlapping_attacks_together) {
    Front land;
    GameState& anna = land.settle_at_front("anna");
    GameState& boris = land.settle_at_front("boris");
    const Id place = "w2";
    const std::int64_t before = rules::troops_total(land.shrine(place).garrison);
    land.send_close(anna, place, 500);
    land.send_close(boris, place, 500);
    land.wait(300);
    std::int64_t killed = 0;
    for (const char* const uid : {"anna", "boris"}) {
        const Report& report = land.told[uid];
        ASSERT_TRUE(report.battle);
        EXPECT_FALSE(report.win);
        EXPECT_EQ(report.extra.front(), "Святилище устояло");
        for (const TroopRow& troop : report.battle->troops_enemy) killed += troop.initial - troop.left;
    }
    EXPECT_GT(killed, 0);
    EXPECT_EQ(rules::troops_total(land.shrine(place).garrison), before - killed);
}

TEST(War, leaves_a_holy_place_to_those_who_came_while_others_fought) {
    Front land;
    GameState& anna = land.settle_at_front("anna", "lions");
    const Id place = "w2";
    land.send_close(anna, place, 60000);
    land.wait(2);
    land.realm.war->kingdom.objects.change(place, [](MapObject& shrine) {
        shrine.garrison[{TroopType::mage, 1}] += 700;
    });
    land.wait(300);
    EXPECT_TRUE(land.told["anna"].win);
    EXPECT_EQ(land.told["anna"].extra.front(), "Святилище устояло");
    EXPECT_NE(land.shrine(place).owner, "k1"_id);
    EXPECT_EQ(land.shrine(place).garrison, (Army{{{TroopType::mage, 1}, 700}}));
}

TEST(War, shares_a_garrisons_losses_among_its_donors) {
    Front land;
    GameState& anna = land.settle("anna", "lions");
    const Id place = "w2";
    EXPECT_EQ(land.ask(anna, request::war_reinforce, place, Army{{FOOT, 100}}).text,
              "Укреплять можно только святилище своего лагеря");
    land.realm.war->kingdom.objects.change(place, [](MapObject& shrine) {
        shrine.owner = "k1";
        shrine.garrison = {{FOOT, 3000}};
    });
    const Reply put_in = land.ask(anna, request::war_reinforce, place, Army{{FOOT, 1000}});
    EXPECT_EQ(put_in.text, "В гарнизоне «Святилище Ярости» +1000 бойцов");
    EXPECT_EQ(land.points("anna"), 20);
    const double at_home = anna.troops.get(FOOT);
    garrisons::hold(land.realm, place, land.shrine(place).garrison, {{FOOT, 1000}});
    const MapObject& shrine = land.shrine(place);
    EXPECT_EQ(shrine.donors.get("anna"), (Army{{FOOT, 250}}));
    const DonorLoss loss = shrine.donor_losses.get("anna");
    EXPECT_EQ(army_size(loss.light) + army_size(loss.lost), 750);
    EXPECT_EQ(anna.troops.get(FOOT), at_home + army_size(loss.light) + army_size(loss.back_city));
}

TEST(War, gives_points_for_holy_places_only_while_others_could_take_them) {
    Front land;
    land.realm.war->kingdom.objects.change("w2", [](MapObject& shrine) { shrine.owner = "k1"; });
    const auto score = [&] { return land.camps.season.score.get("k1"); };
    land.wait(60);
    const std::int64_t before = score();
    EXPECT_GT(before, 0);
    land.realm.outage = {land.realm.now() + 1, land.realm.now() + 601};
    land.wait(600);
    EXPECT_EQ(score(), before);
    land.wait(60);
    EXPECT_EQ(score(), before + land.shrine("w2").level);
}

TEST(War, lets_a_rally_storm_a_holy_place) {
    Front land;
    GameState& leader = land.settle_at_front("anna", "lions");
    GameState& member = land.settle_at_front("boris", "lions");
    const Id place = "w2";
    const MapObject before = land.shrine(place);
    const RallyAnswer rally = land.ask(leader, request::rally_start, place, OrNone<HeroId>(land.hero(leader)),
                                       Army{{FOOT, 1000}}, 300);
    ASSERT_TRUE(rally.ok) << rally.text;
    ASSERT_TRUE(
        land.ask(member, request::rally_join, rally.id, OrNone<HeroId>(land.hero(member)), Army{{FOOT, 1000}})
            .ok);
    land.march(member, member.marches[0].id).arrive = land.realm.now() + 1;
    member.touch();
    land.wait(301);
    March& army = land.march(leader, leader.marches[0].id);
    ASSERT_EQ(army.squads.size(), 2U);
    for (Squad& squad : army.squads) squad.troops = {{FOOT, 40000}};
    army.troops = {{FOOT, 80000}};
    land.realm.play(army.arrive);
    EXPECT_EQ(land.shrine(place).owner, "k1"_id);
    const std::int64_t killed = rules::troops_total(before.garrison);
    for (const char* const uid : {"anna", "boris"}) {
        EXPECT_EQ(land.told[uid].kind, ReportKind::shrine);
        EXPECT_EQ(land.told[uid].extra.at(1), "Святилище взято: " + before.bonus_text);
        EXPECT_EQ(land.points(uid), killed / 10 / 2 + 200 * before.level / 2);
    }
    EXPECT_EQ(land.camps.season.log.front().text,
              "[ЛЕВ] Правитель anna взял «Святилище Ярости» сбором (2 отряда)" +
                  std::string(before.owner == war::nobody() ? ", святилище было ничьим"
                                                            : " у королевства «Пепельный Предел»"));
    EXPECT_EQ(land.ask(leader, request::rally_start, place, OrNone<HeroId>(land.hero(leader, 1)),
                       Army{{FOOT, 100}}, 300)
                  .text,
              "Святилище вашего лагеря — его укрепляют из окна святилища");
}

TEST(War, is_fought_by_other_kingdoms_too) {
    Front land(DAY_S);
    const auto owners = [&land] {
        std::vector<Id> owners;
        for (const MapObject* const shrine : land.realm.war->kingdom.objects.of(ObjectKind::shrine))
            owners.push_back(shrine->owner);
        return owners;
    };
    const std::vector<Id> before = owners();
    EXPECT_TRUE(land.war.armies().empty());
    land.wait(1800);
    const std::vector<OtherMarch> marches = land.war.armies();
    ASSERT_EQ(marches.size(), 1U);
    EXPECT_EQ(marches[0].map, MapName::war);
    EXPECT_EQ(marches[0].name, "Пепельный Предел");
    EXPECT_GT(marches[0].path.size(), 1U);
    const RivalMarch& march = land.camps.season.marches.at(0);
    land.realm.play(march.arrive);
    EXPECT_TRUE(land.war.armies().empty());
    EXPECT_NE(owners(), before) << "it takes what nobody else defends";
}

TEST(War, ends_with_everybody_at_home_and_paid) {
    Front land;
    GameState& anna = land.settle_at_front("anna", "lions");
    GameState& boris = land.settle_at_front("boris", "lions");
    GameState& donor = land.settle("clara");
    GameState& idler = land.settle("dora", "lions");
    const Vec2 home = land.camps.season.homes.at("anna");
    land.realm.war->kingdom.objects.change("w2", [](MapObject& shrine) { shrine.owner = "k1"; });
    ASSERT_TRUE(land.ask(donor, request::war_reinforce, Id("w2"), Army{{FOOT, 49}}).ok);
    land.camps.score_alliance("lions", 1000);
    land.camps.score_player("anna", 500);
    land.camps.score("k1", 100000);

    const double soldiers = land.soldiers(boris);
    land.war.rivals_march_at(NEVER);
    land.realm.play(WAR_ENDS - 100);
    ASSERT_TRUE(land.ask(boris, request::rally_start, Id("w3"), OrNone<HeroId>(land.hero(boris)),
                         Army{{FOOT, 500}}, 3600)
                    .ok);
    const Id lost = land.send(anna, {}, MarchKind::move, 300, anna.home_pos() + Vec2{12, 0});
    ASSERT_FALSE(lost.empty());
    const int medals = anna.medals, idle_medals = idler.medals, donor_medals = donor.medals;
    land.realm.play(WAR_ENDS);

    for (const GameState* const player : {&anna, &boris}) {
        EXPECT_EQ(player->map_id, MapName::home);
        EXPECT_TRUE(player->marches.empty());
        EXPECT_EQ(land.realm.city(player->uid)->at(), player->home_pos());
        EXPECT_TRUE(player->war_buffs.empty());
    }
    EXPECT_EQ(anna.home_pos(), home);
    EXPECT_EQ(land.soldiers(anna), 1700) << "who is still out is lost";
    EXPECT_TRUE(land.was_told("anna: Война королевств окончена: 300 бойцов не вернулись в город и потеряны"));
    EXPECT_EQ(land.soldiers(boris), soldiers) << "who waits in his own city is not";
    EXPECT_EQ(donor.troops.get(FOOT), 2000);
    EXPECT_EQ(donor.medals, donor_medals) << "49 soldiers are no point";
    EXPECT_EQ(anna.medals, medals + 8 + 5 + 6);
    EXPECT_EQ(idler.medals, idle_medals + 5) << "the whole alliance is rewarded";
    EXPECT_EQ(land.camps.last.season, 4);
    EXPECT_EQ(land.camps.last.kingdoms[0].id, "k1"_id);
    EXPECT_EQ(land.camps.last.players[0].name, "Правитель anna");
    EXPECT_EQ(land.ask(anna, request::war_move).text, "Земли раздора открыты только во время войны");
    EXPECT_FALSE(land.war.view(anna).open);

    land.realm.clock.freeze(static_cast<double>(war::season_at(WAR_ENDS).end));
    land.wait(1);
    EXPECT_EQ(land.camps.season.number, 4);
    EXPECT_TRUE(land.camps.season.points.empty());
    EXPECT_EQ(land.war.view(anna).last.season, 4);
}

TEST(War, counts_nothing_between_two_wars) {
    Front land(120);
    land.wait(61);
    const WarSeason next = war::season_at(war::season_at(WAR_ENDS).end);
    for (const std::int64_t t : {WAR_ENDS, next.start, next.war_start}) {
        land.realm.clock.freeze(static_cast<double>(t - 1));
        land.wait(1);
    }
    std::int64_t levels = 0;
    for (const MapObject* const shrine : land.realm.war->kingdom.objects.of(ObjectKind::shrine))
        if (shrine->owner == "k2"_id) levels += shrine->level;
    EXPECT_GT(levels, 0);
    EXPECT_EQ(land.camps.season.score.get("k2"), levels) << "its first minute";
}

TEST(War, tells_each_player_what_is_his) {
    Front land;
    GameState& anna = land.settle_at_front("anna", "lions");
    GameState& boris = land.settle("boris");
    land.camps.score_player("anna", 30);
    land.camps.score_alliance("lions", 70);
    land.realm.war->kingdom.objects.change("w2", [](MapObject& shrine) { shrine.owner = "k1"; });
    ASSERT_TRUE(land.ask(boris, request::war_reinforce, Id("w2"), Army{{FOOT, 100}}).ok);

    LiveView live;
    for (const auto& service : land.realm.services()) service->show_season(anna, live);
    LiveView received;
    ASSERT_FALSE(json::parse(json::text(live, Form::wire), received, {.form = Form::wire}));
    const WarView& seen = *received.war;
    EXPECT_TRUE(seen.open);
    EXPECT_TRUE(seen.on_map);
    EXPECT_TRUE(seen.sworn);
    EXPECT_EQ(seen.pts, 30);
    EXPECT_EQ(seen.alliance_points, 70);
    EXPECT_TRUE(seen.alliances[0].me);
    EXPECT_TRUE(seen.top[0].me);
    EXPECT_EQ(seen.kingdoms.size(), 3U);
    EXPECT_EQ(seen.shrines.size(), 7U);
    EXPECT_EQ(seen.shrines[1].mine, 0);
    EXPECT_EQ(seen.shrines[1].donors[0].n, 100);
    EXPECT_EQ(seen.rewards.size(), 3U);

    const WarView other = land.war.view(boris);
    EXPECT_FALSE(other.on_map);
    EXPECT_FALSE(other.sworn);
    EXPECT_EQ(other.pts, 2);
    EXPECT_FALSE(other.top[0].me);
    EXPECT_TRUE(other.top[1].me);
    EXPECT_EQ(other.shrines[1].mine, 100);
    EXPECT_EQ(other.shrines[1].garrison, seen.shrines[1].garrison);
}

TEST(War, goes_on_from_what_was_stored) {
    Front one;
    GameState& anna = one.settle_at_front("anna", "lions");
    one.wait(1850);  // an army is on its way
    ASSERT_FALSE(one.camps.season.marches.empty());

    Front two;
    ASSERT_FALSE(read_world(two.realm, json::text(world_texts(one.realm), Form::store)));
    two.realm.spawn.next_id = one.realm.spawn.next_id;
    two.realm.clock.freeze(static_cast<double>(one.realm.now()));
    ASSERT_FALSE(two.realm.add("anna", state_text(anna, Form::store), "salt"));
    two.realm.begin();
    GameState& again = *two.realm.player("anna");
    EXPECT_EQ(again.kingdom, &two.realm.war->kingdom);
    EXPECT_EQ(again.war_camp, anna.war_camp);
    const std::int64_t arrive = one.camps.season.marches[0].arrive;
    for (Front* const land : {&one, &two}) land->realm.play(arrive);
    EXPECT_EQ(json::text(two.realm.war->kingdom.objects), json::text(one.realm.war->kingdom.objects));
    EXPECT_EQ(two.camps.season.log, one.camps.season.log);
}
