/*
 * Appends numbers and quoted text to a buffer that is kept longer than its content; `used_` marks
 * where the content ends. Each function asks for its worst case first, writes through a bare
 * pointer and then moves `used_`.
 */
#include "base/json_writer.h"

#include <algorithm>
#include <cassert>

namespace json {

// More than doubles the buffer, so that many small writes rarely copy it: 10 more bytes on a full
// 1000 make 2256.
void Writer::grow(std::size_t size) { text_.resize(std::max(used_ + size, text_.size() * 2 + 256)); }

void Writer::real(double value) {
    constexpr double EXACT = 9007199254740992.0;  // 2^53: up to here every whole number is itself
    assert(std::isfinite(value) && "rules must never store a number that is none");
    if (!std::isfinite(value)) value = 0;
    // The range is checked before the cast, which would be undefined for a number beyond 64 bits.
    if (value > -EXACT && value < EXACT) {
        const auto whole_part = static_cast<std::int64_t>(value);
        if (static_cast<double>(whole_part) == value) return whole(whole_part);
    }
    room(32);
    char* const at = text_.data() + used_;
    used_ = static_cast<std::size_t>(std::to_chars(at, at + 32, value).ptr - text_.data());
}

void Writer::text(std::string_view value) {
    constexpr std::string_view HEX = "0123456789abcdef";
    room(value.size() * 6 + 2);
    char* at = text_.data() + used_;
    *at++ = '"';
    for (const char sign : value) {
        const auto byte = static_cast<unsigned char>(sign);
        if (byte >= 0x20 && byte != '"' && byte != '\\') {
            *at++ = sign;
            continue;
        }
        *at++ = '\\';
        switch (sign) {
            case '"':
            case '\\':
                *at++ = sign;
                break;
            case '\n':
                *at++ = 'n';
                break;
            case '\t':
                *at++ = 't';
                break;
            case '\r':
                *at++ = 'r';
                break;
            default:
                at = std::copy_n("u00", 3, at);
                *at++ = HEX[byte >> 4];
                *at++ = HEX[byte & 15];
        }
    }
    *at++ = '"';
    used_ = static_cast<std::size_t>(at - text_.data());
}

}  // namespace json
