/*
 * Checks that a Toast finds out what it is about from its text alone. Fixed samples stand for the
 * kinds of message, among them one that belongs to none.
 */
#include "game/toast.h"

#include <gtest/gtest.h>

#include "base/format.h"
#include "tests/game/city.h"

TEST(Toast, is_known_by_its_words_whoever_sends_it) {
    using About = Toast::About;
    const struct {
        const char* text;
        About about;
    } CASES[] = {
        {"Готово: Ратуша, 3 ур.", About::built},
        {"Обучено: Воины × 40", About::trained},
        {"Исследование: Урожай, 2 ур.", About::researched},
        {"Награда: 500 дерево", About::reward},
        {"Эдгар Стойкий: уровень 5", About::hero_level},
        {"Набег! Гнездо гоблинов идёт на ваш город", About::raid},
        {"Гнездо гоблинов: отряд вернулся", About::nothing},
    };
    for (const auto& c : CASES) EXPECT_EQ(Toast(c.text).about, c.about) << c.text;

    for (const Race race : RACE_KEYS) {
        City city(race);
        // bw() may put the text into the words of the race, so the filled pattern has to be
        // recognised in each race's version.
        const std::string healed = city.state.bw(text::filled(Toast::HEALED, "Госпиталь", 40));
        EXPECT_EQ(Toast(healed).about, About::healed) << healed;
    }
}
