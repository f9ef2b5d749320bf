/*
 * Checks how heroes are won and how they grow: by shards, tokens, experience, medals, talent
 * points and artifacts. Each test starts from a new City, in which Edgar is already there and
 * Tilda is not, and calls the rules one after another on its state. Many expected values therefore
 * follow from what earlier calls have spent or left over. Refusals are checked by their text or by
 * a false result, and the calls after them rely on nothing having been taken.
 */
#include "game/heroes/heroes.h"

#include <gtest/gtest.h>

#include "city.h"
#include "game/heroes/artifacts.h"
#include "game/heroes/levels.h"
#include "game/heroes/talents.h"

namespace {

constexpr int FULL = 6;  ///< stars

}  // namespace

TEST(Heroes, are_made_of_shards) {
    City city;
    GameState& state = city.state;
    state.hero_shards["tilda"] = 14;
    EXPECT_EQ(rules::hero_unlock(state, "tilda").text, "Новый герой: Тильда Искра");
    // Unlocking takes 10 of the 14 shards. The other 4 move into the record of the hero, and the
    // entry for loose shards disappears.
    EXPECT_EQ(state.heroes.at("tilda"), (HeroRecord{.stars = 1, .shards = 4}));
    EXPECT_TRUE(state.hero_shards.empty());
    EXPECT_EQ(rules::hero_unlock_why(state, "tilda"), "Герой уже открыт");

    state.heroes["tilda"].shards = 12;
    EXPECT_EQ(rules::hero_star(state, "tilda").text, "Тильда Искра: 2★");
    // The second star costs 10 of the 12 shards, the third would cost 20.
    EXPECT_EQ(state.heroes.at("tilda").shards, 2);
    EXPECT_EQ(rules::hero_star(state, "tilda").text, "Не хватает знаков: 2 из 20");
}

TEST(Heroes, come_again_as_shards_or_medals) {
    City city;
    GameState& state = city.state;
    state.hero_shards["tilda"] = 7;
    EXPECT_EQ(rules::give_hero(state, "tilda").text, "герой Тильда Искра");
    // A hero given as a whole starts with no shards: the 7 loose ones are gone and not carried
    // over. The count of 13 below is 10 for the repeat and 3 for the gift.
    EXPECT_EQ(state.heroes.at("tilda"), HeroRecord{.stars = 1});
    EXPECT_TRUE(state.hero_shards.empty());
    EXPECT_EQ(rules::give_hero(state, "tilda").text, "повтор: 10 знаков героя Тильда Искра");
    EXPECT_EQ(rules::give_hero_shards(state, "tilda", 3).text, "знаки героя Тильда Искра × 3");
    EXPECT_EQ(state.heroes.at("tilda").shards, 13);

    state.heroes["tilda"].stars = FULL;
    const HeroGift again = rules::give_hero(state, "tilda");
    EXPECT_EQ(again.text, "повтор героя Тильда Искра: медали × 10");
    EXPECT_TRUE(again.was_full);
    EXPECT_EQ(rules::give_hero_shards(state, "tilda", 3).text,
              "медали × 3 (знаки героя Тильда Искра на пределе звёзд)");
    // With full stars, shards turn into medals one for one: 10 for the repeat and 3 for the gift.
    // The 13 shards in the record stay until they are melted, which makes 26 medals.
    EXPECT_EQ(state.medals, 13);
    EXPECT_EQ(rules::hero_melt(state, "tilda", 13).text, "медали × 13");
    EXPECT_EQ(state.medals, 26);
    EXPECT_EQ(state.heroes.at("tilda").shards, 0);
}

TEST(Heroes, tokens_buy_shards_of_the_own_people) {
    City city;
    GameState& state = city.state;
    state.hero_tokens = {{Rarity::rare, 9}, {Rarity::epic, 3}, {Rarity::legendary, 1}};
    struct Case {
        const char* hero;
        int count;
        const char* why;
    };
    // One line per reason: a count of 0, an unknown hero, another people, a rarity that is not
    // exchanged, and too few tokens.
    const Case refused[] = {{"aldren", 0, "Такого обмена нет"},
                            {"nobody", 1, "Такого обмена нет"},
                            {"sielin", 1, "Общие знаки — только на героев своего народа"},
                            {"edgar", 1, "Общие знаки — только на эпических и легендарных героев"},
                            {"aldren", 4, "Общие знаки эпических героев: 3 из 4"}};
    for (const auto& [hero, count, why] : refused)
        EXPECT_EQ(rules::hero_exchange(state, hero, count).text, why);

    // This needs all 3 epic tokens, so the refused calls above cannot have taken one. A kind of
    // token that reaches 0 loses its entry.
    EXPECT_EQ(rules::hero_exchange(state, "aldren", 3).text, "знаки героя Альдрен Светлый × 3");
    EXPECT_EQ(state.hero_shards.at("aldren"), 3);
    EXPECT_FALSE(state.hero_tokens.contains(Rarity::epic));
    state.heroes["konrad"] = {.stars = FULL};
    EXPECT_EQ(rules::hero_exchange_why(state, "konrad", 1), "Звёзды полные — знаки больше не нужны");
}

