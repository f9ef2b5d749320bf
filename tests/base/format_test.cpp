/*
 * Checks the texts shown to players: amounts, durations and sentences with places to fill.
 * Sentences written in the code are filled directly, while those wrapped in FromTable are checked
 * against the arguments when they are used. could_be goes the other way and tells whether a text
 * may have come from a sentence.
 */
#include "base/format.h"

#include <gtest/gtest.h>

#include <limits>

#include "base/log.h"

TEST(Format, writes_amounts) {
    // Halves round away from zero, and grouping starts at five digits, judged after rounding:
    // 9999.5 becomes 10 000, but 999.6 becomes 1000. What rounds to zero loses its minus.
    const struct {
        double value;
        const char* text;
    } CASES[] = {
        {9999, "9999"},
        {10000, "10 000"},
        {12345, "12 345"},
        {1000000, "1 000 000"},
        {-12345, "−12 345"},
        {-0.4, "0"},
        {2.5, "3"},
        {-2.5, "−3"},
        {999.6, "1000"},
        {9999.5, "10 000"},
        {1e15, "1 000 000 000 000 000"},
    };
    for (const auto& c : CASES) EXPECT_EQ(text::fmt(c.value), c.text);
}

TEST(Format, writes_durations) {
    constexpr double DAY = 86400;
    // Parts of a second count as a whole one, so 59.5 is already 1:00. From an hour on seconds are
    // dropped, and from 48 hours on days are shown.
    const struct {
        double seconds;
        const char* text;
    } CASES[] = {
        {-5, "0 с"},
        {0.2, "1 с"},
        {59.5, "1:00"},
        {3599, "59:59"},
        {3600, "1 ч 00 мин"},
        {3660, "1 ч 01 мин"},
        {DAY, "24 ч 00 мин"},
        {2 * DAY - 1, "47 ч 59 мин"},
        {2 * DAY, "2 д 0 ч"},
        {3 * DAY + 7200, "3 д 2 ч"},
        {std::numeric_limits<double>::quiet_NaN(), "0 с"},
    };
    for (const auto& c : CASES) EXPECT_EQ(text::fmt_time(c.seconds), c.text);
    EXPECT_TRUE(text::fmt_time(std::numeric_limits<double>::infinity()).ends_with(" ч"));
}

TEST(Format, fills_sentences) {
    // The percent signs in an argument must come out as they are and not be read as places to
    // fill.
    const std::string name = "100%s %d";
    EXPECT_EQ(text::filled("%s: %+d%%, %02d из %.1f", name, 5, 7u, 2.25f), "100%s %d: +5%, 07 из 2.2");
    EXPECT_EQ(text::filled("%s и %.2f", 12LL, 3), "12 и 3.00");
    EXPECT_EQ(text::filled("без мест"), "без мест");
    EXPECT_EQ(text::filled("%s|%s", std::string_view("a\0b", 3), "").size(), 4u);
}

TEST(Format, tells_which_sentence_was_filled) {
    const struct {
        const char* text;
        const char* sentence;
        bool could_be;
    } CASES[] = {
        {"Эдгар: уровень 12", "%s: уровень %d", true},
        {"Эдгар: уровень 12 и выше", "%s: уровень %d", false},
        {": уровень 12", "%s: уровень %d", false},
        {"Эдгар: уровень ", "%s: уровень %d", false},
        {"Месть! Гнездо! Орда идёт", "%s! %s идёт", true},
        {"Награда: дерево, 5", "Награда: %s", true},
        {"Награда", "Награда", true},
    };
    for (const auto& c : CASES) EXPECT_EQ(text::could_be(c.text, c.sentence), c.could_be) << c.text;
}

TEST(Format, leaves_a_table_sentence_that_does_not_fit) {
    int errors = 0;
    logs::set_sink([&](logs::Level level, std::string_view) { errors += level == logs::Level::error; });
    EXPECT_EQ(text::filled(text::FromTable{"+%d%% (%s)"}, 5, "Ир"), "+5% (Ир)");
    EXPECT_EQ(errors, 0);

    // Too few places, a wrong type, too many places, or directives that are not allowed. Each of
    // them returns the sentence unfilled and logs one error.
    const char* const WRONG[] = {"%d",   "%d %d",   "%d %s %s",         "%d %q",
                                 "%d %", "%d %.2s", "%99999999999d %s", "%s %n"};
    for (const char* sentence : WRONG) EXPECT_EQ(text::filled(text::FromTable{sentence}, 5, "Ир"), sentence);
    EXPECT_EQ(errors, std::ssize(WRONG));
    // The sink refers to the local errors and must not outlive this test.
    logs::set_sink({});
}
