/*
 * Turns texts into 32-bit numbers and back. Ids of objects hold their prefix and number in their
 * own bits; other texts get the next place in one shared table, which the constructor extends and
 * `known` only reads. The table also notes which sides of the simulation have made an Id from a
 * text, and `known` goes by the current side.
 */
#include "base/id.h"

#include <array>
#include <charconv>
#include <deque>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/simulation.h"

namespace {

using simulation::Side;

// `texts` and `met_by` share the number as their index and must grow together. The keys of
// `numbers` are views into `texts`, which is a deque because adding at its end leaves the strings
// where they are. Entry 0 exists from the start, so that 0 stays the number of a default Id.
struct Known {
    std::deque<std::string> texts{""};
    std::vector<std::uint8_t> met_by{static_cast<std::uint8_t>(Side::both)};  ///< sides, see `simulation`
    std::unordered_map<std::string_view, std::uint32_t> numbers{{texts.front(), 0}};
};

// Built at the first call, so that static Ids in other files can be made before `main`.
Known& known_texts() {
    static Known known;
    return known;
}

// Objects that a kingdom numbers: camps and sources, camps of events, flags and forts.
constexpr std::array<std::string_view, 4> PREFIXES{"k", "e", "f", "af"};
// The top bit is `OBJECT`, the next two are the place in `PREFIXES`, and 29 are left for the
// number.
constexpr int NUMBER_BITS = 29;
constexpr std::uint32_t NUMBERS = 1u << NUMBER_BITS;

}  // namespace

/// 0 for a text of another form.
std::uint32_t Id::object_number(std::string_view text) {
    // Digits start at the first that isn't 0, so "k07" has the prefix "k0" and is refused: an
    // object has one spelling, the one `text` prints. "e12" gives place 1 and number 12.
    const std::string_view digits = text.substr(std::min(text.find_first_of("123456789"), text.size()));
    const std::string_view prefix = text.substr(0, text.size() - digits.size());
    const auto place = std::find(PREFIXES.begin(), PREFIXES.end(), prefix) - PREFIXES.begin();
    std::uint32_t number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    const bool is_whole = error == std::errc{} && end == digits.data() + digits.size();
    if (place == std::ssize(PREFIXES) || !is_whole || number >= NUMBERS) return 0;
    return OBJECT | static_cast<std::uint32_t>(place) << NUMBER_BITS | number;
}

Id::Id(std::string_view text) {
    if (text.empty()) return;
    if ((number_ = object_number(text))) return;
    Known& known = known_texts();
    const auto found = known.numbers.find(text);
    if (found != known.numbers.end()) {
        number_ = found->second;
    } else {
        number_ = static_cast<std::uint32_t>(known.texts.size());
        // The key must view the stored string, not the caller's text, which may be gone later.
        known.numbers.emplace(known.texts.emplace_back(text), number_);
        known.met_by.push_back(0);
    }
    known.met_by[number_] |= static_cast<std::uint8_t>(simulation::side);
}

std::optional<Id> Id::known(std::string_view text) {
    Id id;
    if ((id.number_ = object_number(text))) return id;
    const Known& known = known_texts();
    const auto found = known.numbers.find(text);
    const auto side = static_cast<std::uint8_t>(simulation::side);
    // A text that only the other side has met counts as unknown.
    if (found == known.numbers.end() || !(known.met_by[found->second] & side)) return std::nullopt;
    id.number_ = found->second;
    return id;
}

std::string_view Id::text() const {
    if (!is_object()) return known_texts().texts[number_];
    // Used in turn, so a view is overwritten after 1024 further calls for objects. The longest
    // text, "af" with nine digits, takes 11 characters.
    static std::array<std::array<char, 12>, 1024> texts;
    static std::size_t next = 0;
    std::array<char, 12>& text = texts[next++ % texts.size()];
    const std::string_view prefix = PREFIXES[number_ >> NUMBER_BITS & 3];
    char* const digits = std::copy(prefix.begin(), prefix.end(), text.data());
    const char* const end = std::to_chars(digits, text.data() + text.size(), number_ & (NUMBERS - 1)).ptr;
    return {text.data(), static_cast<std::size_t>(end - text.data())};
}