TEST(Heroes, the_button_counts_who_can_grow) {
    City city;
    GameState& state = city.state;
    EXPECT_EQ(rules::heroes_ready(state), 1) << "a free chest waits";
    state.hero_shards["tilda"] = 10;
    // 9 shards are one too few for a star, so just Tilda is added to the chest; the tenth shard
    // makes Edgar the third.
    state.heroes["edgar"].shards = 9;
    EXPECT_EQ(rules::heroes_ready(state), 2);
    state.heroes["edgar"].shards = 10;
    EXPECT_EQ(rules::heroes_ready(state), 3);
}

TEST(Heroes, gain_levels_by_experience) {
    City city;
    GameState& state = city.state;
    std::vector<std::string> levels;
    const Connection link = state.toast.connect([&](const Toast& toast) {
        if (toast.about == Toast::About::hero_level) levels.push_back(toast.text);
    });
    // The levels from 1 to 5 cost 50, 200, 450 and 800, which is 50 times the square of the level,
    // and 7 points are left. The call returns the number of levels gained.
    EXPECT_EQ(rules::add_hero_exp(state, "edgar", 50 + 200 + 450 + 800 + 7), 4);
    const std::vector<std::string> told{"Эдгар Стойкий: уровень 5",
                                        "Открылась ячейка умения: Эдгар Стойкий — «Командиры» → «Умения»"};
    EXPECT_EQ(city.news(), told);
    // Four levels at once are told in one message with the last level. The one about the skill
    // slot is of another kind and is not collected here.
    EXPECT_EQ(levels, std::vector{told.front()});
    EXPECT_EQ(state.heroes.at("edgar").experience, 7);

    const int top = data().heroes.at("edgar").max_level;
    rules::add_hero_exp(state, "edgar", 1e7);
    EXPECT_EQ(state.heroes.at("edgar").level, top);
    const double rest = state.heroes.at("edgar").experience;
    EXPECT_EQ(rules::add_hero_exp(state, "edgar", 5), 0);
    // At the highest level, experience still adds up although it no longer raises anything.
    EXPECT_EQ(state.heroes.at("edgar").experience, rest + 5);
    EXPECT_EQ(rules::add_hero_exp(state, "tilda", 1e7), 0) << "nobody has her";
}

TEST(Heroes, medals_raise_their_skills) {
    City city;
    GameState& state = city.state;
    state.medals = 14;
    EXPECT_TRUE(rules::upgrade_skill(state, "edgar"));
    // The first upgrade costs 5 medals and leaves 9, one too few for the next.
    EXPECT_EQ(state.medals, 9);
    EXPECT_FALSE(rules::upgrade_skill(state, "edgar")) << "the next level costs 10";
    state.heroes["edgar"].skill = 5;
    state.medals = 999;
    // A cost of -1 means that there is no further level, so even 999 medals buy nothing.
    EXPECT_EQ(rules::skill_medal_cost(state, "edgar"), -1);
    EXPECT_FALSE(rules::upgrade_skill(state, "edgar"));
}

