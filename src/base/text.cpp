/*
 * Reads and writes UTF-8 one character at a time. All decoding ends in `decode_first`; `next` adds
 * a byte offset that moves along, and `decode`, `length`, `cut` and the changes of case step
 * through a text with it, so they agree on where a character ends. All encoding ends in `append`,
 * which replaces what UTF-8 cannot hold. `trim`, `split` and `join` work on bytes and leave broken
 * ones as they stand.
 */
#include "base/text.h"

#include <algorithm>
#include <cassert>

namespace text {
namespace {

constexpr char32_t LAST = 0x10FFFF;

bool surrogate(char32_t c) { return c >= 0xD800 && c <= 0xDFFF; }

struct Decoded {
    char32_t character;
    std::size_t size;
    // Needed beside the character, since a text may hold a genuine U+FFFD, which is valid and
    // three bytes long.
    bool valid;
};

// Needs at least one byte. A fault answers size 1, so the caller tries again at the very next byte
// and skips no good character behind a damaged one.
Decoded decode_first(std::string_view s) {
    const Decoded broken{BROKEN, 1, false};
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(s[i]); };
    const unsigned char head = byte(0);
    if (head < 0x80) return {head, 1, true};

    // A continuation byte at the start, 0x80 to 0xBF, also gets size 2 here; the next line refuses
    // it.
    const std::size_t size = head >= 0xF0 ? 4 : head >= 0xE0 ? 3 : 2;
    if (head < 0xC0 || head > 0xF7 || s.size() < size) return broken;
    // The mask keeps the head's payload: 0x1F, 0x0F or 0x07 for sizes 2, 3 and 4. D0 90 gives
    // 0x10, then 0x10 << 6 | 0x10 = 0x410, the letter "А".
    char32_t c = head & (0x7F >> size);
    for (std::size_t i = 1; i < size; ++i) {
        if ((byte(i) & 0xC0) != 0x80) return broken;
        c = c << 6 | (byte(i) & 0x3F);
    }
    // Indexed by size: the least value that needs so many bytes. C0 80 would decode to 0, below
    // 0x80, and is refused as overlong.
    constexpr char32_t SMALLEST[] = {0, 0, 0x80, 0x800, 0x10000};
    if (c < SMALLEST[size] || c > LAST || surrogate(c)) return broken;
    return {c, size, true};
}

bool between(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

/// Cyrillic letters beyond the Russian ones stand in pairs, upper case on the even number.
bool paired(char32_t c) {
    // Each range starts even and ends odd, so setting or clearing the lowest bit never leaves it.
    return between(c, 0x460, 0x481) || between(c, 0x48A, 0x4BF) || between(c, 0x4D0, 0x52F);
}

template <class Change>
std::string each(std::string_view s, Change change) {
    std::string result;
    result.reserve(s.size());
    for (std::size_t at = 0; at < s.size();) append(result, change(next(s, at)));
    return result;
}

}  // namespace

bool valid(std::string_view s) {
    while (!s.empty()) {
        const Decoded first = decode_first(s);
        if (!first.valid) return false;
        s.remove_prefix(first.size);
    }
    return true;
}

std::u32string decode(std::string_view s) {
    std::u32string characters;
    characters.reserve(s.size());
    for (std::size_t at = 0; at < s.size();) characters += next(s, at);
    return characters;
}

std::string encode(std::u32string_view characters) {
    std::string s;
    for (const char32_t c : characters) append(s, c);
    return s;
}

void append(std::string& to, char32_t c) {
    // Keeps the output valid UTF-8 whatever number comes in.
    if (c > LAST || surrogate(c)) c = BROKEN;
    const auto put = [&](char32_t byte) { to += static_cast<char>(byte); };
    const auto put_rest = [&](int shift) { put(0x80 | (c >> shift & 0x3F)); };
    if (c < 0x80) {
        put(c);
    } else if (c < 0x800) {
        put(0xC0 | c >> 6);
        put_rest(0);
    } else if (c < 0x10000) {
        put(0xE0 | c >> 12);
        put_rest(6);
        put_rest(0);
    } else {
        put(0xF0 | c >> 18);
        put_rest(12);
        put_rest(6);
        put_rest(0);
    }
}

char32_t next(std::string_view s, std::size_t& at) {
    assert(at < s.size());
    const Decoded first = decode_first(s.substr(at));
    at += first.size;
    return first.character;
}

int length(std::string_view s) {
    int count = 0;
    for (std::size_t at = 0; at < s.size(); ++count) next(s, at);
    return count;
}

std::string cut(std::string_view s, int count) {
    std::size_t end = 0;
    // `next` moves `end` by whole characters, so the cut never splits one. A count of zero or less
    // gives an empty text.
    for (; count > 0 && end < s.size(); --count) next(s, end);
    return std::string(s.substr(0, end));
}

std::string trim(std::string_view s) {
    // Without the cast, bytes from 0x80 up would be negative where `char` is signed, and Cyrillic
    // letters would count as blanks.
    const auto blank = [](char c) { return static_cast<unsigned char>(c) <= ' '; };
    while (!s.empty() && blank(s.front())) s.remove_prefix(1);
    while (!s.empty() && blank(s.back())) s.remove_suffix(1);
    return std::string(s);
}

std::string one_line(std::string_view s, int count) {
    // Trimmed before the cut so that leading blanks use up none of the count, and again after it
    // because the cut may end on a blank.
    std::string line = trim(s);
    std::ranges::replace_if(
        line, [](char c) { return c == '\n' || c == '\r'; }, ' ');
    return trim(cut(line, count));
}

std::vector<std::string> split(std::string_view s, std::string_view separator) {
    // An empty separator would be found at 0 each time and the loop would never end.
    assert(!separator.empty());
    std::vector<std::string> pieces;
    for (std::size_t end; (end = s.find(separator)) != std::string_view::npos;) {
        pieces.emplace_back(s.substr(0, end));
        s.remove_prefix(end + separator.size());
    }
    // What follows the last separator, even if empty: "a,,b," gives "a", "", "b" and "".
    pieces.emplace_back(s);
    return pieces;
}

std::string join(const std::vector<std::string>& pieces, std::string_view separator) {
    std::string result;
    for (const std::string& piece : pieces) {
        // Compares addresses, not texts, so a later piece equal to the first still gets its
        // separator.
        if (&piece != &pieces.front()) result += separator;
        result += piece;
    }
    return result;
}

char32_t lower(char32_t c) {
    if (between(c, 'A', 'Z') || between(c, U'А', U'Я')) return c + 0x20;
    // The multiplication sign stands among these capitals but is no letter; `upper` leaves out the
    // division sign likewise.
    if (between(c, U'À', U'Þ') && c != U'×') return c + 0x20;
    // This block lies 0x50 from its small letters: "Ё" is 0x401, "ё" is 0x451.
    if (between(c, U'Ѐ', U'Џ')) return c + 0x50;
    return paired(c) ? c | 1 : c;
}

char32_t upper(char32_t c) {
    if (between(c, 'a', 'z') || between(c, U'а', U'я')) return c - 0x20;
    if (between(c, U'à', U'þ') && c != U'÷') return c - 0x20;
    if (between(c, U'ѐ', U'џ')) return c - 0x50;
    return paired(c) ? c & ~char32_t{1} : c;
}

std::string lower(std::string_view s) {
    return each(s, [](char32_t c) { return lower(c); });
}

std::string upper(std::string_view s) {
    return each(s, [](char32_t c) { return upper(c); });
}

std::string capitalized(std::string_view s) {
    // `next` must not be called on an empty text.
    if (s.empty()) return {};
    std::size_t rest = 0;
    std::string result;
    append(result, upper(next(s, rest)));
    return result += s.substr(rest);
}

}  // namespace text
