#pragma once

#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

/// Numbers, durations and whole sentences as the player reads them.
namespace text {

/// An amount, rounded to a whole number: "9999", "12 345", "−12 345".
std::string fmt(double value);

/// A duration: "2 д 0 ч", "1 ч 05 мин", "4:09", "59 с".
std::string fmt_time(double seconds);

/// A number with its word: "1 отряд", "3 отряда", "11 отрядов".
std::string counted(int n, std::string_view one, std::string_view few, std::string_view many);

/// A sentence that is known only when the program runs, because it comes from our tables.
struct FromTable {
    std::string_view sentence;
};

template <class... Values>
struct Sentence;

/// Fills a sentence: `filled("%s ждёт %d с", name, left)`. "%s" takes a text or a whole number, "%d" a whole
/// number, "%f" any number, with sign, width and precision as in C; "%%" is a percent sign. What players
/// write is only ever a value, never the sentence.
///
/// A sentence in the code that does not fit its values does not compile. One from our tables is passed as
/// `FromTable{…}`; when it does not fit, it is logged and stays unfilled.
template <class... Values>
std::string filled(std::type_identity_t<Sentence<Values...>> sentence, const Values&... values);

/// Whether a text could be this sentence, filled. Its places are "%s" and "%d".
bool could_be(std::string_view text, std::string_view sentence);

namespace detail {

enum class Kind { whole, real, text };

template <class T>
inline constexpr Kind KIND_OF = std::integral<T>         ? Kind::whole
                                : std::floating_point<T> ? Kind::real
                                                         : Kind::text;

using Value = std::variant<long long, double, std::string_view>;

template <class T>
Value value_of(const T& v) {
    if constexpr (KIND_OF<T> == Kind::whole)
        return static_cast<long long>(v);
    else if constexpr (KIND_OF<T> == Kind::real)
        return static_cast<double>(v);
    else
        return std::string_view(v);
}

/// The length of the place with which `s` begins, such as "%d", "%+d", "%02d", "%.1f" or "%%"; 0 when it is
/// none.
constexpr std::size_t place_length(std::string_view s) {
    if (s.starts_with("%%")) return 2;
    std::size_t i = 1;
    const auto skip_digits = [&](std::size_t most) {
        for (const std::size_t end = i + most; i < end && i < s.size() && s[i] >= '0' && s[i] <= '9';) ++i;
    };
    const bool sign = s.substr(i).starts_with('+');
    if (sign) ++i;
    skip_digits(3);
    const bool precision = s.substr(i).starts_with('.');
    if (precision) {
        ++i;
        skip_digits(2);
    }
    const char type = i < s.size() ? s[i] : '\0';
    const bool known = type == 'f' || (type == 'd' && !precision) || (type == 's' && !precision && !sign);
    return known ? i + 1 : 0;
}

constexpr bool takes(char type, Kind kind) {
    if (type == 'd') return kind == Kind::whole;
    return kind == Kind::whole || kind == (type == 'f' ? Kind::real : Kind::text);
}

/// Whether the places of a sentence are as many as the values, each for its kind.
constexpr bool fits(std::string_view sentence, std::initializer_list<Kind> kinds) {
    const Kind* kind = kinds.begin();
    for (std::size_t at = 0; (at = sentence.find('%', at)) != std::string_view::npos;) {
        const std::size_t length = place_length(sentence.substr(at));
        if (length == 0) return false;
        at += length;
        const char type = sentence[at - 1];
        if (type != '%' && (kind == kinds.end() || !takes(type, *kind++))) return false;
    }
    return kind == kinds.end();
}

/// Fills a sentence that fits.
std::string fill(std::string_view sentence, std::initializer_list<Value> values);

/// Logs a sentence that does not fit and gives it back.
std::string misfit(std::string_view sentence);

}  // namespace detail

template <class... Values>
struct Sentence {
    template <std::convertible_to<std::string_view> T>
    consteval Sentence(const T& sentence) : sentence(sentence), fits(true) {
        if (!detail::fits(sentence, {detail::KIND_OF<Values>...}))
            throw "the sentence does not fit its values";
    }
    Sentence(FromTable table)
        : sentence(table.sentence), fits(detail::fits(sentence, {detail::KIND_OF<Values>...})) {}

    std::string_view sentence;
    bool fits;
};

template <class... Values>
std::string filled(std::type_identity_t<Sentence<Values...>> sentence, const Values&... values) {
    if (!sentence.fits) return detail::misfit(sentence.sentence);
    return detail::fill(sentence.sentence, {detail::value_of(values)...});
}

}  // namespace text
