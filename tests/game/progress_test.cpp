/*
 * Checks what a player earns and may choose over time: quests, daily logins, activity chests, shop
 * offers, the rookie path, the ruler's looks, march presets and expeditions. Most tests replace
 * the tables or set counters directly, then claim through action and read the outcome through
 * rules. Many claims are made twice in a row, because paying once is the rule under test.
 * City::play moves the clock where a new day matters, so the order of claims and days is part of
 * each such test.
 */
#include <gtest/gtest.h>

#include "content/game.h"
#include "game/actions.h"
#include "game/city/buildings.h"
#include "game/city/research.h"
#include "game/city/sight.h"
#include "game/march/presets.h"
#include "game/progress/activity.h"
#include "game/progress/expeditions.h"
#include "game/progress/guidance.h"
#include "game/progress/login.h"
#include "game/progress/quests.h"
#include "game/progress/rookie.h"
#include "game/progress/ruler.h"
#include "game/progress/shop.h"
#include "meadow.h"

namespace {

constexpr double DAY = 86'400;

/// Three tasks and nothing else, so that rewards can be told apart.
class Quests : public City {
  public:
    Quests() {
        tables.quests.chapters = {
            {.title = "Первая",
             .tasks = {{.id = "q_farm",
                        .type = TaskType::building,
                        .reward = {{RewardKind::gems, 5}},
                        .key = "farm"},
                       {.id = "q_train",
                        .type = TaskType::trained,
                        .reward = {{RewardKind::medal, 1}},
                        .count = 20}},
             .reward = {{RewardKind::gems, 100}}},
            {.title = "Вторая", .tasks = {{.id = "q_last", .type = TaskType::alliance}}, .reward = {}}};
        // With a farm of level 1 the first task is done from the start, while q_train still waits
        // for its 20 soldiers.
        state.buildings["farm"] = 1;
        state.gems = 0;
    }
};

}  // namespace

TEST(Quests, pay_once_and_lead_on) {
    Quests city;
    GameState& state = city.state;
    EXPECT_FALSE(action::claim_quest(state, TaskRef("q_train")));
    EXPECT_FALSE(action::claim_quest(state, TaskRef("q_last"))) << "of the next chapter";
    EXPECT_TRUE(action::claim_quest(state, TaskRef("q_farm")));
    EXPECT_FALSE(action::claim_quest(state, TaskRef("q_farm")));
    EXPECT_EQ(state.gems, 5);
    // The chapter stays closed while one of its tasks, here q_train, is unclaimed.
    EXPECT_FALSE(action::claim_chapter(state));

    state.stats[Counter::trained] = 25;
    // Progress stops at the count of the task: 25 were trained, 20 are shown.
    EXPECT_EQ(rules::quest_progress(state, *rules::quest_by_id(state, "q_train")).have, 20);
    EXPECT_TRUE(action::claim_quest(state, TaskRef("q_train")));
    EXPECT_TRUE(action::claim_chapter(state));
    // 5 gems from q_farm and 100 from the chapter; q_train paid a medal instead.
    EXPECT_EQ(state.gems, 105);
    EXPECT_EQ(rules::current_chapter(state)->title, "Вторая");
    EXPECT_TRUE(action::claim_quest(state, TaskRef("q_last"))) << "alone there is no alliance to join";
    EXPECT_TRUE(action::claim_chapter(state));
    // Past the last chapter there is no current one, so callers must be ready for a null pointer.
    EXPECT_EQ(rules::current_chapter(state), nullptr);
    EXPECT_FALSE(action::claim_chapter(state));
}

TEST(Quests, take_a_task_as_clients_send_it) {
    Quests city;
    // The client sends the task as a whole object and not just its id, so the reader must cope
    // with the further fields.
    const auto result =
        dispatch(city.state, "claim_quest", R"([{"id":"q_farm","type":"building","level":1}])");
    ASSERT_TRUE(result);
    EXPECT_TRUE(result->ok);
}

