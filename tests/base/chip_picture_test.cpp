/*
 * Checks that a ChipPicture with its chain of ever smaller sizes survives pack and unpack, and
 * that unpack refuses files that are cut short or whose first bytes were changed.
 */
#include "base/chip_picture.h"

#include <gtest/gtest.h>

#include "base/digest.h"

TEST(ChipPicture, gives_back_what_was_packed) {
    using Kind = ChipPicture::Kind;
    // The bytes are the sum over the sizes, with sides halved down to no less than 1. Blocks cover
    // 4 x 4 pixels and are rounded up: 10 x 6 takes 3 * 2 blocks of 16 bytes. Grey 5 x 3 takes 15,
    // then 2 x 1, then 1.
    struct {
        Kind kind;
        int width, height, sizes;
        std::size_t bytes;
    } constexpr CASES[] = {{Kind::blocks, 16, 16, 5, (16 + 4 + 1 + 1 + 1) * 8},
                           {Kind::clear_blocks, 10, 6, 1, 3 * 2 * 16},
                           {Kind::grey, 5, 3, 3, 15 + 2 + 1},
                           {Kind::plain, 7, 1, 1, 28}};
    for (const auto& [kind, width, height, sizes, bytes] : CASES) {
        const ChipPicture picture{kind, width, height, sizes, digest::random_bytes(bytes)};
        ASSERT_EQ(picture.weight(), bytes);
        const std::string file = picture.pack();
        const auto again = ChipPicture::unpack(file);
        ASSERT_TRUE(again);
        EXPECT_EQ(again->kind, kind);
        EXPECT_EQ(again->width, width);
        EXPECT_EQ(again->height, height);
        EXPECT_EQ(again->bytes, picture.bytes);
        // The last size has to end exactly where the bytes end, or the offsets of the sizes are
        // wrong.
        EXPECT_EQ(again->size(sizes - 1).bytes.end(), std::string_view(again->bytes).end());
        for (std::size_t size = 0; size < file.size(); ++size)
            EXPECT_FALSE(ChipPicture::unpack(file.substr(0, size))) << size;
    }
}

TEST(ChipPicture, refuses_files_that_lie_about_their_size) {
    const std::string file = ChipPicture{ChipPicture::Kind::grey, 4, 4, 3, std::string(21, 'x')}.pack();
    ASSERT_TRUE(ChipPicture::unpack(file));
    for (std::size_t at = 0; at < 10; ++at)
        for (const char other : {'\0', '\5', '\x7f', '\xff'}) {
            std::string changed = file;
            changed[at] = other;
            if (changed != file) {
                EXPECT_FALSE(ChipPicture::unpack(changed)) << at;
            }
        }
}
