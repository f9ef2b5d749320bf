/*
 * Tests the content tables from reading to lookup: that the real ones pass the check, that broken
 * ones are reported at the right place, and that names, levels, ids and rewards are read as meant.
 * Tests that need a fault read the tables afresh, change them in memory and hand them to Data, or
 * write a spoiled file into a temporary folder. The files in data/ are never written to. Rewards
 * are tested as plain JSON without tables.
 */
#include "content/data.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/files.h"
#include "content/check.h"
#include "content/tables.h"

namespace {

/// The row of an id, to be changed.
template <class Row>
Row& row(Table<Row>& table, Id id) {
    // The id must be in the table, for the result of the search is used without a look at whether
    // it was found.
    return *std::ranges::find(table, id, &Row::id);
}

// Levels are counted from 1 here but from 0 in the text of a problem: level 4 of the wall is
// reported as levels[3]. The number must lie within the list.
template <class T>
T& level(ByLevel<T>& levels, int number) {
    return levels.begin()[number - 1];
}

// Copies the texts, so a list taken before a change can still be compared with one taken after it.
std::vector<std::string> ids(const std::vector<const Hero*>& heroes) {
    std::vector<std::string> result;
    for (const Hero* const hero : heroes) result.emplace_back(hero->id.text());
    return result;
}

}  // namespace

TEST(Data, tables_of_the_game_are_sound) {
    const Data data(Tables::read("data"));
    // Each problem is added as a failure of its own without ending the test, so one run names them
    // all.
    for (const content::Problem& problem : content::check(data)) ADD_FAILURE() << problem.text();
}

TEST(Data, a_change_that_breaks_a_rule_is_found) {
    // The expected place of a problem, without the reason that follows it, and the change that
    // causes it. The change is a plain function pointer, so its lambda can capture nothing and
    // works only on the tables it is given.
    struct Case {
        const char* problem;
        void (*change)(Tables& tables);
    };
    const Case cases[] = {
        {"races.json: elves.start_hero", [](Tables& d) { d.races[Race::elves].start_hero = "edgar"; }},
        {"races.json: orcs.bonus.all_def",
         [](Tables& d) { d.races[Race::orcs].bonus[Bonus::all_def] = 0.1; }},
        {"buildings.json: market.name", [](Tables& d) { row(d.buildings, "farm").name = "Рынок"; }},
        {"buildings.json: wall.levels[3].requires",
         [](Tables& d) { level(row(d.buildings, "wall").levels, 4).requires_text = "Фирма 3"; }},
        {"buildings.json: town_hall.levels[4]",
         [](Tables& d) { level(row(d.buildings, "town_hall").levels, 5).requires_text = "Стена 5"; }},
        {"buildings.json: farm.levels[5]",
         [](Tables& d) { level(row(d.buildings, "farm").levels, 5).per_hour = 1e9; }},
        {"buildings.json: mine.levels[0]",
         [](Tables& d) {
             // The whole mine is switched to mana, so its levels agree with one another and the
             // problem is named at the first of them.
             for (BuildingLevel& l : row(d.buildings, "mine").levels) l.produces = Resource::mana;
         }},
        {"building_forms.json: mine.orcs", [](Tables& d) { row(d.bforms, "mine").of[Race::orcs].reset(); }},
        {"troops.json: counter.mage.archer",
         [](Tables& d) { d.troops.counter[TroopType::mage][TroopType::archer] = 1.2; }},
        {"research.json: build_speed (humans)",
         [](Tables& d) { row(d.research.list, "construction").per_level = 0.09; }},
        {"heroes.json: heroes.edgar.talent_branches",
         [](Tables& d) { row(d.heroes, "edgar").talent_branches = {"farm"}; }},
        {"heroes.json: heroes.edgar.passive",
         [](Tables& d) { row(d.heroes, "edgar").passive = {{.effect = Bonus::build_speed, .v = 1}}; }},
        {"heroes.json: heroes (dwarves)", [](Tables& d) { row(d.heroes, "greta").source.reset(); }},
        {"skills.json: cards.s_frost", [](Tables& d) { row(d.cards, "s_frost").type = CardType::below; }},
        {"talents.json: branches.Пехота", [](Tables& d) { d.talents.special_need = 99; }},
        {"world.json: camps.goblin_2", [](Tables& d) { row(d.world.camps, "goblin_2").level = 1; }},
        {"world.json: camps.undead_6.name",
         [](Tables& d) { row(d.world.camps, "undead_6").name = "Логово Тьмы"; }},
        {"world.json: rings.sectors", [](Tables& d) { d.world.rings.sectors.pop_back(); }},
        {"world.json: rings.spawn.zones.3.rally_lv",
         [](Tables& d) { level(d.world.rings.spawn.zones, 3).rally_lv = 7; }},
        {"world.json: footprint.camp", [](Tables& d) { d.world.footprint.half[ObjectKind::camp] = 1; }},
        {"game.json: summon.gold.rates", [](Tables& d) { d.game.summon.gold.rates.pop_back(); }},
        {"game.json: wall (уровень 1)", [](Tables& d) { d.game.wall.hit_cap = 0.95; }},
        {"game.json: daily[2].artifact",
         [](Tables& d) {
             // The id belongs to a hero, so it cannot name an artifact.
             d.game.daily[2] = {{RewardKind::artifact, "edgar"_id}};
         }},
        {"game.json: rookie_path.days[6].tasks (hero_level)",
         [](Tables& d) { d.game.rookie_path.days[6].tasks = {{.type = TaskType::hero_level, .level = 2}}; }},
        {"quests.json: tasks.c1_th2.id", [](Tables& d) { d.quests.chapters[1].tasks[0].id = "c1_th2"; }},
        {"quests.json: tasks.c2_camps", [](Tables& d) { d.quests.chapters[1].tasks[4].count = 1; }},
        {"quests.json: chapters[3].reward",
         [](Tables& d) {
             d.quests.chapters[3].reward = {{RewardKind::food, 5}};
         }},
    };
    for (const Case& broken : cases) {
        // Fresh tables for each case keep one change from causing the problems of the next.
        auto tables = Tables::read("data");
        broken.change(*tables);
        // The order matters: the change first, then settle(), and only then Data, which takes the
        // tables over.
        tables->settle();
        const Data data(std::move(tables));
        std::string found;
        for (const content::Problem& problem : content::check(data)) found += problem.text() + '\n';
        // The newline in front and the colon behind make the place match as a whole. Without the
        // colon, camps.undead_6 would also be found in camps.undead_6.name. Other problems may
        // stand beside the expected one, since one change can break several rules.
        EXPECT_NE(('\n' + found).find(std::string("\n") + broken.problem + ": "), std::string::npos)
            << broken.problem << "\ninstead:\n"
            << found;
    }
}

