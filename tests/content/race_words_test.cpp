/*
 * Tests how the names of buildings in Russian sentences are swapped for those of a race in the
 * fitting grammatical case. A small set of forms is parsed from JSON and turned into RaceWords,
 * and rewrite() is then tried on short texts. One test covers the choice of case and the bounds of
 * a match, the other the texts that must stay as they are.
 */
#include "content/race_words.h"

#include <gtest/gtest.h>

namespace {

/// The elves' words end in the number of their case, so that each choice can be seen.
RaceWords small_set() {
    BuildingFormsTable table;
    // The forms run from 0 to 5: nominative, genitive, dative, accusative, instrumental,
    // prepositional. Some look alike: Рынок is both 0 and 3, Стене both 2 and 5, so the word
    // before must decide.
    const auto fault = json::parse(R"({
        "_": "notes",
        "market": {"humans": ["Рынок", "Рынка", "Рынку", "Рынок", "Рынком", "Рынке"],
                   "elves": ["Торг-0", "Торг-1", "Торг-2", "Торг-3", "Торг-4", "Торг-5"],
                   "dwarves": ["Малый рынок", "Малого рынка", "Малому рынку", "Малый рынок", "Малым рынком", "Малом рынке"]},
        "wall": {"humans": ["Стена", "Стены", "Стене", "Стену", "Стеной", "Стене"],
                 "elves": ["Ель-0", "Ель-1", "Ель-2", "Ель-3", "Ель-4", "Ель-5"]},
        "tower": {"humans": ["Башня", "Башни", "Башне", "Башню", "Башней", "Башне"],
                  "elves": ["Дуб-0", "Дуб-1", "Дуб-2", "Дуб-3", "Дуб-4", "Дуб-5"]},
        "watchtower": {"humans": ["Башня стражи", "Башни стражи", "Башне стражи", "Башню стражи", "Башней стражи", "Башне стражи"],
                       "elves": ["Клён-0", "Клён-1", "Клён-2", "Клён-3", "Клён-4", "Клён-5"]}})",
                                   table, {.known_keys_only = true});
    EXPECT_EQ(fault, std::nullopt);
    return RaceWords(table);
}

}  // namespace

TEST(RaceWords, choose_the_case_by_the_word_before) {
    const RaceWords words = small_set();
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"Рынок открыт", "Торг-0 открыт"},
        {"Постройте рынок", "Постройте торг-3"},
        {"Пора построить рынок, стену и башню", "Пора построить торг-3, ель-3 и дуб-3"},
        {"Идите на рынок", "Идите на торг-3"},
        {"Нужно: Рынок 3, Стена 4", "Нужно: Торг-0 3, Ель-0 4"},
        {"к стене", "к ель-2"},
        {"о стене", "о ель-5"},
        {"Стене нужен ремонт", "Ель-2 нужен ремонт"},
        {"до рынок", "до торг-1"},
        {"с рынок", "с торг-0"},
        {"к рынка", "к торг-1"},
        {"У  (рынок)", "У  (торг-0)"},
        {"рынок рынок", "торг-0 торг-0"},
        {"Башня стражи и башня стражников", "Клён-0 и дуб-0 стражников"},
        {"рынок-ярмарка, подрынок, рынки, РЫНОК", "рынок-ярмарка, подрынок, рынки, РЫНОК"},
    };
    // A verb's accusative carries through a list, and a capital first letter is kept. The longer
    // name wins: Башня стражи is one building, not a tower. Parts of words, hyphenated words and
    // forms outside the table stay.
    for (const auto& [text, expected] : cases) EXPECT_EQ(words.rewrite(text, Race::elves), expected) << text;
}

TEST(RaceWords, leave_what_needs_no_change) {
    const RaceWords words = small_set();
    // The texts are in the humans' words already, and the set has no forms for orcs.
    for (const Race race : {Race::none, Race::humans, Race::orcs})
        EXPECT_EQ(words.rewrite("Постройте рынок", race), "Постройте рынок");
    // Dwarves have a word for the market but none for the wall, so стены stays.
    EXPECT_EQ(words.rewrite("Постройте рынок у стены", Race::dwarves), "Постройте малый рынок у стены");
    // The dwarves' name contains the humans' one. Where it already stands in full it must not grow
    // a second малый.
    EXPECT_EQ(words.rewrite("Ваш Малый рынок и рынок", Race::dwarves), "Ваш Малый рынок и малый рынок");
    EXPECT_EQ(RaceWords().rewrite("Постройте рынок", Race::elves), "Постройте рынок");
}
