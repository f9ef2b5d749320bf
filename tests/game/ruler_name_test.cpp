/*
 * Checks which names a ruler may bear and how names are brought to one form. name_check returns
 * the reason for a refusal, or an empty text for a good name.
 */
#include "game/progress/ruler_name.h"

#include <gtest/gtest.h>

#include "content/data.h"

TEST(RulerName, is_refused_with_a_reason) {
    use_data(Data::load("data"));
    const char* const length = "Имя — от 3 до 16 знаков";
    const char* const blanks = "Без пробелов в начале, в конце и двойных";
    const char* const signs = "Только буквы, цифры, пробел, «-» и «_»";
    // Length is counted in letters, not bytes: «Ян» takes four bytes in UTF-8 and is still too
    // short.
    for (const auto& [name, why] : {std::pair{"Ёж_Иваныч-2 x", ""},
                                    {"Ян", length},
                                    {"Семнадцатьбуквами", length},
                                    {" Иван", blanks},
                                    {"Иван ", blanks},
                                    {"Иван  Грозный", blanks},
                                    {"Иван!", signs},
                                    {"Ivań", signs},
                                    {"X\xff\xffy", signs}})
        EXPECT_EQ(rules::name_check(name), why) << name;
    const std::string& root = data().bad_roots.front();
    EXPECT_EQ(rules::name_check("э-" + root), "Такое имя нельзя");
}

TEST(RulerName, is_the_same_however_it_is_written) {
    // Latin letters and digits turn into the Cyrillic ones they resemble, separators vanish and
    // repeated letters merge: «Ppо0o» becomes «ррооо» and then «ро».
    for (const auto& [name, norm] :
         {std::pair{"Ppо0o", "ро"}, {"АЛЁНА", "алена"}, {"Mope-3", "морез"}, {"К  о_т", "кот"}, {"-_ ", ""}})
        EXPECT_EQ(rules::name_norm(name), norm) << name;
}
