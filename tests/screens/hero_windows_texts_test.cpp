#include <gtest/gtest.h>

#include "content/heroes.h"
#include "game/heroes/skill_cards.h"
#include "screens/windows/heroes/card_texts.h"
#include "screens/windows/heroes/hero_texts.h"
#include "screens/windows/heroes/odds.h"
#include "tests/game/city.h"

namespace {

class HeroTexts : public testing::Test {
  protected:
    static const Hero& hero(HeroId id) { return data().heroes.at(id); }
    static const SkillCard& card(CardId id) { return data().cards.at(id); }

    City city;
};

TEST_F(HeroTexts, tell_a_skill_in_one_line) {
    for (const auto& [description, line] :
         {std::pair("Удар (по лучникам и магам): конница прорывается к стрелкам, а без них рубит всех подряд",
                    "Удар: конница прорывается к стрелкам"),
          {"Сон: враг спит; потом бежит, если может", "Сон: враг спит"},
          {"Стрелы летят во всех врагов перед героем и не дают им подойти",
           "Стрелы летят во всех врагов перед героем"},
          {"Стрелы летят и жгут", "Стрелы летят и жгут"},
          {": без начала", ": без начала"},
          {"", ""}})
        EXPECT_EQ(hero_texts::skill_short(description), line);
}

TEST_F(HeroTexts, send_players_only_where_heroes_are) {
    EXPECT_EQ(hero_texts::where(hero("rowena")),
              "награда за главу 1; знаки и герой целиком — серебряный и золотой сундук");
    EXPECT_EQ(hero_texts::where(hero("aldren")),
              "награда за главу 4; путь новичка, день 7; знаки и герой целиком — золотой сундук; общие знаки "
              "эпических героев");
    EXPECT_EQ(hero_texts::where(hero("edgar")), "знаки и герой целиком — серебряный и золотой сундук");
}

TEST_F(HeroTexts, confirm_a_command_without_the_name_that_stands_beside_it) {
    const std::string name = "Тильда Искра";
    for (const auto& [told, note] :
         {std::pair("Новый герой: Тильда Искра", "✓ Новый герой"),
          {"Тильда Искра: 3★", "✓ 3★"},
          {"знаки героя Тильда Искра × 7", "✓ знаки × 7"},
          {"медали × 10 (знаки героя Тильда Искра на пределе звёзд)", "✓ медали × 10"}})
        EXPECT_EQ(hero_texts::note(told, name), note);
}

TEST_F(HeroTexts, say_who_can_grow) {
    GameState& state = city.state;
    state.hero_shards["tilda"] = 9;
    state.heroes["edgar"] = {.level = 2, .stars = 1, .talents = {{{"Пехота", 0}, 2}}};
    const auto told = [&](HeroId id) {
        const auto [text, ready] = hero_texts::growth(state, id);
        return text + (ready ? "!" : "");
    };
    EXPECT_EQ(told("tilda"), "знаки 9/10");
    state.hero_shards["tilda"] = 10;
    EXPECT_EQ(told("tilda"), "знаки 10/10!");
    EXPECT_EQ(told("edgar"), "");
    state.heroes["edgar"].level = 5;
    EXPECT_EQ(told("edgar"), "очки талантов: 3!");
    state.heroes["edgar"].shards = 10;
    EXPECT_EQ(told("edgar"), "звезда готова\nочки талантов: 3!");
}

TEST_F(HeroTexts, tell_when_a_card_acts_and_whom_it_reaches) {
    struct Case {
        CardId id;
        int level;
        const char *type, *form;
    };
    const Case cases[] = {
        {"s_frost", 3, "шанс 7,5 % при обычном ударе", "круг у цели, радиус 2, до 2 отрядов"},
        {"s_whirl", 1, "шанс 10 % при обычном ударе", "веер 120° к цели, радиус 2,5, до 3 отрядов"},
        {"s_counter", 1, "шанс 10 % когда отряд получил урон", "одна цель отряда"},
        {"s_echo", 5, "шанс 60 % после родного умения", "одна цель отряда"},
        {"s_hymn", 1, "раз в 12 с боя", "круг у героя, радиус 3: свой и до 2 союзных"},
        {"s_bandage", 1, "один раз, когда в отряде меньше 50 %", "свой отряд"},
        {"s_steel", 1, "действует всегда", "без области — действует на отряд героя"},
        {"s_forge", 1, "действует всегда", "меняет форму родного умения: +1 отряд в том же радиусе"}};
    for (const auto& [id, level, type, form] : cases) {
        EXPECT_EQ(card_texts::type_text(card(id), level), type);
        EXPECT_EQ(card_texts::form_text(card(id)), form);
    }
    SkillCard fading = card("s_frost");
    fading.target->falloff = 0.15;
    EXPECT_EQ(card_texts::form_text(fading),
              "круг у цели, радиус 2, до 2 отрядов, −15 % за каждый следующий");
    EXPECT_EQ(card_texts::search_form("  ЁЛКА "), "елка");
}

TEST_F(HeroTexts, warn_of_rage_that_is_lost) {
    GameState& state = city.state;
    state.heroes["rowena"] = {.level = 40, .stars = 1, .talents = {{{"Кавалерия", 4}, 3}}};
    EXPECT_EQ(card_texts::cap_text(state, "rowena"), "");
    state.skills["s_first"] = {5, 0};
    rules::skill_equip(state, "rowena", 1, "s_first");
    EXPECT_EQ(card_texts::cap_text(state, "rowena"), "");
    state.heroes["rowena"].talents[{"Натиск", 1}] = 5;
    EXPECT_TRUE(
        card_texts::cap_text(state, "rowena").starts_with("Упирается в предел: стартовая ярость 500 ("));
}

TEST_F(HeroTexts, name_what_chests_give) {
    const auto give = [](std::string_view text) {
        Give give;
        EXPECT_EQ(json::parse(text, give), std::nullopt);
        return odds::give_text(give);
    };
    EXPECT_EQ(give(R"({"hero":"epic"})"), "Эпический герой целиком");
    EXPECT_EQ(give(R"({"shard_rare":3})"), "Знак редкого героя ×3");
    EXPECT_EQ(give(R"({"food":1000,"wood":1000})"), "Еда 1 000 и дерево 1 000");
    EXPECT_EQ(give(R"({"stone":1234567})"), "Камень 1 234 567");
    EXPECT_EQ(give(R"({"speedup_5":1})"), "Ускоритель 5 мин");
    EXPECT_EQ(give(R"({"speedup_5":2,"medal":5})"), "Ускоритель 5 мин ×2 и Медали героя ×5");
    EXPECT_EQ(
        odds::guarantees(Chest::gold).at(1),
        "С 45-го золотого без легендарного — +2 % за каждый; 60-й без легендарного — легендарный герой");
}

}  // namespace
