#include <gtest/gtest.h>

#include "content/heroes.h"
#include "engine/text_field.h"
#include "screens/dev/stage.h"
#include "screens/windows/heroes/list.h"
#include "tests/screens/player.h"

namespace {

class HeroWindowsAlone : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    template <class... Arguments>
    void open(const Arguments&... arguments) {
        player.windows().open(arguments...);
        player.wait(0.1);
    }

    dev::Stage stage{session_app()};
    dev::Player& player = stage.alone({"race=humans"});
    GameState& game = player.game();
};

TEST_F(HeroWindowsAlone, begin_with_a_hero_whom_the_player_has) {
    open(window::heroes, HeroId("tilda"));
    EXPECT_TRUE(player.reads("Эдгар Стойкий"));
    player.press("Hero_tilda");
    EXPECT_TRUE(player.reads("Тильда Искра"));
    EXPECT_TRUE(player.reads("Где взять: "));

    player.press("HeroRarity");
    player.press("HeroTroop");
    EXPECT_TRUE(player.reads("Таких героев нет")) << "the legendary one flies";
    EXPECT_TRUE(player.reads("Тильда Искра"));
    open(window::heroes, HeroId());
    EXPECT_TRUE(player.reads("Эдгар Стойкий"));
}

TEST_F(HeroWindowsAlone, keep_what_is_searched_until_the_player_turns_elsewhere) {
    game.heroes["edgar"].level = 20;
    game.heroes["tilda"] = {.level = 20, .stars = 1};
    open(window::heroes, HeroId("edgar"));
    player.press("HeroTab_skills");
    player.press("SkillSlot1");
    player.type("SkillSearch", " ДУХ ");
    const auto finds_one = [this] {
        return player.seen("SkillTile_s_spirit") && !player.seen("SkillTile_s_steel");
    };
    EXPECT_TRUE(finds_one());
    game.touch();
    player.wait(0.1);
    EXPECT_TRUE(finds_one());
    EXPECT_EQ(player.seen<TextField>("SkillSearch")->text(), " ДУХ ");
    player.press("Hero_tilda");
    player.press("SkillSlot1");
    EXPECT_TRUE(player.seen("SkillTile_s_steel"));
}

TEST_F(HeroWindowsAlone, show_of_strangers_only_what_is_known) {
    MapObject city;
    city.race = Race::orcs;
    city.power = 1234;
    open(window::profile, rules::seen_profile(city));
    EXPECT_TRUE(player.reads("Правитель"));
    EXPECT_TRUE(player.reads("1234"));
    EXPECT_TRUE(player.reads("появится, когда сервер"));
    EXPECT_FALSE(player.reads("Победы над игроками"));
    EXPECT_FALSE(player.seen("ProfileRename"));
}

TEST_F(HeroWindowsAlone, keep_an_avatar_that_was_picked_but_not_saved) {
    game.heroes["tilda"] = {.stars = 1};
    open(window::avatar);
    player.press("Face_tilda");
    player.press("close");
    EXPECT_EQ(rules::ruler_prof(game).avatar.text(), "h:edgar");
    open(window::avatar);
    player.press("AvatarSave");
    EXPECT_EQ(rules::ruler_prof(game).avatar.text(), "h:tilda");
    EXPECT_TRUE(player.reads("Профиль правителя"));
}

class Renaming : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }
    void write(const std::string& name) {
        player.windows().open(window::rename);
        player.wait(0.1);
        player.seen<TextField>("rename_text")->set_text("");
        player.type("rename_text", name);
    }

    dev::Stage stage{session_app()};
    dev::Player& player = stage.settle();
};

TEST_F(Renaming, tells_at_once_what_is_wrong) {
    write("Ёж");
    EXPECT_TRUE(player.reads("Имя — от 3 до 16 знаков"));
    player.type("rename_text", "ик");
    EXPECT_FALSE(player.reads("Имя — от 3 до 16 знаков"));
    stage.kingdom.orders = {.after = 1, .refusal = "Имя занято"};
    player.press("rename_ok");
    EXPECT_FALSE(player.seen<Button>("rename_ok")->enabled());
    player.wait(1);
    EXPECT_TRUE(player.reads("Имя занято"));
    EXPECT_EQ(player.seen<TextField>("rename_text")->text(), "Ёжик");
}

TEST_F(Renaming, goes_on_when_its_window_is_closed) {
    write("Ёжик");
    stage.kingdom.orders = {.after = 1};
    player.press("rename_ok");
    player.press("close");
    player.wait(1);
    EXPECT_EQ(player.game().pname, "Ёжик");
    EXPECT_FALSE(player.windows().is_open());
}

}  // namespace
