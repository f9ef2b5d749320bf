/*
 * Converts tints between text and a 32-bit number, and instantiates the reader of the ring table.
 */
#include "content/rings.h"

#include <fmt/format.h>

#include <charconv>

std::optional<Tint> Tint::parse(std::string_view text) {
    Tint tint;
    if (text.size() != 9 || text[0] != '#') return std::nullopt;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), tint.rgba, 16);
    // from_chars stops without an error at a bad digit: in "#12G45678" it reads 12 and ends early,
    // which only the check of `end` notices.
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    return tint;
}

std::string Tint::text() const { return fmt::format("#{:08X}", rgba); }

template bool json::read(json::Reader&, RingTable&);