TEST(Data, a_broken_table_stops_the_start_with_file_place_and_reason) {
    const std::string folder = testing::TempDir() + "tarvelia_tables";
    files::make_folders(folder);
    // Returns the message of the failed load, or an empty text when the tables load.
    const auto fault = [&] {
        try {
            Data::load(folder);
        } catch (const std::runtime_error& error) {
            return std::string(error.what());
        }
        return std::string();
    };
    // A full copy must load first. That shows the later faults come from badwords.json alone.
    for (const std::string& name : files::list("data")) files::copy("data/" + name, folder + '/' + name);
    EXPECT_EQ(fault(), "");
    files::replace(folder + "/badwords.json", "{\n  \"roots\": [],\n  \"words\": []}");
    // The unknown key stands in the third line after two spaces, hence 3:3 in the message.
    EXPECT_EQ(fault(), folder + "/badwords.json: 3:3: лишний ключ «words»");
    files::remove(folder + "/badwords.json");
    EXPECT_EQ(fault(), "нет файла данных: " + folder + "/badwords.json");
}

TEST(Data, heroes_of_a_race_stand_in_their_order) {
    auto loaded = Tables::read("data");
    // The reference stays usable after the move, because only the pointer to the tables changes
    // hands. The test goes on to change through it the very tables that data reads.
    Tables& tables = *loaded;
    const Data data(std::move(loaded));
    const auto usual = ids(data.race_heroes(Race::humans));
    ASSERT_GE(usual.size(), 4u);
    EXPECT_EQ(data.race_hero_from(Race::humans, "rookie").text(), usual[2]);
    // An unknown source is no fault: it yields the same hero as the rookie path. Without a race
    // there is no hero to give, and the id is empty.
    EXPECT_EQ(data.race_hero_from(Race::humans, "nowhere").text(), usual[2]);
    EXPECT_TRUE(data.race_hero_from(Race::none, "chapter").empty());

    row(tables.heroes, Id(usual[0])).order =
        2;  // as the fourth one has by its place, once the second is hidden
    // Giving the hero a source, even an empty one, hides him from the list of his race.
    row(tables.heroes, Id(usual[1])).source.emplace();
    tables.settle();
    auto changed = ids(data.race_heroes(Race::humans));
    // Only the first three places are compared, so more heroes in the tables do not break the
    // test.
    changed.resize(3);
    // Without the hidden hero the places are 0 for usual[0], 1 for usual[2] and 2 for usual[3].
    // Order 2 moves usual[0] behind usual[2] and level with usual[3], and the tie falls to the one
    // who stands first in the table.
    EXPECT_EQ(changed, (std::vector{usual[2], usual[0], usual[3]}));
    EXPECT_TRUE(data.hero_hidden(Id(usual[1])));
    EXPECT_FALSE(data.hero_hidden(Id(usual[0])));
    EXPECT_FALSE(data.hero_hidden("nobody"));
}

