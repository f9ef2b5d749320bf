#include <gtest/gtest.h>

#include "game/march/fight.h"
#include "game/march/gathering.h"
#include "game/march/refusals.h"
#include "game/march/routes.h"
#include "game/march/targets.h"
#include "meadow.h"

namespace {

void hold_400(MapObject& node) { node.sub = "food", node.level = 1, node.left = 400; }

}  // namespace

TEST(Marches, gather_what_they_can_carry_and_bring_it_home) {
    Meadow meadow;
    GameState& state = meadow.state;
    const Id node = meadow.put(ObjectKind::node, meadow.beside_home(20, 0), [](MapObject& object) {
        object.sub = "wood", object.level = 1, object.left = 5000;
    });
    const Id id = meadow.send(node, MarchKind::gather);
    EXPECT_EQ(state.troops.get(Meadow::FOOT), 700);
    const auto refusal = [&] { return rules::redirect_block(state, id, node, MarchKind::gather, {}); };
    meadow.march(id).cargo[Resource::food] = 1200;
    EXPECT_NE(refusal(), "") << "it would come home with nothing new";
    meadow.march(id).cargo[Resource::food] = 800;
    EXPECT_EQ(refusal(), "");
    meadow.arrive(id);
    const March& march = meadow.march(id);
    EXPECT_EQ(march.phase, MarchPhase::work);
    EXPECT_EQ(march.gather->amount, 400) << "300 infantry carry 1200, 800 of which they have";
    EXPECT_EQ(march.work_end - march.work_start, 600);
    meadow.play(600);
    EXPECT_EQ(march.phase, MarchPhase::back);
    EXPECT_EQ(meadow.object(node).left, 4600);

    const double wood = state.resources.get(Resource::wood);
    meadow.news();
    meadow.play(3600);
    EXPECT_TRUE(state.marches.empty());
    EXPECT_EQ(state.resources.get(Resource::wood), wood + 400);
    EXPECT_EQ(state.troops.get(Meadow::FOOT), 1000);
    EXPECT_EQ(meadow.news(), std::vector<std::string>{"Отряд вернулся с добычей: 800 еда, 400 дерево"});
}

TEST(Marches, keep_what_they_have_when_called_away) {
    struct Case {
        const char* name;
        std::function<bool(Meadow&, Id)> order;
        MarchPhase phase;
    };
    const Case cases[] = {
        {"recall", [](Meadow& f, Id id) { return bool(action::recall(f.state, id)); }, MarchPhase::back},
        {"halt", [](Meadow& f, Id id) { return bool(action::halt(f.state, id)); }, MarchPhase::idle},
        {"on",
         [](Meadow& f, Id id) {
             return bool(action::redirect(f.state, id, MarchTarget(), MarchKind::move, f.beside_home(25, 0)));
         },
         MarchPhase::out},
        {"home",
         [](Meadow& f, Id id) {
             return bool(action::redirect(f.state, id, MarchTarget(), MarchKind::move, f.beside_home(1, 1)));
         },
         MarchPhase::back},
    };
    for (const Case& it : cases) {
        Meadow meadow;
        const Id node = meadow.put(ObjectKind::node, meadow.beside_home(20, 0), hold_400);
        const Id id = meadow.send(node, MarchKind::gather);
        meadow.arrive(id);
        meadow.play(300);
        EXPECT_EQ(rules::gathering_now(meadow.state, Resource::food), 200) << it.name;
        ASSERT_TRUE(it.order(meadow, id)) << it.name;
        EXPECT_EQ(meadow.march(id).phase, it.phase) << it.name;
        EXPECT_EQ(meadow.march(id).cargo.get(Resource::food), 200) << it.name;
        EXPECT_EQ(meadow.object(node).left, 200) << it.name;
    }
}

TEST(Marches, go_on_gathering_after_a_battle) {
    Meadow meadow;
    const Id node = meadow.put(ObjectKind::node, meadow.beside_home(20, 0), [](MapObject& object) {
        object.sub = "food", object.level = 1, object.left = 5000;
    });
    const Id id = meadow.send(node, MarchKind::gather);
    meadow.arrive(id);
    const std::int64_t begun = meadow.state.now();
    ASSERT_EQ(meadow.march(id).gather->amount, 1200);
    ASSERT_EQ(meadow.march(id).work_end - begun, 1800);
    rules::pause_gather(meadow.state, meadow.march(id), begun + 600);
    meadow.march(id).phase = MarchPhase::idle;
    EXPECT_EQ(meadow.object(node).left, 4600);
    meadow.march(id).troops = {{Meadow::FOOT, 225}};  // who carry 900
    ASSERT_TRUE(rules::resume_gather(meadow.state, id, begun + 660));
    EXPECT_EQ(meadow.march(id).gather->amount, 500);
    EXPECT_EQ(meadow.march(id).work_end, begun + 660 + 750);
    EXPECT_FALSE(rules::resume_gather(meadow.state, id, begun + 700)) << "nothing interrupts it";
}

