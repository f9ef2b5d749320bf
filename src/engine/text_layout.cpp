/*
 * Fits UTF-8 text into a width by measuring its beginnings. ends() lists the bytes where a text
 * may be cut, and longest() picks the last of them that still fits. wrap() takes line after line
 * off the text this way, and turns to cut() when the mark on its last line leaves too little room.
 * Text that appears bit by bit is cut by its number of characters, without measuring.
 */
#include "engine/text_layout.h"

#include <algorithm>
#include <cmath>

#include "base/text.h"

namespace {

constexpr std::string_view ELLIPSIS = "…";

/// Whether the blank there stands between the thousands of a number: "10 000".
bool parts_thousands(std::string_view text, std::size_t blank) {
    const auto is_digit = [](char c) { return c >= '0' && c <= '9'; };
    const std::string_view after = text.substr(blank + 1, 3);
    // The size is checked as well, since fewer than three digits at the end of the text would pass
    // otherwise. The caller makes sure that something stands before the blank.
    return is_digit(text[blank - 1]) && after.size() == 3 && std::ranges::all_of(after, is_digit);
}

/// Where a text may be cut: the bytes after each character, or after each word.
std::vector<std::size_t> ends(std::string_view text, text_layout::Cut by) {
    std::vector<std::size_t> result;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t start = at;
        // Words end before their blank, and only the first of several counts: "to be  so" gives 2
        // and 5. Its own end is missing, which is fine for callers that found the whole too wide.
        const bool blank = text::next(text, at) == U' ';
        if (by == text_layout::Cut::CHARACTER)
            result.push_back(at);
        else if (blank && start > 0 && text[start - 1] != ' ' && !parts_thousands(text, start))
            result.push_back(start);
    }
    return result;
}

/// The longest beginning that fits, of those that `ends` allows.
std::size_t longest(const Font& font, std::string_view text, double size, double width,
                    const std::vector<std::size_t>& ends) {
    // A binary search, which relies on longer beginnings being no narrower.
    const auto beyond = std::partition_point(ends.begin(), ends.end(), [&](std::size_t end) {
        return font.width(text.substr(0, end), size) <= width;
    });
    return beyond == ends.begin() ? 0 : *(beyond - 1);
}

/// Takes the next line off the text: as many words as fit, or a part of the first.
std::string_view take_line(const Font& font, std::string_view& rest, double size, double width) {
    std::string_view line = rest.substr(0, rest.find('\n'));
    if (font.width(line, size) > width) {
        std::size_t end = longest(font, line, size, width, ends(line, text_layout::Cut::WORD));
        if (end == 0) end = longest(font, line, size, width, ends(line, text_layout::Cut::CHARACTER));
        // Not even one character fits, but taking it anyway keeps wrap() from looping forever.
        if (end == 0) text::next(line, end);
        line = line.substr(0, end);
    }
    rest.remove_prefix(line.size());
    // Just one line break goes, so "a\n\nb" keeps its empty line; blanks at a wrapped end go
    // together.
    if (rest.starts_with('\n'))
        rest.remove_prefix(1);
    else
        rest.remove_prefix(std::min(rest.find_first_not_of(' '), rest.size()));
    return line;
}

}  // namespace

std::string text_layout::cut(const Font& font, std::string_view text, double size, double width, Cut by) {
    if (font.width(text, size) <= width) return std::string(text);
    const double room = width - font.width(ELLIPSIS, size);
    // If nothing fits, `end` is 0 and the ellipsis stands alone, even where it is too wide itself.
    std::size_t end = longest(font, text, size, room, ends(text, by));
    while (end > 0 && text[end - 1] == ' ') --end;
    return std::string(text.substr(0, end)).append(ELLIPSIS);
}

std::vector<std::string> text_layout::wrap(const Font& font, std::string_view text, double size, double width,
                                           int line_limit) {
    std::vector<std::string> lines;
    bool more = true;
    while (more) {
        const std::string_view before = text;
        const std::string_view line = take_line(font, text, size, width);
        // A line break at the very end leaves no text but still calls for an empty line: "a\n"
        // gives "a" and "".
        more = !text.empty() || before.substr(line.size()).starts_with('\n');
        // A limit of 0 never matches, as the count here is at least 1.
        if (more && static_cast<int>(lines.size()) + 1 == line_limit) {
            const std::string marked = std::string(line).append(ELLIPSIS);
            lines.push_back(font.width(marked, size) <= width ? marked : cut(font, marked, size, width));
            break;
        }
        lines.emplace_back(line);
    }
    return lines;
}

std::string_view text_layout::shown(std::string_view text, double share) {
    // Rounded up, so any share above 0 shows a letter: half of 5 letters is 3.
    const double letters = std::ceil(std::clamp(share, 0.0, 1.0) * text::length(text));
    std::size_t end = 0;
    for (int i = 0; i < letters; ++i) text::next(text, end);
    return text.substr(0, end);
}
