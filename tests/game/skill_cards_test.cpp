#include "game/heroes/skill_cards.h"

#include <gtest/gtest.h>

#include "city.h"
#include "content/heroes.h"
#include "game/heroes/card_pick.h"
#include "game/heroes/heroes.h"

namespace {

/// A player with two heroes at home and some cards.
struct Hall : City {
    Hall() {
        state.heroes = {{"edgar", {.level = 20, .stars = 1}}, {"rowena", {.level = 19, .stars = 1}}};
        state.skills = {{"s_steel", {3, 9}}, {"s_frost", {1, 0}}, {"s_stride", {5, 0}}};
    }
    std::string equip(HeroId hero, int slot, CardId card) {
        return rules::skill_equip(state, hero, slot, card).text;
    }
    /// What the heroes wear: "edgar s_steel, rowena s_frost".
    std::string worn() const {
        std::string worn;
        for (const auto& [id, hero] : state.heroes)
            for (const CardId card : rules::card_slots(state, id))
                if (!card.empty()) worn += std::string(id.text()) + ' ' + std::string(card.text()) + ", ";
        return worn.substr(0, worn.size() - std::min<std::size_t>(2, worn.size()));
    }
};

}  // namespace

TEST(SkillCards, change_places_and_heroes) {
    Hall hall;
    EXPECT_EQ(hall.equip("edgar", 1, "s_steel"), "«Калёная сталь» — на Эдгар Стойкий");
    EXPECT_EQ(hall.equip("edgar", 2, "s_steel"), "«Калёная сталь» — на Эдгар Стойкий");
    EXPECT_EQ(hall.worn(), "edgar s_steel");
    hall.equip("edgar", 1, "s_frost");
    hall.equip("rowena", 1, "s_steel");
    EXPECT_EQ(hall.worn(), "edgar s_frost, rowena s_steel");
    EXPECT_EQ(rules::skill_unequip(hall.state, "edgar", 2).text, "Ячейка пуста");
    EXPECT_EQ(rules::skill_unequip(hall.state, "edgar", 1).text, "Карта снята");
    EXPECT_EQ(hall.worn(), "rowena s_steel");
}

TEST(SkillCards, stay_where_they_may_not_go) {
    Hall hall;
    struct Case {
        const char* hero;
        int slot;
        const char* card;
        const char* why;
    };
    const Case cases[] = {{"tilda", 1, "s_steel", "Нет такого героя"},
                          {"edgar", 0, "s_steel", "Родное умение снять нельзя"},
                          {"edgar", 3, "s_steel", "Нет такой ячейки"},
                          {"edgar", -1, "s_steel", "Нет такой ячейки"},
                          {"rowena", 2, "s_steel", "Ячейка закрыта до ур. 20"},
                          {"edgar", 1, "s_eye", "Нет такой карты"},
                          {"edgar", 1, "", "Нет такой карты"}};
    for (const auto& [hero, slot, card, why] : cases) EXPECT_EQ(hall.equip(hero, slot, card), why) << slot;

    hall.equip("rowena", 1, "s_steel");
    hall.state.marches = {{.id = "m1", .squads = {{.hero = "edgar", .hero2 = "rowena"}}}};
    EXPECT_EQ(hall.equip("rowena", 1, "s_frost"), "Герой в походе");
    EXPECT_EQ(rules::skill_unequip(hall.state, "rowena", 1).text, "Герой в походе");
    hall.state.marches = {{.id = "m1", .hero2 = "rowena"}};
    EXPECT_EQ(hall.equip("edgar", 1, "s_steel"), "Герой в походе") << "she wears it out there";
    EXPECT_EQ(hall.worn(), "rowena s_steel");
}