TEST(Marches, only_armies_stand_in_the_field) {
    Meadow meadow;
    const Id id = meadow.send(MarchTarget(), MarchKind::move, 300, meadow.beside_home(20, 0));
    for (const MarchKind kind : {MarchKind::cart, MarchKind::scout}) {
        meadow.march(id).kind = kind;
        EXPECT_FALSE(action::halt(meadow.state, id));
        EXPECT_EQ(meadow.march(id).phase, MarchPhase::out);
    }
}

TEST(Marches, what_is_empty_comes_back_in_its_time) {
    Meadow meadow;
    const Id node = meadow.put(ObjectKind::node, meadow.beside_home(20, 0), hold_400);
    const Id id = meadow.send(node, MarchKind::gather);
    meadow.arrive(id);
    meadow.play(600);
    EXPECT_FALSE(rules::obj_alive(meadow.object(node)));
    EXPECT_EQ(
        action::send_march(meadow.state, node, Army{{Meadow::FOOT, 5}}, OrNone<HeroId>(), MarchKind::gather)
            .text,
        "Нужен командир");
    meadow.play(3 * 3600 - 1);
    EXPECT_FALSE(rules::obj_alive(meadow.object(node)));
    meadow.wait(1);
    meadow.state.last_seen = meadow.state.now();  // the game is saved just before that second is played
    rules::tick(meadow.state);
    EXPECT_EQ(meadow.object(node).left, data().game.resource_node.levels.at(1).capacity);
}

TEST(Marches, each_refusal_has_its_reason) {
    Meadow meadow;
    GameState& state = meadow.state;
    state.uid = "me", state.alliance = "ours";
    const auto city = [&](const char* uid, const char* alliance, std::int64_t shield = 0) {
        return meadow.put(ObjectKind::player, meadow.beside_home(30, 0), [&](MapObject& object) {
            object.uid = uid, object.alliance = alliance, object.shield_until = shield;
        });
    };
    const auto held_by = [&](ObjectKind kind, const char* alliance, const char* sub = "") {
        return meadow.put(kind, meadow.beside_home(0, 30),
                          [&](MapObject& object) { object.alliance = alliance, object.sub = sub; });
    };
    struct Case {
        Id target;
        const char* to_send;      ///< why no new march goes there,
        const char* to_redirect;  ///< and none that is out
    };
    const Case cases[] = {
        {city("you", "theirs"), "", ""},
        {city("me", "ours"), "Это ваш город", "Это ваш город"},
        {city("ally", "ours"), "Это союзник", "Это союзник"},
        {city("you", "theirs", state.now() + 5), "У города щит", "У города щит"},
        {held_by(ObjectKind::flag, "ours"), "Это флаг вашего альянса", "Это флаг вашего альянса"},
        {held_by(ObjectKind::flag, "theirs"), "", ""},
        {held_by(ObjectKind::afort, "theirs"), "Крепость альянса берут только сбором — «Сбор альянса»",
         "Крепость альянса берут только сбором — «Сбор альянса»"},
        {held_by(ObjectKind::gate, "theirs", "pass1"), "Проход берут только сбором альянса — «Сбор альянса»",
         "Проход берут только сбором альянса из города"},
        {held_by(ObjectKind::boss, "", "troll"), "", "На бегемота — только сбор из города"},
        {"nowhere", "Нет цели", "Нет цели"},
    };
    const Id out = meadow.send({}, MarchKind::move, 10, meadow.beside_home(10, 0));
    const HeroId other = (state.heroes.begin() + 1)->first;
    for (const Case& it : cases) {
        EXPECT_EQ(rules::march_block(state, it.target, {{Meadow::FOOT, 5}}, other, MarchKind::attack),
                  it.to_send)
            << it.target.text();
        EXPECT_EQ(rules::redirect_block(state, out, it.target, MarchKind::attack, {}), it.to_redirect)
            << it.target.text();
    }
    EXPECT_EQ(
        rules::march_block(state, MarchTarget("you", "m1"), {{Meadow::FOOT, 5}}, other, MarchKind::attack),
        "Бой в поле — в королевстве онлайн");
}

