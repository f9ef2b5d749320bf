#include "base/base64.h"

#include <array>
#include <cstdint>

namespace base64 {
namespace {

constexpr std::uint8_t NO_DIGIT = 255;

struct Alphabet {
    constexpr explicit Alphabet(std::string_view letters) : digits(letters) {
        values.fill(NO_DIGIT);
        for (int i = 0; i < 64; ++i)
            values[static_cast<unsigned char>(letters[i])] = static_cast<std::uint8_t>(i);
    }

    std::string_view digits;
    std::array<std::uint8_t, 256> values{};
};

constexpr Alphabet STANDARD("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/");
constexpr Alphabet URL("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_");

std::string encode_with(const Alphabet& alphabet, std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    std::uint32_t bits = 0;
    int count = 0;
    for (const char byte : bytes) {
        bits = bits << 8 | static_cast<unsigned char>(byte);
        for (count += 8; count >= 6; count -= 6) text += alphabet.digits[bits >> (count - 6) & 63];
    }
    if (count > 0) text += alphabet.digits[bits << (6 - count) & 63];
    return text;
}

std::optional<std::string> decode_with(const Alphabet& alphabet, std::string_view text) {
    if (text.size() % 4 == 1) return std::nullopt;
    std::string bytes;
    bytes.reserve(text.size() * 3 / 4);
    std::uint32_t bits = 0;
    int count = 0;
    for (const char c : text) {
        const std::uint8_t digit = alphabet.values[static_cast<unsigned char>(c)];
        if (digit == NO_DIGIT) return std::nullopt;
        bits = bits << 6 | digit;
        count += 6;
        if (count >= 8) bytes += static_cast<char>(bits >> (count -= 8));
    }
    const bool loose_bits = (bits & ((1u << count) - 1)) != 0;
    if (loose_bits) return std::nullopt;
    return bytes;
}

}  // namespace

std::string encode(std::string_view bytes) {
    std::string text = encode_with(STANDARD, bytes);
    text.append((4 - text.size() % 4) % 4, '=');
    return text;
}

std::optional<std::string> decode(std::string_view text) {
    if (text.size() % 4 != 0) return std::nullopt;
    for (int padding = 0; padding < 2 && text.ends_with('='); ++padding) text.remove_suffix(1);
    return decode_with(STANDARD, text);
}

std::string encode_url(std::string_view bytes) { return encode_with(URL, bytes); }

std::optional<std::string> decode_url(std::string_view text) { return decode_with(URL, text); }

}  // namespace base64
