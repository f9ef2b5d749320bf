#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <string_view>

/// A hash that is the same on every machine and in every version of the program: rules use it to scatter
/// things and to seed their random draws. Not for passwords, nor against somebody who looks for equal hashes.
namespace hash {

/// Spreads every bit over all 64; different values stay different.
constexpr std::uint64_t mix(std::uint64_t v) {
    v = (v ^ (v >> 30)) * 0xbf58476d1ce4e5b9;
    v = (v ^ (v >> 27)) * 0x94d049bb133111eb;
    return v ^ (v >> 31);
}

constexpr std::uint64_t join(std::uint64_t sum, std::uint64_t v) {
    sum = (sum ^ v) * 0x9e3779b97f4a7c15;
    return sum ^ (sum >> 32);
}

constexpr std::uint64_t add(std::uint64_t sum, std::integral auto v) {
    return join(sum, static_cast<std::uint64_t>(v));
}

/// A whole real counts as the whole number that it is.
constexpr std::uint64_t add(std::uint64_t sum, std::floating_point auto v) {
    constexpr double END = 9223372036854775808.0;  // 2^63
    double real = v;
    if (real >= -END && real < END) {
        auto whole = static_cast<std::int64_t>(real);
        if (static_cast<double>(whole) == real) return add(sum, whole);
    }
    constexpr std::uint64_t NOT_A_NUMBER = 0x7ff8000000000000;  // its sign differs between processors
    return join(sum, real == real ? std::bit_cast<std::uint64_t>(real) : NOT_A_NUMBER);
}

inline std::uint64_t add(std::uint64_t sum, std::string_view text) {
    static_assert(std::endian::native == std::endian::little);
    constexpr std::uint64_t TEXT = 0x7465787400000000;  // keeps "" apart from 0
    sum = join(sum, TEXT + text.size());
    while (!text.empty()) {
        std::uint64_t piece = 0;
        std::size_t size = text.size() < sizeof piece ? text.size() : sizeof piece;
        std::memcpy(&piece, text.data(), size);
        sum = join(sum, piece);
        text.remove_prefix(size);
    }
    return sum;
}

}  // namespace hash

/// The hash of a short list of numbers and texts. 3 and 3.0 are alike; 3 and "3" are not.
template <class... Parts>
constexpr std::uint32_t hash_of(const Parts&... parts) {
    std::uint64_t sum = 0x2545f4914f6cdd1d;
    ((sum = hash::add(sum, parts)), ...);
    return static_cast<std::uint32_t>(hash::mix(sum) >> 32);
}