TEST(Login, pays_more_from_day_to_day) {
    City city;
    GameState& state = city.state;
    const auto count = static_cast<int>(data().game.daily.size());
    // Two days more than there are rewards, so that the index is seen to wrap: with 7 rewards, day
    // 7 would be back at index 0.
    for (int day = 0; day < count + 2; ++day) {
        EXPECT_EQ(rules::daily_index(state), day % count);
        EXPECT_TRUE(action::claim_daily(state));
        EXPECT_FALSE(action::claim_daily(state));
        city.play(DAY);
    }
    // The loop ended by playing a day after the last claim. The streak still stands then, since
    // that new day can yet be claimed; one more day without a claim breaks it.
    EXPECT_EQ(rules::streak_now(state), count + 2);
    city.play(DAY);
    EXPECT_EQ(rules::streak_now(state), 0) << "a day was missed";
    // This sum grows by 10 for each claimed day and, unlike the streak, outlives the missed one.
    EXPECT_EQ(rules::vip_login(state), 10 * (count + 2));
}

TEST(Activity, counts_for_the_day_in_which_it_was_done) {
    City city;
    GameState& state = city.state;
    ActivityRules& activity = city.tables.game.activity;
    activity.tasks = {};
    json::Reader tasks(R"([{"id":"t","stat":"trained","need":10,"pts":40,"text":""}])");
    ASSERT_TRUE(activity.tasks.read_json(tasks));
    activity.chests = {{.at = 40, .reward = {{RewardKind::food, 1005}, {RewardKind::medal, 2}}}};
    activity.streak_bonus = 0.1;
    activity.streak_max = 5;
    // Dropped once the new tables are in place, so that nothing counted under the former tasks is
    // carried over.
    state.daily.activity.reset();
    state.touch();
    city.play(1);

    // These soldiers are done a second before midnight, but nobody looks before morning.
    const double midnight = day_left(state.sys_time());
    state.train_queue = {
        {{state.now(), state.now() + static_cast<std::int64_t>(midnight) - 1}, "barracks", {}, 10}};
    state.touch();
    // One long step crosses midnight. The ten soldiers must be credited to the day in which their
    // training ended, and the new day begins with 0 points.
    city.play(midnight + 3600);
    EXPECT_EQ(rules::activity_points(state), 0);
    EXPECT_FALSE(action::claim_activity(state, 0));

    state.stats[Counter::trained] += 10;
    // A streak of 7 counts as streak_max, 5, so the bonus is 5 × 0.1 = 0.5. The food becomes 1005
    // × 1.5 = 1507.5, rounded to 1508, while the 2 medals are paid without a bonus.
    state.daily.streak = 7;
    state.daily.last = state.today();
    EXPECT_EQ(rules::activity_ready(state), 1);
    state.resources[Resource::food] = 0;
    const int medals = state.medals;
    EXPECT_TRUE(action::claim_activity(state, 0));
    EXPECT_EQ(state.resources.get(Resource::food), 1508);
    EXPECT_EQ(state.medals, medals + 2);
    EXPECT_FALSE(action::claim_activity(state, 0));
    // There is one chest, so an index past the end is refused and not read.
    EXPECT_FALSE(action::claim_activity(state, 7));
}

TEST(Activity, opens_all_chests_for_who_is_alone_and_has_built_and_seen_everything) {
    City city;
    GameState& state = city.state;
    for (const Building& building : data().buildings) state.buildings[building.id] = building.max_level;
    for (const ResearchItem& item : data().research.list) state.research[item.id] = item.max;
    rules::reveal(state, state.home_pos(), 2000);

    // Tells whether a task of this kind can still be done when the city is complete. Building,
    // research and scouting are put to the rules, since they may have run out; the other cases
    // listed do not depend on how far the city has grown.
    const auto goes_on = [&](Counter stat) {
        switch (stat) {
            case Counter::builds:
                return std::ranges::any_of(data().buildings, [&](const Building& building) {
                    return rules::upgrade_block(state, building.id).empty();
                });
            case Counter::research:
                return std::ranges::any_of(data().research.list, [&](const ResearchItem& item) {
                    return rules::research_block(state, item.id).empty();
                });
            case Counter::scout:
                return rules::scout_cell(state).has_value();
            case Counter::collect:
            case Counter::trained:
            case Counter::healed:
            case Counter::camps_all:
            case Counter::gathered_any:
                return true;
            default:
                return false;  // needs others
        }
    };
    int points = 0;
    for (const ActivityTask& task : data().game.activity.tasks)
        if (goes_on(task.stat)) points += task.pts;
    // If this fails after a change of the tables, a finished player without company can no longer
    // reach the last chest.
    EXPECT_GE(points, data().game.activity.chests.back().at);
}

