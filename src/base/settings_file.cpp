/*
 * Reads a sectioned settings file into a list of lines, answers typed queries from it and writes
 * it back. The constructor parses each line into its section, key and value but keeps the original
 * wording beside them, so a save returns untouched lines as they were. Getters look up the raw
 * value and convert it, falling back when that fails; setters turn the value into text and pass it
 * to one shared routine that changes the list. Nothing reaches the disk until `save()`.
 */
#include "base/settings_file.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <optional>
#include <utility>

#include "base/files.h"
#include "base/log.h"
#include "base/text.h"

namespace {

constexpr std::size_t SIZE_LIMIT = 1 << 20;

// The number must fill the whole text: "12px" yields nothing, nor does "1.5" read as a whole
// number, where parsing stops at the dot. Empty and out-of-range texts fail too.
template <class Number>
std::optional<Number> number(std::string_view s) {
    Number value{};
    const auto [end, failure] = std::from_chars(s.data(), s.data() + s.size(), value);
    if (failure != std::errc() || end != s.data() + s.size()) return std::nullopt;
    return value;
}

/// A text in double quotes on one line. The character zero, which marks a damaged file, has no form in it.
std::string quoted(std::string_view text) {
    std::string result = "\"";
    for (const char32_t c : text::decode(text)) {
        if (c == U'"' || c == U'\\') result += '\\';
        // Lines are split before values are read, so a raw line break would cut the value in two.
        if (c == U'\n')
            result += "\\n";
        else if (c != U'\0')
            text::append(result, c);
    }
    return result += '"';
}

std::optional<std::string> unquoted(std::string_view s) {
    if (s.size() < 2 || s.front() != '"' || s.back() != '"') return std::nullopt;
    s = s.substr(1, s.size() - 2);
    std::string text;
    for (std::size_t i = 0; i < s.size(); ++i) {
        // A bare quote inside means that the text ended early. A backslash with nothing after it
        // has escaped the closing quote, as in `"abc\"`, so that text is refused as well.
        if (s[i] == '"') return std::nullopt;
        if (s[i] != '\\')
            text += s[i];
        else if (++i == s.size())
            return std::nullopt;
        else
            text += s[i] == 'n' ? '\n' : s[i];
    }
    return text;
}

}  // namespace

SettingsFile::SettingsFile(std::string file_path) : path_(std::move(file_path)) {
    std::string content;
    try {
        content = files::read_if_exists(path_, SIZE_LIMIT).value_or("");
        intact_ = text::valid(content) && content.find('\0') == std::string::npos;
        if (!intact_) logs::warning("{}: not a settings file", path_);
    } catch (const files::Error& error) {
        intact_ = false;
        logs::warning("{}", error.what());
    }
    // With no lines held, each getter yields its fallback.
    if (!intact_ || content.empty()) return;

    if (content.back() == '\n') content.pop_back();
    std::string section;
    for (std::string& whole : text::split(content, "\n")) {
        const std::string line = text::trim(whole);
        const std::size_t equals = line.find('=');
        const bool comment = line.starts_with(';') || line.starts_with('#');
        std::string key, value;
        if (line.starts_with('[') && line.ends_with(']')) {
            section = line.substr(1, line.size() - 2);
        } else if (!comment && equals != std::string::npos) {
            // The first equals sign divides the line: `a=b=c` has the key `a` and the value `b=c`.
            key = text::trim(line.substr(0, equals));
            value = text::trim(line.substr(equals + 1));
        }
        // A header line carries the section it opens, so `set()` finds a place even in a section
        // without keys.
        lines_.push_back({std::move(whole), section, std::move(key), std::move(value)});
    }
}

std::vector<SettingsFile::Line>::const_iterator SettingsFile::find(std::string_view section,
                                                                   std::string_view key) const {
    return std::find_if(lines_.begin(), lines_.end(),
                        [&](const Line& l) { return l.section == section && l.key == key; });
}

std::string_view SettingsFile::value_of(std::string_view section, std::string_view key) const {
    const auto line = find(section, key);
    // The view points into `lines_` and holds only until that line changes. An absent key gives an
    // empty text, which no conversion accepts.
    return line == lines_.end() ? "" : std::string_view(line->value);
}

bool SettingsFile::has(std::string_view section, std::string_view key) const {
    return find(section, key) != lines_.end();
}

bool SettingsFile::flag(std::string_view section, std::string_view key, bool fallback) const {
    const std::string_view value = value_of(section, key);
    return value == "true" || (value != "false" && fallback);
}

long long SettingsFile::whole(std::string_view section, std::string_view key, long long fallback) const {
    return number<long long>(value_of(section, key)).value_or(fallback);
}

double SettingsFile::real(std::string_view section, std::string_view key, double fallback) const {
    return number<double>(value_of(section, key)).value_or(fallback);
}

std::string SettingsFile::text(std::string_view section, std::string_view key,
                               std::string_view fallback) const {
    return unquoted(value_of(section, key)).value_or(std::string(fallback));
}

void SettingsFile::set_flag(std::string_view section, std::string_view key, bool value) {
    set(section, key, value ? "true" : "false");
}

void SettingsFile::set_whole(std::string_view section, std::string_view key, long long value) {
    set(section, key, std::to_string(value));
}

void SettingsFile::set_real(std::string_view section, std::string_view key, double value) {
    set(section, key, fmt::format("{:#}", value));
}

void SettingsFile::set_text(std::string_view section, std::string_view key, std::string_view value) {
    set(section, key, quoted(value));
}

void SettingsFile::remove(std::string_view section, std::string_view key) {
    // Takes repeated keys too, or a later one would come into force, since `find()` returns the
    // first.
    std::erase_if(lines_, [&](const Line& l) { return l.section == section && l.key == key; });
}

void SettingsFile::set(std::string_view section, std::string_view key, const std::string& value) {
    Line line{fmt::format("{}={}", key, value), std::string(section), std::string(key), value};
    if (const auto old = find(section, key); old != lines_.end()) {
        lines_[static_cast<std::size_t>(old - lines_.begin())] = std::move(line);
        return;
    }
    const auto inside = [&](const Line& l) { return l.section == section && !text::trim(l.whole).empty(); };
    const auto last = std::find_if(lines_.rbegin(), lines_.rend(), inside);
    if (last != lines_.rend()) {
        // `base()` is the place just after the line found. With `[a]`, `x=1`, a blank line and
        // `[b]`, a new key of `a` lands at index 2, before the blank line.
        lines_.insert(last.base(), std::move(line));
        return;
    }
    if (!lines_.empty()) lines_.push_back({});
    lines_.push_back({fmt::format("[{}]", section), line.section, "", ""});
    lines_.push_back(std::move(line));
}

void SettingsFile::save() {
    if (!intact_) {
        // Moved before anything is written: if this throws, the flag stays false and the next save
        // tries again. Once it is true, later saves leave the ".bad" file alone.
        files::move(path_, path_ + ".bad");
        intact_ = true;
    }
    std::string content;
    for (const Line& line : lines_) content += line.whole + '\n';
    files::replace(path_, content, files::Access::owner);
}
