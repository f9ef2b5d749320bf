/*
 * Checks base64 in its standard form, with padding, and its URL form, without, in both directions.
 * Decoding is strict: bytes have one accepted spelling per form, and other texts give nullopt.
 */
#include "base/base64.h"

#include <gtest/gtest.h>

TEST(Base64, WritesAndReadsBothForms) {
    const struct {
        std::string bytes, standard, url;
    } CASES[] = {
        {"", "", ""},
        {"f", "Zg==", "Zg"},
        {"fo", "Zm8=", "Zm8"},
        {"foo", "Zm9v", "Zm9v"},
        {"\xFB\xEF\xFF\xFE", "++///g==", "--___g"},
    };
    for (const auto& c : CASES) {
        EXPECT_EQ(base64::encode(c.bytes), c.standard);
        EXPECT_EQ(base64::encode_url(c.bytes), c.url);
        EXPECT_EQ(base64::decode(c.standard), c.bytes);
        EXPECT_EQ(base64::decode_url(c.url), c.bytes);
    }
    std::string all;
    for (int i = 0; i < 256; ++i) all += static_cast<char>(i);
    EXPECT_EQ(base64::decode(base64::encode(all)), all);
}

TEST(Base64, RefusesEveryOtherSpelling) {
    // "Zh==" fails because one byte fills only two bits of the second character: g is 100000, but
    // h is 100001 and leaves a stray bit. "Zm9=" has such a bit in its third.
    for (const char* text :
         {"Zg", "Zg=", "Zh==", "Zm9=", "Z===", "====", "Zg==Zg==", "Zm 9", "Zm9v\n", "--__", "Zя="}) {
        EXPECT_EQ(base64::decode(text), std::nullopt) << text;
    }
    for (const char* text : {"Z", "Zh", "Zg==", "++//", "Zm9vZ"}) {
        EXPECT_EQ(base64::decode_url(text), std::nullopt) << text;
    }
}
