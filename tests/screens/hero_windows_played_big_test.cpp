#include <gtest/gtest.h>

#include "content/heroes.h"
#include "content/talents.h"
#include "engine/text_field.h"
#include "game/heroes/card_pick.h"
#include "game/heroes/heroes.h"
#include "game/heroes/skill_cards.h"
#include "game/heroes/talents.h"
#include "game/progress/shop.h"
#include "screens/windows/heroes/list.h"
#include "tests/screens/player.h"

namespace {

/// What chests hold follows from the second in which a game begins.
constexpr double START = 1'800'000'000;

/// Somebody who looks after his heroes by touches alone. What takes months he is given.
class Keeper : public dev::Player {
  public:
    explicit Keeper(const std::string& save)
        : dev::Player(session_app(), {.save = save, .audio = Audio::Output::NONE, .watched = false}) {}

    HeroId hero(std::size_t place) { return data().race_heroes(game().race).at(place)->id; }
    void look_at(HeroId id) {
        windows().open(window::heroes, HeroId());
        wait(0.1);
        press("Hero_" + std::string(id.text()));
    }

    /// Opens what is free every four hours, until it has brought what he waits for.
    template <class Test>
    bool open_chests_until(Test test) {
        constexpr int MONTHS = 6 * 180;
        for (int i = 0; i < MONTHS && !test(); ++i) {
            wait(4 * 3600, 1800);
            for (const Chest chest : {Chest::silver, Chest::gold}) {
                windows().open(window::summon, chest);
                wait(0.1);
                if (button("Открыть бесплатно")) press("SummonOne");
                leave_feast();
            }
            windows().close_all();
        }
        return test();
    }
    /// A new hero is celebrated over the whole screen.
    void leave_feast() {
        while (reads("НОВЫЙ ГЕРОЙ")) {
            wait(0.6);
            tap({800, 850});
        }
    }
    HeroId find(bool is_owned, int shards) {
        for (const Hero* const each : data().race_heroes(game().race))
            if (game().heroes.contains(each->id) == is_owned && rules::hero_sh(game(), each->id) >= shards)
                return each->id;
        return {};
    }
};

class HeroWindows : public testing::TestWithParam<Race> {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }
    SaveFolder folder;
};

INSTANTIATE_TEST_SUITE_P(, HeroWindows, testing::ValuesIn(RACE_KEYS),
                         [](const auto& race) { return std::string(name_of(race.param)); });

TEST_P(HeroWindows, lead_from_the_first_chest_to_the_last_star) {
    std::string heroes, skills;
    {
        Keeper player(folder.save());
        player.screen.clock.freeze(START);
        player.press("choose_" + std::string(name_of(GetParam())));
        player.press("play");
        GameState& game = player.game();

        ASSERT_TRUE(player.open_chests_until([&] { return game.heroes.size() > 1; }));
        ASSERT_TRUE(player.open_chests_until([&] { return !player.find(false, 10).empty(); }));
        const HeroId whole = player.find(false, 10);
        player.look_at(whole);
        player.press("HeroUnlock");
        player.leave_feast();
        EXPECT_TRUE(game.heroes.contains(whole));
        EXPECT_TRUE(player.reads("✓ Новый герой"));

        ASSERT_TRUE(player.open_chests_until([&] { return !player.find(true, 10).empty(); }));
        const HeroId star = player.find(true, 10);
        player.look_at(star);
        player.press("HeroStar");
        EXPECT_EQ(game.heroes.at(star).stars, 2);
        EXPECT_TRUE(player.reads("✓ 2★"));

        const HeroId epic = player.hero(2);
        game.heroes[epic] = {.level = 20, .stars = 1, .shards = 3};
        game.hero_tokens[Rarity::epic] = 12;
        player.look_at(epic);
        player.press_text("Общие знаки эпических: 12 → взять 7");
        EXPECT_EQ(game.heroes.at(epic).shards, 10);
        game.heroes[epic].stars = 5;
        game.heroes[epic].shards = 108;
        game.touch();
        player.wait(0.1);
        player.press("HeroStar");
        EXPECT_TRUE(player.reads("Звёзды 6 / 6 · предел"));
        const int medals = game.medals;
        player.press("HeroMelt");
        EXPECT_EQ(game.medals, medals + 8);

        game.artifacts = {{"dawn_blade", 1}};
        game.touch();
        player.wait(0.1);
        player.press("Wear_dawn_blade");
        player.look_at(star);
        player.press("Wear_dawn_blade");
        EXPECT_EQ(game.heroes.at(star).artifact, "dawn_blade");
        EXPECT_TRUE(game.heroes.at(epic).artifact.empty());

        player.look_at(epic);
        player.press_text("Таланты");
        const std::string branch(rules::hero_branches(epic)[0]->id.text());
        for (const char* const node : {"_0", "_0", "_1"}) player.press("Talent_" + branch + node);
        EXPECT_EQ(rules::talent_used(game, epic), 3);

        player.press_text("Умения");
        player.press("SkillHall");
        while (rules::pick_list(game, epic).size() < 2) {
            player.wait(86400, 21600);
            player.press("SkillSummon1");
        }
        player.press("close");
        player.press("SkillPick");
        const CardSlots picked = rules::card_slots(game, epic);
        EXPECT_FALSE(picked[1].empty() || picked[2].empty());
        player.press("SkillSlot2");
        player.press("SkillEquip");
        EXPECT_TRUE(rules::card_slots(game, epic)[2].empty());
        player.press("SkillEquip");
        EXPECT_EQ(rules::card_slots(game, epic), picked);

        game.gems = 1000;
        player.windows().open(window::shop, ShopTab::shop);
        player.wait(0.1);
        player.press("Buy_" + std::string(rules::shop_offers(game)[0]->id.text()));
        EXPECT_TRUE(player.button("Куплено"));

        player.windows().open(window::profile, std::nullopt);
        player.wait(0.1);
        player.press("ProfileAvatar");
        player.press("Face_" + std::string(epic.text()));
        player.press("AvatarSave");
        player.press("ProfileRename");
        player.seen<TextField>("rename_text")->set_text("");
        player.type("rename_text", "Ёж Иглович");
        player.press("rename_ok");
        EXPECT_TRUE(player.reads("Ёж Иглович"));
        EXPECT_TRUE(player.reads("Имя уже меняли"));

        session_app().closing();
        heroes = json::text(game.heroes);
        skills = json::text(game.skills);
    }
    Keeper again(folder.save());
    const GameState& game = again.game();
    EXPECT_EQ(json::text(game.heroes), heroes);
    EXPECT_EQ(json::text(game.skills), skills);
    EXPECT_EQ(game.pname, "Ёж Иглович");
    EXPECT_EQ(rules::ruler_prof(game).avatar.text(), "h:" + std::string(again.hero(2).text()));
    ASSERT_TRUE(game.daily.shop);
    EXPECT_EQ(game.daily.shop->bought.size(), 1);
}

}  // namespace
