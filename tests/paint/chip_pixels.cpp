#include "tests/paint/chip_pixels.h"

#include <algorithm>
#include <array>

namespace {

/// Eight bytes, the first of them the highest.
struct Bits {
    explicit Bits(std::string_view bytes) {
        for (const char byte : bytes.substr(0, 8)) all = all << 8 | static_cast<unsigned char>(byte);
    }
    int at(int high, int low) const {
        return static_cast<int>(all >> low & ((1ULL << (high - low + 1)) - 1));
    }
    int signed_at(int high, int low) const { return (at(high, low) ^ 4) - 4; }
    std::uint64_t all = 0;
};

struct Colour {
    int r = 0, g = 0, b = 0;
    Colour brighter(int by) const {
        const auto add = [by](int v) { return std::clamp(v + by, 0, 255); };
        return {add(r), add(g), add(b)};
    }
};

Colour four_bits(int r, int g, int b) { return {r * 17, g * 17, b * 17}; }
Colour five_bits(int r, int g, int b) { return {r << 3 | r >> 2, g << 3 | g >> 2, b << 3 | b >> 2}; }

constexpr int REACH[] = {3, 6, 11, 16, 23, 32, 41, 64};

Colour colour_at(const Bits& bits, int x, int y) {
    const int n = 4 * x + y, pick = bits.at(16 + n, 16 + n) << 1 | bits.at(n, n);
    const auto among = [pick](const std::array<Colour, 4>& paints) {
        return paints[static_cast<std::size_t>(pick)];
    };
    std::array<Colour, 2> halves;
    if (bits.at(33, 33)) {
        const int r = bits.at(63, 59) + bits.signed_at(58, 56), g = bits.at(55, 51) + bits.signed_at(50, 48),
                  b = bits.at(47, 43) + bits.signed_at(42, 40);
        const auto is_beyond = [](int v) { return v < 0 || v > 31; };
        if (is_beyond(r)) {
            const Colour one = four_bits(bits.at(60, 59) << 2 | bits.at(57, 56), bits.at(55, 52),
                                         bits.at(51, 48)),
                         other = four_bits(bits.at(47, 44), bits.at(43, 40), bits.at(39, 36));
            const int reach = REACH[bits.at(35, 34) << 1 | bits.at(32, 32)];
            return among({one, other.brighter(reach), other, other.brighter(-reach)});
        }
        if (is_beyond(g)) {
            const int r1 = bits.at(62, 59), g1 = bits.at(58, 56) << 1 | bits.at(52, 52),
                      b1 = bits.at(51, 51) << 3 | bits.at(49, 47), r2 = bits.at(46, 43), g2 = bits.at(42, 39),
                      b2 = bits.at(38, 35);
            const bool is_greater = (r1 << 8 | g1 << 4 | b1) >= (r2 << 8 | g2 << 4 | b2);
            const int reach = REACH[bits.at(34, 34) << 2 | bits.at(32, 32) << 1 | is_greater];
            const Colour one = four_bits(r1, g1, b1), other = four_bits(r2, g2, b2);
            return among(
                {one.brighter(reach), one.brighter(-reach), other.brighter(reach), other.brighter(-reach)});
        }
        if (is_beyond(b)) {
            const auto six = [](int v) { return v << 2 | v >> 4; };
            const auto seven = [](int v) { return v << 1 | v >> 6; };
            const auto plane = [x, y](int o, int h, int v) {
                return std::clamp((x * (h - o) + y * (v - o) + 4 * o + 2) >> 2, 0, 255);
            };
            return {plane(six(bits.at(62, 57)), six(bits.at(38, 34) << 1 | bits.at(32, 32)),
                          six(bits.at(18, 13))),
                    plane(seven(bits.at(56, 56) << 6 | bits.at(54, 49)), seven(bits.at(31, 25)),
                          seven(bits.at(12, 6))),
                    plane(six(bits.at(48, 48) << 5 | bits.at(44, 43) << 3 | bits.at(41, 39)),
                          six(bits.at(24, 19)), six(bits.at(5, 0)))};
        }
        halves = {five_bits(bits.at(63, 59), bits.at(55, 51), bits.at(47, 43)), five_bits(r, g, b)};
    } else {
        halves = {four_bits(bits.at(63, 60), bits.at(55, 52), bits.at(47, 44)),
                  four_bits(bits.at(59, 56), bits.at(51, 48), bits.at(43, 40))};
    }
    constexpr int STEPS[][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};
    const bool is_second = (bits.at(32, 32) ? y : x) >= 2;
    const int step = STEPS[is_second ? bits.at(36, 34) : bits.at(39, 37)][pick & 1];
    return halves[is_second].brighter(pick & 2 ? -step : step);
}

int opacity_at(const Bits& bits, int x, int y) {
    constexpr int SLOPES[][8] = {
        {-3, -6, -9, -15, 2, 5, 8, 14}, {-3, -7, -10, -13, 2, 6, 9, 12}, {-2, -5, -8, -13, 1, 4, 7, 12},
        {-2, -4, -6, -13, 1, 3, 5, 12}, {-3, -6, -8, -12, 2, 5, 7, 11},  {-3, -7, -9, -11, 2, 6, 8, 10},
        {-4, -7, -8, -11, 3, 6, 7, 10}, {-3, -5, -8, -11, 2, 4, 7, 10},  {-2, -6, -8, -10, 1, 5, 7, 9},
        {-2, -5, -8, -10, 1, 4, 7, 9},  {-2, -4, -8, -10, 1, 3, 7, 9},   {-2, -5, -7, -10, 1, 4, 6, 9},
        {-3, -4, -7, -10, 2, 3, 6, 9},  {-1, -2, -3, -10, 0, 1, 2, 9},   {-4, -6, -8, -9, 3, 5, 7, 8},
        {-3, -5, -7, -9, 2, 4, 6, 8}};
    const int low = 45 - 3 * (4 * x + y);
    return std::clamp(bits.at(63, 56) + SLOPES[bits.at(51, 48)][bits.at(low + 2, low)] * bits.at(55, 52), 0,
                      255);
}

}  // namespace

Picture chip_pixels(const ChipPicture& picture) {
    const bool is_clear = picture.kind == ChipPicture::Kind::clear_blocks;
    const std::size_t columns = static_cast<std::size_t>(picture.width + 3) / 4, size = is_clear ? 16 : 8;
    Picture pixels(picture.width, picture.height);
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const std::size_t block =
                static_cast<std::size_t>(y / 4) * columns + static_cast<std::size_t>(x / 4);
            const std::string_view bytes = picture.size(0).bytes.substr(block * size, size);
            const Colour c = colour_at(Bits(bytes.substr(size - 8)), x % 4, y % 4);
            pixels.at(x, y) = {
                static_cast<std::uint8_t>(c.r), static_cast<std::uint8_t>(c.g),
                static_cast<std::uint8_t>(c.b),
                static_cast<std::uint8_t>(is_clear ? opacity_at(Bits(bytes), x % 4, y % 4) : 255)};
        }
    return pixels;
}
