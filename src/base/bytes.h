#pragma once

#include <cstdint>
#include <span>
#include <string_view>

/// Bytes travel as `std::string`; grids keep them as numbers. These look at the one as the other.
namespace bytes {

inline std::string_view of(std::span<const std::uint8_t> numbers) {
    return {reinterpret_cast<const char*>(numbers.data()), numbers.size()};
}

inline std::span<const std::uint8_t> numbers(std::string_view bytes) {
    return {reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()};
}

}  // namespace bytes
