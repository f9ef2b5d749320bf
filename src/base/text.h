#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

/// Texts by characters. A text is UTF-8; whatever else stands in it is never an error: each byte that belongs
/// to no character counts as one, and reads as `BROKEN`.
namespace text {

inline constexpr char32_t BROKEN = U'\uFFFD';

/// Whether the whole text is UTF-8. `encode(decode(s))` makes it so.
bool valid(std::string_view s);

std::u32string decode(std::string_view s);
std::string encode(std::u32string_view characters);

/// Writes one character at the end of a text.
void append(std::string& to, char32_t character);

/// The character that starts at byte `at`, which moves on to the next one. `at` must lie inside the text.
char32_t next(std::string_view s, std::size_t& at);

int length(std::string_view s);

/// The first `count` characters.
std::string cut(std::string_view s, int count);

/// Without the blanks, tabs and line ends at both ends.
std::string trim(std::string_view s);

/// The first `count` characters of what somebody else has written, as one line without blanks at its ends.
std::string one_line(std::string_view s, int count);

/// The pieces between separators, empty ones too; one piece when there is no separator.
std::vector<std::string> split(std::string_view s, std::string_view separator);
std::string join(const std::vector<std::string>& pieces, std::string_view separator);

/// Latin and Cyrillic letters change, all else stays.
char32_t lower(char32_t character);
char32_t upper(char32_t character);
std::string lower(std::string_view s);
std::string upper(std::string_view s);

/// With the first letter in upper case.
std::string capitalized(std::string_view s);

}  // namespace text
