/*
 * Turns amounts, durations and counts into Russian text and fills sentences with values. `filled`
 * in the header compares the places of a sentence with its values, then goes on to `fill` when
 * they fit and to `misfit` when they don't. Durations and counts are built through `filled` as
 * well.
 */
#include "base/format.h"

#include <fmt/printf.h>

#include <algorithm>
#include <cmath>

#include "base/log.h"

namespace text {

std::string fmt(double value) {
    constexpr double GROUPED_FROM = 10000;
    // Rounding comes first, so that 9999.6 is grouped as "10 000" and -0.4 gives "0" without a
    // minus.
    const double rounded = std::round(value), size = std::abs(rounded);
    const std::string digits = fmt::format("{:.0f}", size);
    const bool grouped = size >= GROUPED_FROM && std::isfinite(size);
    std::string result = rounded < 0 ? "−" : "";
    for (std::size_t i = 0; i < digits.size(); ++i) {
        // A space goes where a multiple of three digits is left: in "12345" before the 3, at i =
        // 2.
        if (grouped && i > 0 && (digits.size() - i) % 3 == 0) result += ' ';
        result += digits[i];
    }
    return result;
}

std::string fmt_time(double seconds) {
    constexpr long long MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
    constexpr double LONGEST = 1e15;
    // Rounds up, so that 0.2 seconds still show as 1. Not a number becomes 0, because `std::max`
    // then keeps its first argument; `LONGEST` keeps the cast within range.
    const auto s = static_cast<long long>(std::min(std::max(0.0, std::ceil(seconds)), LONGEST));
    if (s >= 2 * DAY) return filled("%d д %d ч", s / DAY, s % DAY / HOUR);
    if (s >= HOUR) return filled("%d ч %02d мин", s / HOUR, s % HOUR / MINUTE);
    if (s >= MINUTE) return filled("%d:%02d", s / MINUTE, s % MINUTE);
    return filled("%d с", s);
}

std::string counted(int n, std::string_view one, std::string_view few, std::string_view many) {
    const int last = n % 10, teens = n % 100;
    // 11 to 14 go by their last two digits: 112 takes `many`, while 22 takes `few` and 21 takes
    // `one`.
    const bool is_many = last == 0 || last >= 5 || (teens >= 11 && teens <= 14);
    return filled("%d %s", n, is_many ? many : last == 1 ? one : few);
}

bool could_be(std::string_view text, std::string_view sentence) {
    const std::size_t place = sentence.find('%');
    if (place == std::string_view::npos) return text == sentence;
    if (!text.starts_with(sentence.substr(0, place))) return false;
    text.remove_prefix(place);
    const bool is_number = sentence[place + 1] == 'd';
    const std::string_view rest = sentence.substr(place + 2);
    // Tries ever longer values for the first place, at least one character, and the rest by
    // recursion. With "x 12 s" and "x %d s", length 1 leaves "2 s", which fails; length 2 leaves "
    // s", which matches.
    for (std::size_t length = 1; length <= text.size(); ++length) {
        if (is_number && (text[length - 1] < '0' || text[length - 1] > '9')) return false;
        if (could_be(text.substr(length), rest)) return true;
    }
    return false;
}

namespace detail {
namespace {

// printf needs an argument of the type its place names, so a whole number becomes a real for "%f"
// and a text for "%s".
std::string filled_place(std::string_view place, const Value& value) {
    const char type = place.back();
    if (const auto* whole = std::get_if<long long>(&value)) {
        if (type == 'f') return fmt::sprintf(place, static_cast<double>(*whole));
        if (type == 's') return fmt::sprintf(place, std::to_string(*whole));
        return fmt::sprintf(place, *whole);
    }
    if (const auto* real = std::get_if<double>(&value)) return fmt::sprintf(place, *real);
    return fmt::sprintf(place, std::get<std::string_view>(value));
}

}  // namespace

// Places take the values in order; "%%" takes none. `fits` must have accepted the sentence, since
// the values aren't counted again here.
std::string fill(std::string_view sentence, std::initializer_list<Value> values) {
    std::string result;
    const Value* value = values.begin();
    while (!sentence.empty()) {
        const std::size_t plain = std::min(sentence.find('%'), sentence.size());
        result += sentence.substr(0, plain);
        sentence.remove_prefix(plain);
        if (sentence.empty()) break;

        const std::string_view place = sentence.substr(0, place_length(sentence));
        if (place == "%%")
            result += '%';
        else if (place == "%s" && std::holds_alternative<std::string_view>(*value))
            result += std::get<std::string_view>(*value++);
        else
            result += filled_place(place, *value++);
        sentence.remove_prefix(place.size());
    }
    return result;
}

std::string misfit(std::string_view sentence) {
    logs::error("a sentence does not fit its values: {}", sentence);
    return std::string(sentence);
}

}  // namespace detail
}  // namespace text