TEST(Marches, whoever_fights_a_city_gives_up_his_shield) {
    Meadow meadow;
    GameState& state = meadow.state;
    state.uid = "me";
    const Id city = meadow.put(ObjectKind::player, meadow.beside_home(30, 0),
                               [](MapObject& object) { object.uid = "you"; });
    const Id id = meadow.send({}, MarchKind::move, 10, meadow.beside_home(10, 0));
    state.shield_until = state.now() + 1000;
    EXPECT_TRUE(action::redirect(state, id, MarchTarget(city), MarchKind::gather));
    EXPECT_EQ(state.shield_until, state.now());
}

TEST(Marches, only_real_orders_are_obeyed) {
    Meadow meadow;
    const Id id = meadow.send({}, MarchKind::move, 10, meadow.beside_home(10, 0));
    struct Case {
        std::string arguments;
        const char* outcome;
    };
    const std::string army = R"({"infantry:1":5})", hero = std::string(meadow.hero.text());
    const Case cases[] = {
        {R"(["",)" + army + ",\"" + hero + R"(","move",{"v2":[900,10]}])", "no"},
        {R"(["",)" + army + ",\"" + hero + R"(","move"])", "no"},
        {R"(["",)" + army + ",\"" + hero + R"(","rally",{"v2":[230,60]}])", "no"},
        {R"(["",)" + army + R"(,"","move",{"v2":[230,60]}])", "no"},
        {R"(["",{"infantry:1":-5},"","move",{"v2":[230,60]}])", "nonsense"},
        {R"(["",)" + army + R"(,"infantry","move",{"v2":[230,60]}])", "nonsense"},
        {R"(["",)" + army + R"(,"","move",[30,60]])", "nonsense"},
        {R"(["",{},"","scout",{"v2":[230,60]}])", "yes"},
    };
    for (const Case& it : cases) {
        const auto result = dispatch(meadow.state, "send_march", it.arguments);
        EXPECT_STREQ(!result ? "nonsense" : result->ok ? "yes" : "no", it.outcome) << it.arguments;
    }
    EXPECT_EQ(meadow.state.marches.back().troops.size(), 0U) << "scouts take nobody with them";
    for (const char* const kind : {"scout", "reinforce", "rally"}) {
        const auto result =
            dispatch(meadow.state, "redirect",
                     "[\"" + std::string(id.text()) + "\",\"\",\"" + kind + R"(",{"v2":[230,60]}])");
        EXPECT_FALSE(result->ok) << kind;
    }
}

TEST(Marches, nobody_is_left_behind) {
    struct Case {
        const char* name;
        std::function<void(March&)> strand;
    };
    const Case cases[] = {
        {"a fight that was not kept", [](March& march) { march.phase = MarchPhase::fight; }},
        {"help for a fight that is over",
         [](March& march) { march.phase = MarchPhase::fight_join, march.fight_host = "m99"; }},
        {"an answer that never came", [](March& march) { march.phase = MarchPhase::srv; }},
    };
    using enum GameState::Mode;
    for (const Case& it : cases)
        for (const GameState::Mode mode : {offline, predicting}) {
            Meadow meadow;
            const Id id = meadow.send({}, MarchKind::move, 10, meadow.beside_home(10, 0));
            it.strand(meadow.march(id));
            meadow.state.mode = mode;
            meadow.state.touch();
            meadow.play(600);
            EXPECT_EQ(meadow.state.troops.get(Meadow::FOOT), mode == predicting ? 990 : 1000)
                << it.name << (mode == predicting ? ", but the kingdom may know more" : "");
        }
}

TEST(Marches, who_helps_another_player_in_the_field_stays_there) {
    Meadow meadow;
    const Id id = meadow.send({}, MarchKind::move, 10, meadow.beside_home(10, 0));
    meadow.march(id).phase = MarchPhase::fight_join;
    meadow.march(id).field_join = "fb5_m1";
    meadow.state.mode = GameState::Mode::deciding;
    meadow.state.touch();
    meadow.play(600);
    ASSERT_EQ(meadow.state.marches.size(), 1U);
    EXPECT_EQ(meadow.march(id).phase, MarchPhase::fight_join);
}

TEST(Marches, only_those_on_foot_mind_the_forest) {
    Meadow meadow;
    Vec2 trees = meadow.beside_home(10, 0);
    while (!rules::forest_cell(meadow.state, trees)) trees.x += 1;
    const Id id = meadow.send({}, MarchKind::move, 10, meadow.beside_home(10, 0));
    EXPECT_EQ(action::redirect(meadow.state, id, MarchTarget(), MarchKind::move, trees).text, rules::NO_PATH);
    meadow.march(id).troops = {{{TroopType::flying, 1}, 10}};
    EXPECT_TRUE(action::redirect(meadow.state, id, MarchTarget(), MarchKind::move, trees));
}

