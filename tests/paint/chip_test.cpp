#include "paint/chip.h"

#include <gtest/gtest.h>

#include "base/random.h"
#include "tests/paint/chip_pixels.h"

namespace {

/// How far the colours are off in the mean, and then the opacity.
std::pair<double, double> error(const Picture& picture, const Picture& seen) {
    double colour = 0, opacity = 0;
    const auto off = [](int a, int b) { return 1.0 * (a - b) * (a - b); };
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            const Pixel &a = picture.at(x, y), &b = seen.at(x, y);
            colour += (off(a.r, b.r) + off(a.g, b.g) + off(a.b, b.b)) / 3;
            opacity += off(a.a, b.a);
        }
    const double count = picture.width() * picture.height();
    return {std::sqrt(colour / count), std::sqrt(opacity / count)};
}

template <class Paint>
Picture painted(Paint paint) {
    Picture picture(64, 64);
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) picture.at(x, y) = paint(x, y);
    return picture;
}

TEST(Chip, shows_pictures_as_they_were_painted) {
    const auto byte = [](int v) { return static_cast<std::uint8_t>(std::clamp(v, 0, 255)); };
    Random random(1);
    struct {
        const char* what;
        Picture picture;
        double colour, opacity;  ///< the most that it may be off
    } const cases[] = {
        {"nothing", painted([](int, int) { return Pixel{}; }), 0, 0},
        {"a slope of light", painted([&](int x, int y) {
             return Pixel{byte(3 * x), byte(60 + 2 * y), byte(x + y), 255};
         }),
         3, 0},
        {"two colours side by side", painted([&](int x, int y) {
             return x + y < 64 ? Pixel{200, 40, 30, 255} : Pixel{30, 60, 180, 255};
         }),
         9, 0},
        {"light and dark of one colour", painted([&](int x, int y) {
             return (x / 3 + y / 5) % 2 ? Pixel{96, 140, 60, 255} : Pixel{60, 104, 24, 255};
         }),
         6, 0},
        {"leaves", painted([&](int, int) {
             const int light = random.whole(-30, 30);
             return Pixel{byte(90 + light), byte(130 + light), byte(60 + light), 255};
         }),
         12, 0},
        {"a round thing with a soft rim", painted([&](int x, int y) {
             const int a = std::clamp(400 - 14 * static_cast<int>(std::hypot(x - 32, y - 32)), 0, 255);
             return Pixel{byte(a * 150 / 255), byte(a * 90 / 255), byte(a * 60 / 255), byte(a)};
         }),
         6, 3}};
    for (const auto& [what, picture, colour, opacity] : cases) {
        const auto [off, clear] =
            error(picture, chip_pixels(paint::for_chip(picture, ChipPicture::Kind::clear_blocks)));
        EXPECT_LE(off, colour) << what;
        EXPECT_LE(clear, opacity) << what;
    }
}

TEST(Chip, keeps_smaller_copies) {
    const Picture picture = painted([](int x, int) {
        return x < 32 ? Pixel{40, 40, 40, 0} : Pixel{80, 80, 80, 255};
    });
    const ChipPicture plain = paint::for_chip(picture, ChipPicture::Kind::plain);
    EXPECT_EQ(plain.sizes, 7);
    EXPECT_EQ(plain.size(5).bytes.substr(0, 8), (std::string{40, 40, 40, 0, 80, 80, 80, '\xff'}));
    EXPECT_EQ(plain.size(6).bytes, (std::string{60, 60, 60, '\x80'}));
}

}  // namespace