TEST(Data, looks_up_names_and_levels) {
    const auto data = Data::load("data");
    // Levels run from 1 to 10 here. A number outside them gives null, and so does an id that
    // belongs to no building.
    EXPECT_EQ(data->building_level("farm", 0), nullptr);
    EXPECT_EQ(data->building_level("farm", 11), nullptr);
    EXPECT_EQ(data->building_level("infantry", 1), nullptr);
    EXPECT_GT(data->building_level("farm", 10)->per_hour, data->building_level("farm", 1)->per_hour);
    EXPECT_EQ(data->building_name("market", Race::orcs), "Базар");
    EXPECT_EQ(data->building_name("market", Race::humans), "Рынок");
    EXPECT_EQ(data->building_key_by_name("Рынок"), "market"_id);
    // The search by name heeds capitals, and a name that is not found gives an empty id.
    EXPECT_TRUE(data->building_key_by_name("рынок").empty());
    EXPECT_EQ(data->troop_name(TroopType::mage, Race::elves), "Друиды");
    // The line has an order of its own, food before gold, whatever the order of the input. The 0.7
    // of stone is less than one whole piece and is left out.
    EXPECT_EQ(data->res_line({{Resource::gold, 12000}, {Resource::stone, 0.7}, {Resource::food, 300}}),
              "300 еда, 12 000 золото");
}

TEST(Data, a_strangers_word_is_an_id_of_its_own_table_only) {
    // parse() is handed no tables, so the ones to check ids against must be set beforehand.
    use_data(Data::load("data"));
    const json::Rules foreign{.foreign = true};
    BuildingId building;
    HeroId hero;
    // parse() returns the fault, so a false here means that the word was accepted.
    EXPECT_FALSE(json::parse(R"("farm")", building, foreign));
    EXPECT_EQ(building, "farm"_id);
    EXPECT_TRUE(json::parse(R"("infantry")", building, foreign));
    EXPECT_TRUE(json::parse(R"("farm")", hero, foreign));
    EXPECT_TRUE(json::parse(R"("")", hero, foreign));
    EXPECT_FALSE(json::parse(R"("edgar")", hero, foreign));
    OrNone<HeroId> second;
    // An empty word is refused for a plain HeroId but allowed where OrNone wraps it. A word from
    // another table is refused in both.
    EXPECT_FALSE(json::parse(R"("")", second, foreign));
    EXPECT_FALSE(json::parse(R"("edgar")", second, foreign));
    EXPECT_TRUE(json::parse(R"("farm")", second, foreign));
}

TEST(Reward, keeps_the_order_and_the_kinds_of_its_parts) {
    const std::string text =
        R"({"gold":5,"hero":2,"troops":{"infantry:2":7},"skill_card":"s_eye","food":1.5})";
    Reward reward;
    ASSERT_EQ(json::parse(text, reward), std::nullopt);
    // Writing the reward back gives the same text, so neither the order of the keys nor the
    // fraction 1.5 is lost.
    EXPECT_EQ(json::text(reward), text);
    EXPECT_EQ(reward, (Reward{{RewardKind::gold, 5},
                              {RewardKind::hero, 2},
                              Army{{{TroopType::infantry, 2}, 7}},
                              {RewardKind::skill_card, "s_eye"_id},
                              {RewardKind::food, 1.5}}));
    // The reward still holds the parts read above, and parsing replaces them. A number given as
    // text is read as 2, true counts as 1, and an unknown key is passed over.
    ASSERT_EQ(json::parse(R"({"hero":"2","old_key":[1],"hero_any":true})", reward), std::nullopt);
    EXPECT_EQ(reward, (Reward{{RewardKind::hero, 2}, {RewardKind::hero_any, 1}}));
}