TEST(Marches, scouts_tell_what_they_have_found) {
    Meadow meadow;
    for (int i = 0; i < 3; ++i)
        meadow.put(ObjectKind::camp, meadow.beside_home(40, i),
                   [](MapObject& object) { object.sub = "goblin_1"; });
    meadow.put(ObjectKind::mana, meadow.beside_home(41, 0), [](MapObject& object) { object.left = 5; });
    EXPECT_TRUE(action::send_march(meadow.state, MarchTarget(), Army(), OrNone<HeroId>(), MarchKind::scout,
                                   meadow.beside_home(40, 0)));
    meadow.arrive(meadow.state.marches.back().id);
    EXPECT_EQ(meadow.news().back(), "Разведка: туман рассеян — найдено: лагерь ×3, источник маны");
}

TEST(Marches, no_more_than_ten_scouts_go_to_players_at_once) {
    Meadow meadow;
    const Id city = meadow.put(ObjectKind::player, meadow.beside_home(30, 0),
                               [](MapObject& object) { object.id = "p_boris", object.uid = "boris"; });
    const auto send_all = [&](const MarchTarget& target, OrderPoint to) {
        int sent = 0;
        while (action::send_march(meadow.state, target, Army(), OrNone<HeroId>(), MarchKind::scout, to))
            ++sent;
        return sent;
    };
    EXPECT_EQ(send_all(city, {}), 10);
    EXPECT_EQ(send_all({}, meadow.beside_home(-30, 0)), 50) << "nobody else sees these";
}

TEST(Marches, bands_meet_armies_but_not_at_home) {
    const auto band_at = [](Meadow& meadow, double x) {
        return meadow.put(ObjectKind::roam, meadow.beside_home(x, 0),
                          [](MapObject& object) { object.sub = "goblin_1"; });
    };
    struct Case {
        const char* name;
        double band;
        double step;  ///< seconds between two ticks
        bool met;
    };
    const Case cases[] = {{"on the way", 15, 1, true},
                          {"at the city's gate", 4, 1, false},
                          {"while nobody was looking", 15, 60, false}};
    for (const Case& it : cases) {
        Meadow meadow;
        band_at(meadow, it.band);
        const Id id = meadow.send({}, MarchKind::move, 300, meadow.beside_home(30, 0));
        while (meadow.march(id).phase == MarchPhase::out) meadow.play(it.step);
        EXPECT_EQ(meadow.march(id).phase != MarchPhase::idle, it.met) << it.name;
    }
}

TEST(Marches, chase_a_band_that_walks) {
    Meadow meadow;
    const Id band = meadow.put(ObjectKind::roam, meadow.beside_home(25, 0), [](MapObject& object) {
        object.sub = "goblin_1", object.radius = 3, object.period = 240;
    });
    const Id id = meadow.send(band, MarchKind::attack);
    const MarchEta eta = rules::redirect_eta(meadow.state, id, band, {});
    const double start = meadow.clock.now();
    while (meadow.march(id).phase == MarchPhase::out) meadow.play(1);
    EXPECT_NEAR(meadow.clock.now() - start, eta.seconds, 0.1 * eta.seconds);
    EXPECT_LT(meadow.march(id).to.distance(meadow.object(band).position_at(meadow.clock.now())), 1);
}

TEST(Marches, chase_over_every_bridge_without_turning_back) {
    Meadow meadow;
    Kingdom& land = *meadow.state.kingdom;
    land.test_open = true;
    int hunts = 0;
    for (const WaterLine& line : land.terrain().lines())
        for (const Bridge& bridge : line.bridges)
            for (const int side : {1, -1}) {
                const Vec2 across = (bridge.b - bridge.a).normalised() * side;
                meadow.state.marches.clear();
                meadow.state.troops = {{Meadow::FOOT, 1000}};
                meadow.state.home_cell = bridge.p - across * 20;
                const Id band = meadow.put(ObjectKind::roam, bridge.p + across * 20, [](MapObject& object) {
                    object.sub = "goblin_1", object.radius = 3, object.period = 240;
                });
                const Id id = meadow.send(band, MarchKind::attack);
                const double most = 1.2 * rules::redirect_eta(meadow.state, id, band, {}).seconds;
                const double start = meadow.clock.now();
                while (meadow.march(id).phase == MarchPhase::out && meadow.clock.now() - start < 10 * most)
                    meadow.play(1);
                EXPECT_LE(meadow.clock.now() - start, most)
                    << bridge.id.text() << " at " << bridge.p.x << ", " << bridge.p.y << ", " << side;
                land.objects.remove(band);
                ++hunts;
            }
    EXPECT_GT(hunts, 50);
}