TEST(Heroes, spend_their_points_from_above) {
    City city;
    GameState& state = city.state;
    const BranchId branch = "Пехота";
    // Learns until the first refusal and returns how many steps succeeded, so asking for 9 shows
    // the limit of a talent or of the points.
    const auto learn = [&](int node, int times) {
        int learnt = 0;
        while (learnt < times && rules::learn_talent(state, "edgar", branch, node)) ++learnt;
        return learnt;
    };
    state.heroes["edgar"].level = 4;
    EXPECT_EQ(rules::talent_block(state, "edgar", branch, 1),
              "Сначала «Твёрдая рука» — таланты ветки берутся сверху вниз");
    // Level 4 gives 4 points. At level 40 the first talent takes just one more, as it ends at 5.
    EXPECT_EQ(learn(0, 9), 4);
    EXPECT_EQ(rules::talent_block(state, "edgar", branch, 0),
              "Нет свободных очков — очко даёт каждый уровень героя");
    state.heroes["edgar"].level = 40;
    EXPECT_EQ(learn(0, 9), 1);
    EXPECT_EQ(rules::talent_block(state, "edgar", branch, 0), "Изучено");
    EXPECT_EQ(learn(1, 5), 5);
    EXPECT_EQ(rules::talent_block(state, "edgar", branch, 4), "Нужно 12 очков в ветке «Пехота» (сейчас 10)");
    // These 2 raise the branch from 10 to 12 points, the sum that node 4 asks for.
    EXPECT_EQ(learn(2, 2), 2);
    EXPECT_EQ(learn(4, 9), 3) << "it needs no neighbour, only the sum";
    // The sum is 5 + 5 + 2 + 3.
    EXPECT_EQ(rules::talent_used(state, "edgar"), 15);

    // A branch that is not his, a node behind the last, a negative node, and a hero nobody has.
    for (const auto& [hero, where, node] : {std::tuple{"edgar", "Магия", 0},
                                            {"edgar", "Пехота", 5},
                                            {"edgar", "Пехота", -1},
                                            {"tilda", "Лучники", 0}})
        EXPECT_FALSE(rules::learn_talent(state, hero, where, node)) << hero << where << node;
    EXPECT_TRUE(rules::reset_talents(state, "edgar"));
    EXPECT_EQ(rules::talent_used(state, "edgar"), 0);
}

TEST(Heroes, wear_one_artifact_each) {
    City city;
    GameState& state = city.state;
    rules::unlock_hero(state, "tilda");
    state.artifacts = {{"oath_horn", 1}};
    EXPECT_TRUE(rules::equip_artifact(state, "edgar", ArtifactId("oath_horn")));
    // There is one horn, so giving it to Tilda takes it from Edgar without a separate call.
    EXPECT_TRUE(rules::equip_artifact(state, "tilda", ArtifactId("oath_horn")));
    EXPECT_TRUE(state.heroes.at("edgar").artifact.empty());
    EXPECT_FALSE(rules::equip_artifact(state, "edgar", ArtifactId("dawn_blade"))) << "nobody has it";
    EXPECT_TRUE(rules::equip_artifact(state, "tilda", {}));
    EXPECT_TRUE(state.heroes.at("tilda").artifact.empty());

    state.resources[Resource::mana] = 1700;
    EXPECT_TRUE(rules::upgrade_artifact(state, "oath_horn"));
    // The first upgrade costs 1000 mana, and the 700 left do not pay for another.
    EXPECT_EQ(state.resources.at(Resource::mana), 700);
    EXPECT_FALSE(rules::upgrade_artifact(state, "oath_horn"));
    EXPECT_EQ(rules::artifact_upgrade_cost(state, "dawn_blade"), -1);
}

TEST(Heroes, personal_skills_open_with_the_stars) {
    City city;
    HeroRecord& edgar = city.state.heroes["edgar"];
    // Three stars open level 1 and six open level 4, two fewer than the stars. An awakened hero
    // has level 5 even with a single star.
    for (const auto& [stars, level] : {std::pair{1, 0}, {2, 0}, {3, 1}, {6, 4}}) {
        edgar.stars = stars;
        EXPECT_EQ(rules::personal_level(city.state, "edgar"), level) << stars;
    }
    edgar = {.stars = 1, .awakened = true};
    EXPECT_EQ(rules::personal_level(city.state, "edgar"), 5);
}

TEST(Heroes, gather_some_things_faster) {
    City city;
    rules::unlock_hero(city.state, "tilda");
    EXPECT_EQ(rules::hero_gather(city.state, "tilda", Resource::wood), 0.1);
    EXPECT_EQ(rules::hero_gather(city.state, "tilda", Resource::mana), 0);
    EXPECT_EQ(rules::talent(city.state, "tilda", Bonus::gather), 0) << "that would count for everything";
    EXPECT_EQ(rules::hero_gather(city.state, "edgar", Resource::wood), 0);
}

TEST(Heroes, older_ones_get_their_stars) {
    City city;
    for (const auto& [level, stars] : {std::pair{14, 1}, {15, 2}, {31, 3}}) {
        // The record is replaced as a whole, so the migration meets one without set stars in each
        // round and not the result of the round before.
        city.state.heroes["edgar"] = {.level = level};
        rules::migrate_heroes(city.state);
        EXPECT_EQ(city.state.heroes.at("edgar").stars, stars);
    }
}