TEST(SkillCards, grow_by_shards_mana_and_books) {
    Hall hall;
    SummonState& summon = hall.state.daily.summon;
    const auto raise = [&](CardId card) { return rules::skill_upgrade(hall.state, card).text; };
    const auto read = [&](int count) { return rules::skill_book(hall.state, "s_steel", count).text; };
    EXPECT_EQ(raise("s_steel"), "Не хватает осколков: 9 из 40");
    EXPECT_EQ(read(1), "Нет книг");
    summon.books = 31;
    EXPECT_EQ(read(32), "Книг только 31");
    EXPECT_EQ(read(1), "«Калёная сталь»: +1 осколок");
    EXPECT_EQ(read(2), "«Калёная сталь»: +2 осколка");
    EXPECT_EQ(read(28), "«Калёная сталь»: +28 осколков");
    EXPECT_EQ(summon.books, 0);
    hall.state.resources[Resource::mana] = 3999.9;
    EXPECT_EQ(raise("s_steel"), "Не хватает маны: 3999 из 4000");
    hall.state.resources[Resource::mana] = 4001;
    EXPECT_EQ(raise("s_steel"), "«Калёная сталь» — ур. 4");
    EXPECT_EQ(hall.state.resources.at(Resource::mana), 1);
    EXPECT_EQ(hall.state.skills.at("s_steel"), (CardRecord{4, 0}));
    EXPECT_EQ(raise("s_stride"), "Карта уже 5-го уровня");
    EXPECT_EQ(raise("s_eye"), "Нет такой карты");
}

TEST(SkillCards, work_for_their_hero) {
    Hall hall;
    HeroRecord& edgar = hall.state.heroes["edgar"];
    edgar.cards = {{"", "s_steel", "s_stride"}};
    const auto cards = rules::battle_cards(hall.state, "edgar", false);
    ASSERT_EQ(cards.size(), 2U);
    EXPECT_EQ(cards.front().level, 3);
    EXPECT_NEAR(cards.front().value, 0.055, 1e-12);
    EXPECT_NEAR(rules::card_passive(hall.state, "edgar", CardKind::march_speed), 0.12, 1e-12);

    hall.tables.game.skills.second_slots = 1;
    EXPECT_EQ(rules::battle_cards(hall.state, "edgar", true).size(), 1U);
    edgar.level = 19;
    EXPECT_EQ(rules::battle_cards(hall.state, "edgar", false).size(), 1U);
    edgar.level = 4;
    EXPECT_TRUE(rules::battle_cards(hall.state, "edgar", false).empty());
}

TEST(SkillCards, say_what_they_do) {
    Hall hall;
    const auto text = [](CardId card, int level) { return rules::card_text(data().cards.at(card), level); };
    EXPECT_EQ(text("s_steel", 1), "Атака отряда выше на 3%.");
    EXPECT_EQ(text("s_steel", 3), "Атака отряда выше на 5,5%.");
    EXPECT_EQ(text("s_first", 2), "Герой начинает бой с запасом ярости: +200.");
    EXPECT_EQ(text("s_frost", 3),
              "С шансом 7,5% обычный удар студит врага: несколько секунд он бьёт слабее.");
    EXPECT_EQ(text("s_whirl", 2),
              "С шансом 10% обычный удар задевает всех перед героем: урон — удар отряда × 0,38.");
}

TEST(SkillCards, are_picked_by_the_heros_role) {
    Hall hall;
    GameState& state = hall.state;
    const auto picked = [&](HeroId hero, std::size_t most) {
        std::string ids;
        for (const CardId card : rules::pick_list(state, hero))
            if (most-- > 0)
                ids += std::string(card.text()) + ' ';
            else
                break;
        return ids;
    };
    state.skills.clear();
    for (const SkillCard& card : data().cards) state.skills[card.id] = {};
    EXPECT_EQ(picked("edgar", 2), "s_hymn s_counter ");
    EXPECT_EQ(picked("rowena", 3), "s_echo s_whirl s_feast ") << "the first two are equally good";
    state.skills["s_whirl"].level = 2;
    EXPECT_EQ(picked("rowena", 2), "s_whirl s_echo ");
    hall.equip("edgar", 1, "s_echo");
    EXPECT_EQ(picked("rowena", 1), "s_whirl ") << "it is left to who wears it";

    state.skills = {{"s_stride", {5, 0}}, {"s_feast", {}}, {"s_grove", {}}};
    EXPECT_EQ(picked("edgar", 9), "s_grove ") << "one of a family, and nothing that only helps on the way";
    EXPECT_EQ(picked("rowena", 9), "s_feast s_stride ");
}
