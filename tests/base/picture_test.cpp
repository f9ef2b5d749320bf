/*
 * Sends generated pictures through PNG and back, feeds the reader damaged and oversized files, and
 * checks clipping and blending. Most comparisons use pattern(), whose channels vary differently
 * along x and y, so that swapped axes or channels show up.
 */
#include "base/picture.h"

#include <gtest/gtest.h>
#include <zlib.h>

#include "base/files.h"
#include "temporary_folder.h"

namespace {

constexpr Pixel RED{255, 0, 0, 255}, CLEAR{};

Picture pattern(int width, int height) {
    Picture picture(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // The cast wraps modulo 256: channel(7, 1) at x = 100, y = 36 is 736, stored as 224.
            const auto channel = [&](int a, int b) { return static_cast<std::uint8_t>(a * x + b * y); };
            picture.at(x, y) = {channel(7, 1), channel(1, 13), channel(5, 3), channel(3, 0)};
        }
    }
    return picture;
}

TEST(Picture, png_keeps_every_pixel) {
    const TemporaryFolder folder;
    const std::string path = folder.path + "/picture.png";
    const Picture picture = pattern(101, 37);
    picture.save_png(path);
    EXPECT_TRUE(Picture::load_png(path) == picture);
}

TEST(Picture, refuses_broken_png_with_a_reason) {
    const std::string png = pattern(20, 20).to_png();
    // The cuts leave nothing, part of the 8-byte signature, a header that ends inside its
    // checksum, and half of the file.
    for (const std::size_t size : {std::size_t{0}, std::size_t{7}, std::size_t{30}, png.size() / 2}) {
        EXPECT_THROW(Picture::from_png(png.substr(0, size)), std::runtime_error) << size;
    }
    std::string changed = png;
    changed[png.size() / 2] ^= 0x55;
    EXPECT_THROW(Picture::from_png(changed), std::runtime_error);

    const TemporaryFolder folder;
    const std::string path = folder.path + "/broken.png";
    files::replace(path, "not a picture");
    try {
        Picture::load_png(path);
        ADD_FAILURE();
    } catch (const files::Error& error) {
        EXPECT_TRUE(std::string_view(error.what()).starts_with(path)) << error.what();
    }
}

TEST(Picture, refuses_huge_png_before_making_room) {
    // The longest side allowed must still load; one pixel more must not.
    EXPECT_EQ(Picture::from_png(Picture(Picture::MAX_SIDE, 1).to_png()).width(), Picture::MAX_SIDE);
    EXPECT_THROW(Picture::from_png(Picture(Picture::MAX_SIDE + 1, 1).to_png()), std::runtime_error);

    // A head that promises a gigabyte: width and height, and their checksum.
    std::string png = Picture(1, 1).to_png();
    // Width and height are big-endian at bytes 16 to 23, after signature, chunk length and chunk
    // type. The length 8 is given because the text contains zero bytes.
    png.replace(16, 8, std::string("\0\0\x40\0\0\0\x40\0", 8));
    // The checksum covers the 4 bytes of type and 13 of data and lies at byte 29, highest byte
    // first. Without a matching one the file could be refused for its checksum instead of its
    // size.
    const uLong checksum = crc32(0, reinterpret_cast<const Bytef*>(png.data()) + 12, 17);
    for (int i = 0; i < 4; ++i) png[29 + i] = static_cast<char>(checksum >> (24 - 8 * i));
    try {
        Picture::from_png(png);
        ADD_FAILURE();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "a picture of 16384 × 16384 is too large");
    }
}

TEST(Picture, leaves_out_what_lies_beyond_the_edges) {
    const Picture picture = pattern(6, 4);
    // Columns 4 to 103 and rows -1 to 1 leave columns 4 and 5 and rows 0 and 1.
    const Picture part = picture.part(4, -1, 100, 3);
    ASSERT_EQ(part.width(), 2);
    ASSERT_EQ(part.height(), 2);
    EXPECT_EQ(part.at(1, 1), picture.at(5, 1));
    EXPECT_TRUE(picture.part(6, 0, 3, 3).empty());
    EXPECT_TRUE(picture.part(2, 2, -1, 1).empty());

    Picture target(3, 3);
    // Only row 0 of rows -5 to 0 is inside, and only column 2, so a single pixel turns red.
    target.fill(2, -5, 2'000'000'000, 6, RED);
    target.fill(-1, 2, 2, 2, RED);
    Picture expected(3, 3);
    expected.at(2, 0) = expected.at(0, 2) = RED;
    EXPECT_TRUE(target == expected);
    target.fill(50, -50, 2, 2, RED);
    EXPECT_TRUE(target == expected);
}

TEST(Picture, blends_straight_alpha) {
    // Colours are not multiplied by alpha. White at 51 / 255 = 0.2 over black gives 51; alpha 128
    // over 128 gives 128 + 128 * 127 / 255, rounded to 192, with the colour unchanged.
    const struct {
        Pixel bottom, top, result;
    } CASES[] = {
        {RED, CLEAR, RED},
        {CLEAR, {10, 20, 30, 40}, {10, 20, 30, 40}},
        {RED, {0, 0, 255, 255}, {0, 0, 255, 255}},
        {{0, 0, 0, 255}, {255, 255, 255, 51}, {51, 51, 51, 255}},
        {{200, 100, 0, 128}, {200, 100, 0, 128}, {200, 100, 0, 192}},
        {{255, 255, 255, 255}, {255, 255, 255, 1}, {255, 255, 255, 255}},
    };
    for (const auto& c : CASES) EXPECT_EQ(c.top.over(c.bottom), c.result);
}

}  // namespace
