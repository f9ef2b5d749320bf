/*
 * Walks JSON text once with a single pointer, `at_`, checking syntax and UTF-8 as it goes and
 * building no tree. Callers look ahead with `kind()`, then take the value with the matching
 * function; `value_at_` remembers where that value began, so that a refusal can point there. The
 * first refusal sets `fault_at_`, after which `kind()` answers nothing and `open()` fails, so the
 * calls unwind by themselves. Line, column and key path are worked out only in `finish()`. Records
 * go through the one untemplated `read_fields`, which matches keys to a table and then resets what
 * was not read.
 */
#include "base/json_reader.h"

#include <algorithm>
#include <cassert>

#include "base/text.h"

namespace json {

namespace {

bool is_digit(char sign) { return sign >= '0' && sign <= '9'; }

/// Length of the character at `at`, or 0 when its bytes make none.
std::size_t character_length(const char* at, const char* end) {
    // Russian letters: most of all texts.
    const auto byte = [at](int i) { return static_cast<unsigned char>(at[i]); };
    // Lead bytes start at 0xC2 because 0xC0 and 0xC1 could only begin overlong forms. Whatever
    // fails this test gets the full decoding below.
    if (end - at >= 2 && byte(0) >= 0xC2 && byte(0) <= 0xDF && (byte(1) & 0xC0) == 0x80) return 2;
    std::size_t length = 0;
    const char32_t character = text::next({at, static_cast<std::size_t>(end - at)}, length);
    // Only a single broken byte counts as bad. A character that equals BROKEN but takes several
    // bytes was really written in the text and passes.
    return character == text::BROKEN && length == 1 ? 0 : length;
}

}  // namespace

Reader::Reader(std::string_view text, Rules rules)
    : begin_(text.data()), at_(begin_), end_(begin_ + text.size()), value_at_(begin_), rules_(rules) {
    // A constructor can't answer false, so the fault is merely stored, and the first read fails on
    // it.
    if (text.size() > rules_.size) refuse("текст слишком велик");
}

bool Reader::refuse(std::string reason, const char* at) {
    // Outer calls may refuse again while the first failure unwinds. Theirs are ignored, so the
    // reason closest to the cause is the one reported.
    if (!fault_at_) {
        fault_at_ = at;
        reason_ = std::move(reason);
    }
    return false;
}

bool Reader::refuse_word(std::string reason) {
    // Has to be asked before `refuse()`, which makes `failed()` true. A word refused after another
    // fault must not make that fault forgivable.
    if (!failed()) is_newer_word_ = rules_.can_be_newer();
    return refuse(std::move(reason));
}

bool Reader::refuse_key(std::string_view key) { return refuse("лишний ключ «" + std::string(key) + "»"); }

bool Reader::refuse_again(std::string_view key) { return refuse("ключ «" + std::string(key) + "» уже был"); }

bool Reader::place_of(std::string_view text, std::span<const char* const> names, std::size_t& place) {
    for (place = 0; place < names.size(); ++place)
        if (text == names[place]) return true;
    return refuse_word("неизвестное слово «" + std::string(text) + "»");
}

/// Takes back the refusal of a value that can be left out, and goes on behind it.
bool Reader::pass_over(const char* start, int depth) {
    // A forgivable value is read a second time from its start, now by `skip()`, so broken syntax
    // inside it is still refused. Depth is put back as well, because the abandoned read may have
    // left objects and lists open.
    if (!is_newer_word_) return false;
    is_newer_word_ = false;
    fault_at_ = nullptr;
    at_ = start;
    depth_ = depth;
    return skip();
}

void Reader::blanks() {
    while (at_ < end_ && (*at_ == ' ' || *at_ == '\n' || *at_ == '\r' || *at_ == '\t')) ++at_;
    value_at_ = at_;
}

Reader::Kind Reader::kind() {
    blanks();
    if (at_ == end_ || failed()) return Kind::nothing;
    switch (*at_) {
        case '{':
            return Kind::object;
        case '[':
            return Kind::list;
        case '"':
            return Kind::text;
        case 't':
        case 'f':
            return Kind::flag;
        case 'n':
            return Kind::null;
        default:
            return *at_ == '-' || is_digit(*at_) ? Kind::number : Kind::nothing;
    }
}

bool Reader::open(char sign) {
    blanks();
    if (failed()) return false;
    if (at_ == end_ || *at_ != sign)
        return refuse(sign == '{' ? "здесь нужен набор ключей" : "здесь нужен список");
    // With a limit of 64 the 65th bracket inside one another is refused, which also bounds the
    // recursion of `skip()`.
    if (++depth_ > rules_.depth) return refuse("слишком глубоко вложено");
    ++at_;
    return true;
}

// Answers false without a refusal, so it can also be used to ask whether an object or list is
// empty.
bool Reader::closes(char sign) {
    blanks();
    if (at_ == end_ || *at_ != sign) return false;
    ++at_;
    --depth_;
    return true;
}

bool Reader::close(char sign) { return closes(sign) || refuse(std::string("здесь нужно «") + sign + "»"); }

// After a comma another key or item has to follow, so `{"a":1,}` is refused by the read of the
// next key.
bool Reader::comma() {
    blanks();
    if (at_ == end_ || *at_ != ',') return false;
    ++at_;
    return true;
}

bool Reader::colon() {
    const char* const key_at = value_at_;  // what is wrong with a key is told at its place
    blanks();
    if (at_ == end_ || *at_ != ':') return refuse("здесь нужно двоеточие");
    value_at_ = key_at;
    ++at_;
    return true;
}

bool Reader::word(std::string_view expected) {
    // Only the beginning is compared: of `truex` the word is taken, and the `x` is refused by
    // whatever expects a comma, a bracket or the end.
    if (static_cast<std::size_t>(end_ - at_) < expected.size() ||
        std::string_view(at_, expected.size()) != expected)
        return refuse("непонятное слово");
    at_ += expected.size();
    return true;
}

bool Reader::flag(bool& value) {
    if (kind() != Kind::flag) return refuse("здесь нужно true или false");
    value = *at_ == 't';
    return word(value ? "true" : "false");
}

bool Reader::null() { return kind() == Kind::null ? word("null") : refuse("здесь нужно null"); }

// Checks the JSON grammar by hand and converts short whole numbers directly; the rest goes to
// `from_chars`. `at_` moves only on success.
bool Reader::real(double& value) {
    if (kind() != Kind::number) return refuse("здесь нужно число");
    const char* at = at_;
    const bool negative = *at == '-';
    if (negative) ++at;
    const char* const digits = at;
    // Stopping at 18 digits keeps the sum within 64 bits. A longer number leaves a digit behind,
    // so it isn't plain and takes the slow way.
    std::int64_t whole_part = 0;
    while (at < end_ && is_digit(*at) && at - digits < 18) whole_part = whole_part * 10 + (*at++ - '0');
    const auto count = at - digits;
    // `007` has three digits and begins with zero, so it is refused; `0.5` has one digit before
    // the point and passes.
    if (count == 0 || (count > 1 && *digits == '0')) return refuse("это не число");
    const bool plain = at == end_ || !(is_digit(*at) || *at == '.' || *at == 'e' || *at == 'E');
    // Whole numbers of up to 15 digits lie below 2^53, so the conversion to double is exact.
    if (plain && count <= 15) {
        value = static_cast<double>(negative ? -whole_part : whole_part);
        at_ = at;
        return true;
    }
    while (at < end_ && is_digit(*at)) ++at;
    const auto more_digits = [&] {
        const char* const from = at;
        while (at < end_ && is_digit(*at)) ++at;
        return at > from;
    };
    if (at < end_ && *at == '.' && (++at, !more_digits())) return refuse("это не число");
    if (at < end_ && (*at == 'e' || *at == 'E')) {
        if (++at < end_ && (*at == '+' || *at == '-')) ++at;
        if (!more_digits()) return refuse("это не число");
    }
    // Starts again at the sign and has to stop exactly where the grammar check did.
    const auto [stop, error] = std::from_chars(at_, at, value);
    if (stop != at || error != std::errc{} || !std::isfinite(value))
        return refuse("число слишком велико или мало");
    at_ = at;
    return true;
}

bool Reader::text(std::string_view& value) {
    if (kind() != Kind::text) return refuse("здесь нужен текст");
    // Text without escapes is handed out as a view into the source, with no copy. At the first
    // backslash the part read so far moves to `scratch_`, and `escaped_text()` goes on from that
    // backslash.
    const char* const start = ++at_;
    while (at_ < end_) {
        const auto byte = static_cast<unsigned char>(*at_);
        if (byte == '"') {
            value = std::string_view(start, static_cast<std::size_t>(at_++ - start));
            return true;
        }
        if (byte == '\\') {
            scratch_.assign(start, at_);
            return escaped_text(value);
        }
        if (byte < 0x20) return refuse("управляющий знак в тексте");
        const std::size_t length = byte < 0x80 ? 1 : character_length(at_, end_);
        if (length == 0) return refuse("текст не в UTF-8");
        at_ += length;
    }
    return refuse("текст не закончен");
}

bool Reader::escaped_text(std::string_view& value) {
    while (at_ < end_) {
        const auto byte = static_cast<unsigned char>(*at_);
        if (byte == '"') {
            ++at_;
            value = scratch_;
            return true;
        }
        if (byte < 0x20) return refuse("управляющий знак в тексте");
        if (byte != '\\') {
            const std::size_t length = byte < 0x80 ? 1 : character_length(at_, end_);
            if (length == 0) return refuse("текст не в UTF-8");
            scratch_.append(at_, length);
            at_ += length;
            continue;
        }
        if (++at_ == end_) break;
        // The two strings match by position: `n` is the sixth sign, and the sixth meaning is the
        // line feed. `u` is not among them and falls through to the code below.
        constexpr std::string_view SIGNS = "\"\\/bfnrt", MEANINGS = "\"\\/\b\f\n\r\t";
        const char sign = *at_++;
        if (const auto which = SIGNS.find(sign); which != SIGNS.npos) {
            scratch_ += MEANINGS[which];
            continue;
        }
        unsigned code = 0;
        if (sign != 'u' || !escape_code(code)) return refuse("непонятный знак после «\\»");
        // Characters beyond 0xFFFF are escaped as two halves. 0xD83D and 0xDE00 give 0x10000 +
        // (0x3D << 10) + 0x200 = 0x1F600. A low half that comes first, or a high one with no low
        // half behind it, is refused.
        if (code >= 0xD800 && code < 0xE000) {
            unsigned low = 0;
            const bool paired = code < 0xDC00 && end_ - at_ >= 2 && at_[0] == '\\' && at_[1] == 'u' &&
                                (at_ += 2, escape_code(low)) && low >= 0xDC00 && low < 0xE000;
            if (!paired) return refuse("половина знака в тексте");
            code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
        }
        text::append(scratch_, code);
    }
    return refuse("текст не закончен");
}

bool Reader::escape_code(unsigned& code) {
    if (end_ - at_ < 4) return false;
    const auto [stop, error] = std::from_chars(at_, at_ + 4, code, 16);
    // All four signs have to be hex digits: `12g4` stops after two and is refused.
    if (stop != at_ + 4 || error != std::errc{}) return false;
    at_ = stop;
    return true;
}

// Reads the value with the ordinary functions and drops the result, so skipped text must be as
// well formed as text that is used.
bool Reader::skip() {
    switch (kind()) {
        case Kind::object:
            return object([this](std::string_view) { return skip(); });
        case Kind::list:
            return list([this] { return skip(); });
        case Kind::null:
            return null();
        case Kind::nothing:
            return refuse("здесь нужно значение");
        case Kind::flag: {
            bool value;
            return flag(value);
        }
        case Kind::number: {
            double value;
            return real(value);
        }
        case Kind::text: {
            std::string_view value;
            return text(value);
        }
    }
    return false;
}

bool Reader::raw(std::string& value) {
    blanks();
    // Taken after the blanks, and `at_` ends right behind the value, so blanks around it are left
    // out while those inside it stay.
    const char* const start = at_;
    if (!skip()) return false;
    value.assign(start, at_);
    return true;
}

std::optional<Fault> Reader::finish() {
    if (!failed()) {
        blanks();
        if (at_ != end_) refuse("лишнее после конца");
    }
    // Asked again, because text left over after the value has only now been refused.
    if (!failed()) return std::nullopt;
    return Fault{place(), reason_};
}

/// Found only now, by going through the text once more: reading itself keeps no account of where it is.
std::string Reader::place() const {
    struct Level {
        bool list;
        int item;
        std::string key;
    };
    std::vector<Level> levels;
    std::size_t line = 1;
    const char* line_start = begin_;
    std::string last_text;
    // For `{"a":[1,x` with the fault at `x`, the colon stores key `a`, the bracket opens a list
    // and the comma raises its item to 1, which gives `1:9 a[1]`. Columns count bytes, so a
    // Russian letter takes two.
    for (const char* at = begin_; at < fault_at_; ++at) {
        if (*at == '\n') {
            ++line;
            line_start = at + 1;
        } else if (*at == '"') {
            // Strings are stepped over whole, so that brackets, commas and colons inside them
            // don't change the levels. An escape can carry `at` beyond the fault, hence the `min`
            // below.
            const char* const start = at + 1;
            while (++at < fault_at_ && *at != '"')
                if (*at == '\\') ++at;
            last_text.assign(start, std::min(at, fault_at_));
        } else if (*at == '{' || *at == '[') {
            levels.push_back({*at == '[', 0, {}});
        } else if (levels.empty()) {
            // Outside any bracket there is no level to change, and `back()` or `pop_back()` on an
            // empty vector would be undefined.
            continue;
        } else if (*at == '}' || *at == ']') {
            levels.pop_back();
        } else if (*at == ':') {
            levels.back().key = last_text;
        } else if (*at == ',') {
            ++levels.back().item;
            // Until the next colon no key is known, so a fault in between is told with the path of
            // the enclosing object.
            levels.back().key.clear();
        }
    }
    std::string place = std::to_string(line) + ':' + std::to_string(fault_at_ - line_start + 1);
    constexpr std::size_t SHOWN_LEVELS = 12;
    std::string path;
    for (std::size_t i = 0; i < std::min(levels.size(), SHOWN_LEVELS); ++i) {
        const Level& level = levels[i];
        if (level.list)
            path += '[' + std::to_string(level.item) + ']';
        else if (!level.key.empty())
            path += (path.empty() ? "" : ".") + level.key;
    }
    return path.empty() ? place : place + ' ' + path;
}

bool read_fields(Reader& in, void* record, const RecordReader& reader) {
    const std::size_t count = reader.fields.size();
    FieldSet seen;
    assert(count <= seen.size());
    // A key that isn't there has no place of its own, so its refusal points at the start of the
    // record.
    const char* const start = in.here();
    std::size_t next = 0;  // keys mostly come in the order in which they are written
    const bool good = in.object([&](std::string_view key) {
        // The search starts at the field found last and wraps round, so keys in written order need
        // about two comparisons. An unknown key tries every field once and leaves `next` where it
        // was.
        for (std::size_t tried = 0; tried < count; ++tried, next = next + 1 == count ? 0 : next + 1) {
            const FieldReader& f = reader.fields[next];
            if (f.key != key) continue;
            if (!f.traits.in(in.rules().form)) return in.skip();
            // The value is passed over without marking the field as seen, so below it is treated
            // like an absent key.
            if (f.traits.is_lenient && in.kind() != Reader::Kind::object) return in.skip();
            // Without `known_keys_only` a repeated key is simply read again over the first value.
            if (seen[next] && in.rules().known_keys_only) return in.refuse_again(key);
            seen.set(next);
            return f.read(in, record);
        }
        return reader.read_other(in, record, key);
    });
    if (!good) return false;
    // From here on `seen` means "leave alone". Of three fields, one read, one absent and optional,
    // one not in this form, the bits become 1, 0, 1 and only the second is reset. An absent field
    // with `keeps` holds on to its old value.
    for (std::size_t i = 0; i < count; ++i) {
        const FieldReader& f = reader.fields[i];
        if (seen[i]) continue;
        const bool is_expected = f.traits.in(in.rules().form);
        if (is_expected && f.traits.is_required)
            return in.refuse("нет ключа «" + std::string(f.key) + "»", start);
        if (!is_expected || f.traits.keeps) seen.set(i);
    }
    // Resetting builds a whole fresh record, which is spared when every field is settled.
    if (seen.count() < count) reader.reset(record, seen);
    return true;
}

}  // namespace json
