/*
 * Checks the text helpers on UTF-8 strings, mostly Cyrillic, from counting and cutting to changing
 * case, splitting and trimming. Tables pair an input with its result, and round trips such as
 * decode followed by encode show that nothing is lost or that bad bytes are replaced.
 */
#include "base/text.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

TEST(Text, counts_and_cuts_characters_not_bytes) {
    const std::string s = "Ёж и 🦔";
    // The six characters take 12 bytes: 2 for each letter, 1 for each space and 4 for the emoji.
    EXPECT_EQ(text::length(s), 6);
    EXPECT_EQ(text::cut(s, 2), "Ёж");
    EXPECT_EQ(text::cut(s, 100), s);
    EXPECT_EQ(text::encode(text::decode(s)), s);
}

TEST(Text, mends_what_is_not_utf_8) {
    const struct {
        std::string bytes;
        int characters;
        std::string mended;
    } CASES[] = {
        {"a\xFFz", 3, "a\uFFFDz"},
        {"\xD0", 1, "\uFFFD"},                                // cut off
        {"\xF0\x9F\xA6", 3, "\uFFFD\uFFFD\uFFFD"},            // cut off
        {"\xD0я", 2, "\uFFFDя"},                              // the next letter survives
        {"\xC0\x80", 2, "\uFFFD\uFFFD"},                      // a zero in two bytes
        {"\xED\xA0\x80", 3, "\uFFFD\uFFFD\uFFFD"},            // half of a pair of UTF-16
        {"\xF4\x90\x80\x80", 4, "\uFFFD\uFFFD\uFFFD\uFFFD"},  // beyond the last character
    };
    for (const auto& c : CASES) {
        EXPECT_FALSE(text::valid(c.bytes)) << c.mended;
        // A byte that fits no valid sequence counts as one character of its own, so three bytes of
        // a cut-off emoji give 3.
        EXPECT_EQ(text::length(c.bytes), c.characters) << c.mended;
        EXPECT_EQ(text::encode(text::decode(c.bytes)), c.mended);
        EXPECT_TRUE(text::valid(c.mended));
    }
    EXPECT_EQ(text::encode(std::u32string{0xD800}), "\uFFFD");
    // The s suffix keeps the zero inside the string; a plain literal would end there.
    EXPECT_TRUE(text::valid("a\0я\U0010FFFF"s));
}

TEST(Text, changes_case_both_ways) {
    const struct {
        std::string upper, lower;
    } CASES[] = {
        {"АЯЁ AZ 09 — ЇҐ", "аяё az 09 — їґ"},
        {"ÀÞ ×", "àþ ×"},
    };
    for (const auto& c : CASES) {
        EXPECT_EQ(text::lower(c.upper), c.lower);
        EXPECT_EQ(text::upper(c.lower), c.upper);
    }
    EXPECT_EQ(text::capitalized("ёлка И Ель"), "Ёлка И Ель");
    EXPECT_EQ(text::capitalized(""), "");
    // "÷" lies as far from "×" as "à" from "À", so a plain offset would wrongly change it.
    EXPECT_EQ(text::upper("÷ß"), "÷ß");
}

TEST(Text, splits_joins_and_trims) {
    using Pieces = std::vector<std::string>;
    EXPECT_EQ(text::split("a, б,, ", ", "), (Pieces{"a", "б,", ""}));
    EXPECT_EQ(text::split("", ","), Pieces{""});
    EXPECT_EQ(text::join(text::split(",я,", ","), ","), ",я,");
    EXPECT_EQ(text::join({}, ","), "");
    EXPECT_EQ(text::trim(" \t\r\nИмя героя \n"), "Имя героя");
    EXPECT_EQ(text::trim(" \n "), "");
    // The first 8 characters are "Раз два " and the space left at the end goes too.
    EXPECT_EQ(text::one_line(" \r\nРаз\nдва\rтри \nчетыре", 8), "Раз два");
}