TEST(Shop, sells_each_offer_once_a_day) {
    City city;
    GameState& state = city.state;
    state.gems = 1000;
    const std::vector<const ShopItem*> offers = rules::shop_offers(state);
    ASSERT_EQ(offers.size(), static_cast<std::size_t>(data().game.shop.offers));
    // The offers are compared as pointers, so both calls must pick the very same table entries in
    // the same order.
    EXPECT_EQ(offers, rules::shop_offers(state));
    const ShopItem& item = *offers[0];
    EXPECT_TRUE(action::buy(state, item.id));
    EXPECT_EQ(state.gems_spent, item.cost);
    EXPECT_EQ(action::buy(state, item.id).text, "Уже куплено сегодня — обновление в 00:00 UTC");
    for (const ShopItem& other : data().game.shop.items) {
        const bool is_offered = std::ranges::count(offers, &other) > 0;
        // The item bought above is blocked too, but with another text, so it still counts as
        // offered here.
        EXPECT_EQ(rules::buy_block(state, other.id) == "Этого предложения сегодня нет", !is_offered);
    }

    state.uid = "u7";
    const auto at_home = rules::shop_offers(state);
    state.world_seed += 1;
    EXPECT_EQ(rules::shop_offers(state), at_home) << "whatever map the city stands on";
}

TEST(Rookie, days_open_with_the_life_of_the_game) {
    City city;
    GameState& state = city.state;
    city.tables.game.rookie_path.days = {
        {.tasks = {{.type = TaskType::scout}}, .reward = {{RewardKind::gems, 1}}},
        {.tasks = {{.type = TaskType::scout}}, .reward = {{RewardKind::gems, 1}}}};
    // A creation time that lies in the future still gives day 1, not zero or less.
    state.created_at = state.now() + 5 * DAY;
    EXPECT_EQ(rules::account_day(state), 1) << "the clock was set back since";
    state.created_at = state.now();
    EXPECT_FALSE(action::claim_rookie(state, 1));
    // One scouting satisfies the tasks of both days, so from here on it is the calendar alone that
    // holds back day 2.
    state.stats[Counter::scout] = 1;
    EXPECT_TRUE(action::claim_rookie(state, 1));
    EXPECT_FALSE(action::claim_rookie(state, 1));
    EXPECT_FALSE(action::claim_rookie(state, 2)) << "not before its day";
    city.play(DAY);
    EXPECT_EQ(rules::rookie_ready(state), 1);
    city.play(20 * DAY);
    // A day that has opened stays open: day 2 can be claimed long after the path of two days is
    // over.
    EXPECT_TRUE(action::claim_rookie(state, 2));
    EXPECT_FALSE(action::claim_rookie(state, 3));
}

TEST(Ruler, shows_a_face_and_a_frame_that_he_owns) {
    City city;
    GameState& state = city.state;
    const Id start = Id("h:" + std::string(state.heroes.begin()->first.text()));
    EXPECT_EQ(rules::ruler_prof(state).avatar, start);
    EXPECT_EQ(rules::ruler_prof(state).frame, Id());
    // The autumn entry is a skin of the city and not a frame, so bronze is what the ruler wears by
    // default.
    state.daily.cosmetics = {"autumn", "bronze"};
    EXPECT_EQ(rules::ruler_prof(state).frame, Id("bronze")) << "worn by who never chose";
    // An empty frame is stored as a choice. It must stay distinct from not having chosen, also
    // after saving and loading, or bronze would come back.
    EXPECT_TRUE(action::set_avatar(state, start, Id()));
    EXPECT_EQ(rules::ruler_prof(state).frame, Id());

    GameState loaded(city.clock);
    ASSERT_FALSE(apply_state(loaded, state_text(state, Form::store), Form::store));
    EXPECT_EQ(rules::ruler_prof(loaded).frame, Id()) << "no frame is a choice, too";
    // He owns autumn, yet it is refused, because it is no frame.
    EXPECT_FALSE(action::set_avatar(state, start, Id("autumn")));

    // The blanks around the name are trimmed before it is checked, and an empty answer means
    // success.
    EXPECT_EQ(rules::rename(state, "  Ворон "), "");
    EXPECT_EQ(state.pname, "Ворон");
    EXPECT_EQ(rules::rename(state, "Грач"), "Следующая смена имени — за свиток, его пока нет в игре");
}

