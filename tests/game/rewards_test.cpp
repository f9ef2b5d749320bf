/*
 * Gives rewards parsed from JSON and compares the state and the words told to the player.
 * give_reward changes the state and returns the text, reward_now settles what an open reward would
 * be at present, and reward_text puts a reward into words without giving it. Heroes, cards and
 * cosmetics depend on what is already owned, so the order of the gifts matters.
 */
#include "game/progress/rewards.h"

#include <gtest/gtest.h>

#include "city.h"

namespace {

Reward reward(std::string_view text) {
    Reward reward;
    EXPECT_EQ(json::parse(text, reward), std::nullopt) << text;
    return reward;
}

}  // namespace

TEST(Rewards, are_given_and_told_in_their_order) {
    City city;
    GameState& state = city.state;
    state.speedups.clear();
    // The unknown last key is passed over in silence, so newer rewards do not spoil the rest.
    const std::string told =
        rules::give_reward(state, reward(R"({"gold": 12500.5, "medal": 1.9, "speedup_15": 2,
        "troops": {"infantry:1": 10.6, "archer:2": 5.5}, "skill_scroll": 3, "token_epic": 4, "key_gold": 5,
        "gems": 6, "exp_coins": 7, "second_queue": true, "something_new": 1})"));
    // Gold is rounded for display, 12500.5 to 12 501. Troops are rounded down kind by kind, so
    // 10.6 and 5.5 are told as 10 + 5 = 15, though the state keeps the fractions.
    EXPECT_EQ(told,
              "12 501 золото, медали × 1, ускоритель 15 мин × 2, 15 бойцов, свиток призыва умений × 3, общие "
              "знаки эпических героев × 4, золотой ключ × 5, самоцветы × 6, жетоны экспедиции × 7, вторая "
              "очередь стройки");
    EXPECT_EQ(city.news(), std::vector{"Награда: " + told});
    EXPECT_EQ(state.resources.at(Resource::gold), 1e6 + 12500.5);
    // Medals are whole: 1.9 gives 1.
    EXPECT_EQ(state.medals, 1);
    EXPECT_EQ(state.speedups.get(Speedup::min_15), 2);
    EXPECT_EQ(state.troops.at({TroopType::archer, 2}), 5.5);
    EXPECT_EQ(state.daily.summon.scrolls, 3);
    EXPECT_EQ(state.hero_tokens.get(Rarity::epic), 4);
    EXPECT_EQ(state.daily.summon.gold_keys, 5);
    EXPECT_EQ(state.daily.expedition->coins, 7);
    EXPECT_EQ(state.queues_max, 2);
}

TEST(Rewards, come_again_in_their_own_way) {
    City city;
    GameState& state = city.state;
    const auto give = [&](std::string_view text) { return rules::give_reward(state, reward(text)); };
    EXPECT_EQ(give(R"({"hero": 1})"), "герой Ровена Соколица");
    // The id may be a number or a text; both name the same hero, who now comes as tokens because
    // he is already there.
    EXPECT_EQ(give(R"({"hero": "1"})"), "повтор: 10 знаков героя Ровена Соколица");
    EXPECT_EQ(give(R"({"hero": "konrad"})"), "герой Конрад Громовой");
    EXPECT_EQ(give(R"({"hero": "nobody"})"), "");
    EXPECT_EQ(give(R"({"hero": 77})"), "");
    // Looks ahead without giving anything: the hero promised here is still the one handed out by
    // the next call.
    const auto promised = [&](std::string_view text) {
        return rules::reward_text(state, rules::reward_now(state, reward(text)));
    };
    EXPECT_EQ(promised(R"({"hero_any": 1, "medal": 10})"), "герой Альдрен Светлый, медали × 10");
    EXPECT_EQ(give(R"({"hero_any": 1, "gems": 1})"), "герой Альдрен Светлый, самоцветы × 1");
    EXPECT_EQ(give(R"({"hero_any": 1})"), "герой Тильда Искра");
    EXPECT_EQ(give(R"({"hero_any": 1})"), "медали × 10 (все герои уже открыты)");
    // With no hero left to open, hero_any turns into 10 medals, which join the 10 of the reward
    // itself to make 20.
    EXPECT_EQ(promised(R"({"hero_any": 1, "medal": 10})"), "медали × 20");

    state.artifacts["dawn_blade"] = 4;
    EXPECT_EQ(give(R"({"artifact": "dawn_blade"})"), "артефакт «Клинок Зари»");
    // An artifact given again is told as usual but leaves the owned one at its level.
    EXPECT_EQ(state.artifacts.at("dawn_blade"), 4);
    EXPECT_EQ(give(R"({"skill_card": "s_steel"})"), "карта умения «Калёная сталь»");
    give(R"({"skill_card": "s_steel"})");
    EXPECT_EQ(state.skills.at("s_steel"), (CardRecord{1, 10}));
    EXPECT_EQ(give(R"({"frame": "bronze", "skin": "autumn"})"),
              "рамка аватара «Бронзовый венец», облик города «Осенняя столица»");
    give(R"({"frame": "bronze"})");
    // The second bronze frame adds no second entry.
    EXPECT_EQ(state.daily.cosmetics.size(), 2U);
    city.news();
    EXPECT_EQ(give("{}"), "");
    EXPECT_TRUE(city.news().empty());
}

TEST(Rewards, of_an_action_are_announced_when_the_kingdom_agrees) {
    struct Net : CallLink {
        std::vector<std::pair<int, Answer>> filed;
        int send_call(std::string_view, std::string) override { return 1; }
        void on_ack(int call, Answer accepted, std::string) override {
            filed.emplace_back(call, std::move(accepted));
        }
    } net;
    // Declared after net, so the link that the state points to outlives the city.
    City city;
    city.state.call = {&net, 5};
    rules::give_reward(city.state, {{RewardKind::gems, 3}});
    // The gems are there at once; just the toast waits, filed under call 5, until its answer is
    // run.
    EXPECT_EQ(city.state.gems, 3);
    EXPECT_TRUE(city.news().empty());
    ASSERT_EQ(net.filed.size(), 1U);
    EXPECT_EQ(net.filed.front().first, 5);
    net.filed.front().second({});
    EXPECT_EQ(city.news(), std::vector<std::string>{"Награда: самоцветы × 3"});
}

TEST(Rewards, are_promised_in_the_same_words) {
    City city;
    const Reward promised = reward(
        R"({"gold": 12500, "hero": 1, "hero_any": 1, "speedup_15": 2, "artifact": "dawn_blade", "frame": "bronze"})");
    // The reward has not been through reward_now, and neither hero_any nor the frame appears in
    // its text.
    EXPECT_EQ(rules::reward_text(city.state, promised),
              "12 500 золото, герой Ровена Соколица, ускоритель 15 мин × 2, артефакт «Клинок Зари»");
    EXPECT_EQ(rules::reward_text(city.state, {}), "");
}
