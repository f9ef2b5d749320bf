/*
 * Checks the digests against known results, random bytes and their comparison, and the views that
 * show numbers as bytes and back.
 */
#include "base/digest.h"

#include <gtest/gtest.h>

#include "base/bytes.h"

TEST(Digest, matches_published_values) {
    using digest::hex;
    EXPECT_EQ(hex(digest::md5("")), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(hex(digest::md5("message digest")), "f96b697d7cb7938d525a2f31aaf161d0");
    EXPECT_EQ(hex(digest::sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(hex(digest::hmac_sha256("Jefe", "what do ya want for nothing?")),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    EXPECT_EQ(hex(digest::hmac_sha256({}, {})),
              "b613679a0814d9ec772f95d778c35fc5ff1697c493715653c6c712144292c5ad");
}

TEST(Digest, secrets_differ_and_compare_whole) {
    const std::string a = digest::random_bytes(32), b = digest::random_bytes(32);
    EXPECT_EQ(a.size(), 32u);
    EXPECT_FALSE(digest::same(a, b));
    // The copy lies elsewhere in memory, so contents are compared and not addresses. Below, a
    // matching beginning of 31 bytes is not enough.
    EXPECT_TRUE(digest::same(a, std::string(a)));
    EXPECT_FALSE(digest::same(a, a.substr(0, 31)));
    EXPECT_TRUE(digest::same("", {}));
}

TEST(Bytes, look_at_numbers_and_back) {
    const std::vector<std::uint8_t> grid{0, 200, 7};
    const std::string_view seen = bytes::of(grid);
    // The length is given because the first byte is zero, which would otherwise end the text at
    // once. 200 is C8 in hexadecimal.
    EXPECT_EQ(seen, std::string_view("\0\xC8\x07", 3));
    EXPECT_TRUE(std::ranges::equal(bytes::numbers(seen), grid));
}