TEST(Presets, are_cut_to_what_is_there) {
    Meadow meadow;
    GameState& state = meadow.state;
    constexpr Troop ARCHER{TroopType::archer, 1}, RIDER{TroopType::cavalry, 1};
    state.troops = {{Meadow::FOOT, 5000}, {ARCHER, 5000}, {RIDER, 5000}};
    const OrNone<HeroId> hero(meadow.hero);
    ASSERT_TRUE(action::save_preset(state, 0, hero, OrNone<HeroId>(),
                                    Army{{Meadow::FOOT, 400}, {ARCHER, 250}, {RIDER, 301}}));
    // The preset holds 951 soldiers and 500 may go, so each count is scaled by 500 / 951 and
    // rounded down: 400 gives 210, 250 gives 131 and 301 gives 158. The sum is 499, so a cut army
    // can fall a little short of the limit.
    const auto fill = rules::preset_fill(state, 0, 500);
    EXPECT_EQ(fill->army, (Army{{Meadow::FOOT, 210}, {ARCHER, 131}, {RIDER, 158}}));
    EXPECT_TRUE(fill->cut);
    EXPECT_EQ(fill->hero, meadow.hero);
    EXPECT_FALSE(rules::preset_fill(state, 1, 500));
    // Refused are a fraction of a soldier, a number far beyond the troops at home, and an empty
    // army.
    for (const Army& army : {Army{{Meadow::FOOT, 10.5}}, Army{{Meadow::FOOT, 1e6}}, Army{}})
        EXPECT_FALSE(action::save_preset(state, 1, hero, OrNone<HeroId>(), army));
    // The army is a fair one, so it is the slot number that is refused.
    EXPECT_FALSE(action::save_preset(state, 5, hero, OrNone<HeroId>(), Army{{Meadow::FOOT, 10}}));
}

TEST(Expeditions, pay_for_each_star_once) {
    City city;
    GameState& state = city.state;
    // A repeated hero and an unknown one are put in on purpose; the fight must still go ahead with
    // the one who is real.
    const std::vector<HeroId> heroes{state.heroes.begin()->first, state.heroes.begin()->first, "nobody"};
    const auto counts = [](int stage) {
        std::vector<double> counts;
        for (const BattleGroup& group : rules::exp_enemy(stage)) counts.push_back(group.count);
        return counts;
    };
    // The three groups stand at 0.9, 1 and 1.1 times a middle size, which grows with the stage.
    EXPECT_EQ(counts(1), (std::vector<double>{144, 160, 176}));
    EXPECT_EQ(counts(20), (std::vector<double>{1085, 1206, 1326}));
    EXPECT_EQ(counts(30), (std::vector<double>{2925, 3250, 3575}));
    EXPECT_EQ(rules::expedition_block(state, 2, heroes), "Этап ещё закрыт");
    EXPECT_EQ(rules::expedition_block(state, 1, {"nobody"}), "Выберите героев");

    state.heroes.begin()->second.level = 30;
    const ActionResult won = action::expedition_fight(state, 1, heroes);
    ASSERT_TRUE(won) << won.text;
    EXPECT_EQ(rules::exp_stars(state, 1), 3);
    EXPECT_EQ(rules::exp_coins(state), 30);
    EXPECT_NE(won.got.text.find("\"Вожак гоблинов\""), std::string::npos);
    // A win that brings no new star pays no coins, but it uses up a try. With the three below that
    // makes five, the whole allowance of the day.
    EXPECT_TRUE(action::expedition_fight(state, 1, heroes));
    EXPECT_EQ(rules::exp_coins(state), 30);
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(action::expedition_fight(state, 1, heroes));
    EXPECT_EQ(action::expedition_fight(state, 1, heroes).text,
              "Попытки на сегодня кончились (5 из 5) — новые после 00:00 UTC");

    EXPECT_TRUE(action::exp_buy(state, Id("ks")));
    EXPECT_EQ(action::exp_buy(state, Id("ks")).text, "Уже куплено сегодня");
    // The first purchase took all 30 coins, which is why 0 are left here.
    EXPECT_EQ(action::exp_buy(state, Id("kg")).text, "Не хватает жетонов: нужно 90, есть 0");
    city.play(DAY);
    EXPECT_EQ(rules::exp_tries_left(state), 5);
}
