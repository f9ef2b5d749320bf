/*
 * Turns a value into JSON text in one pass. `text` sets up a Writer, and `write` picks at compile
 * time how the value's type is written, coming back to itself for the parts of records, maps and
 * lists. They all append to the one buffer in the Writer, so the order of the calls is the order
 * of the text. The Writer also carries the Form, by which fields of a record are left out. Commas
 * and brackets come from the object and list helpers, since the Writer itself checks no structure.
 */
#pragma once

#include <array>
#include <bit>
#include <charconv>
#include <cmath>
#include <cstring>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "base/id.h"
#include "base/ordered_map.h"
#include "base/record.h"
#include "base/record_check.h"

namespace json {

/// A piece of JSON kept as it stands: arguments that are read once their kind is known, say.
struct Raw {
    // A Raw that was never filled still gives a valid JSON value.
    std::string text = "null";
    friend bool operator==(const Raw&, const Raw&) = default;
};

/// Writes JSON text straight from records, without a tree in between.
class Writer {
  public:
    explicit Writer(Form form) : form_(form) {}

    Form form() const { return form_; }

    void raw(std::string_view text) {
        room(text.size());
        std::memcpy(text_.data() + used_, text.data(), text.size());
        used_ += text.size();
    }
    void raw(char sign) {
        room(1);
        text_[used_++] = sign;
    }
    void real(double value);
    void text(std::string_view value);

    template <class Whole>
    void whole(Whole value) {
        // 24 characters hold any 64-bit number: the longest, such as -9223372036854775808, take
        // 20. `to_chars` therefore has room, and its error code is not looked at.
        room(24);
        char* const at = text_.data() + used_;
        used_ = static_cast<std::size_t>(std::to_chars(at, at + 24, value).ptr - text_.data());
    }

    // Hands the text over and leaves the writer ready for another one. The buffer may be longer
    // than what was written, so it is cut to `used_` first.
    std::string take() {
        text_.resize(used_);
        used_ = 0;
        return std::move(text_);
    }

  private:
    // Must come before each write into the buffer. `used_` never exceeds the buffer's size, so the
    // subtraction cannot wrap.
    void room(std::size_t size) {
        if (text_.size() - used_ < size) grow(size);
    }
    void grow(std::size_t size);

    // Its size is the space at hand, not the length of the text; only the first `used_` characters
    // count.
    std::string text_;
    std::size_t used_ = 0;
    Form form_;
};

// Decides what a field that omits empty values leaves out: an empty container or text, 0, false,
// an enum's value 0, an optional without a value, or else whatever equals a fresh T. An optional
// that holds 0 is not empty, as only its presence is asked for.
template <class T>
bool is_empty(const T& value) {
    if constexpr (requires { value.empty(); })
        return value.empty();
    else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
        return value == T{};
    else if constexpr (requires { value.has_value(); })
        return !value.has_value();
    else
        return value == T{};
}

// Declared ahead, since the helpers below and this function call each other.
template <class T>
void write(Writer& out, const T& value);

/// Writes the keys of one object.
class Keys {
  public:
    // Opens the object at once. There is no closing in a destructor, so `close` has to be called
    // exactly once, after the last key.
    explicit Keys(Writer& out) : out_(out) { out_.raw('{'); }
    void close() { out_.raw('}'); }

    Form form() const { return out_.form(); }

    template <class T>
    void operator()(std::string_view key, const T& value) {
        next();
        out_.text(key);
        out_.raw(':');
        write(out_, value);
    }

    /// For a key without signs that JSON text escapes.
    template <class T>
    void plain(std::string_view key, const T& value) {
        next();
        out_.raw('"');
        out_.raw(key);
        out_.raw("\":");
        write(out_, value);
    }

  private:
    void next() {
        if (!first_) out_.raw(',');
        first_ = false;
    }

    Writer& out_;
    bool first_ = true;
};

/// A record with keys of its own making offers `void write_other(json::Keys&) const`, which adds them after
/// the fields.
template <Record T>
void write_fields(Writer& out, const T& record) {
    Keys keys(out);
    const auto write_field = [&](const auto& f) {
        // The form is asked first: a field outside of it is not even read from the record.
        if (!f.traits.in(out.form())) return;
        const auto& value = std::invoke(f.member, record);
        if (f.traits.omits_empty && is_empty(value)) return;
        // An optional without a value loses its key even if the field does not omit empty values.
        // Within a list or a map the same optional is written as null.
        if constexpr (requires { value.has_value(); })
            if (!value.has_value()) return;
        keys.plain(f.key, value);
    };
    T::fields.apply([&](const auto&... f) { (write_field(f), ...); });
    // Gets the same Keys, so the comma before its first key is right whether or not a field was
    // written.
    if constexpr (requires { record.write_other(keys); }) record.write_other(keys);
    keys.close();
}

template <class Items>
void write_list(Writer& out, const Items& items) {
    out.raw('[');
    bool first = true;
    for (const auto& item : items) {
        if (!first) out.raw(',');
        first = false;
        write(out, item);
    }
    out.raw(']');
}

template <class T>
struct IsMap : std::false_type {};
template <class K, class V>
struct IsMap<OrderedMap<K, V>> : std::true_type {};

template <class T>
struct IsVariant : std::false_type {};
template <class... T>
struct IsVariant<std::variant<T...>> : std::true_type {};

/// What is written as a text, and may be the key of a map.
template <class T>
concept Word = NamedEnum<T> || std::is_convertible_v<const T&, std::string_view> || requires(const T& value) {
    { value.text() } -> std::convertible_to<std::string_view>;
};

// Gives a view into the value where it can. In the last case `auto` drops a reference, so a
// `text()` that returns a string by reference yields a copy here.
template <Word T>
auto text_of(const T& value) {
    if constexpr (NamedEnum<T>) {
        static_assert(record_check::NAMES_EACH_VALUE<T>);
        // The enum's value is itself the index of its name.
        return std::string_view(names_of<T>[static_cast<std::size_t>(value)]);
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
        return std::string_view(value);
    } else {
        return value.text();
    }
}

/// Writes any value that a record may hold. A type of its own kind offers `void write_json(json::Writer&)`.
template <class T>
void write(Writer& out, const T& value) {
    if constexpr (requires { value.write_json(out); }) {
        // Asked first, so a type's own way of writing wins over all the cases below. The order of
        // the others matters too where a type fits several.
        value.write_json(out);
    } else if constexpr (std::is_same_v<T, Raw>) {
        // Copied as it is, so it has to be one complete JSON value already.
        out.raw(value.text);
    } else if constexpr (std::is_same_v<T, bool>) {
        // bool is an integral type as well and would reach the number case if this one did not
        // come before it.
        out.raw(value ? std::string_view("true") : std::string_view("false"));
    } else if constexpr (std::is_integral_v<T>) {
        out.whole(value);
    } else if constexpr (std::is_floating_point_v<T>) {
        out.real(value);
    } else if constexpr (Record<T>) {
        write_fields(out, value);
    } else if constexpr (PlainRow<T>) {
        // Ties the members into a tuple of references, which the last case writes as a list:
        // members 3 and 4 become [3,4], without keys.
        std::apply([&](const auto... member) { write(out, std::tie(value.*member...)); }, T::row);
    } else if constexpr (IsMap<T>::value) {
        Keys keys(out);
        // What `text_of` returns lives until the whole call is over, so the view of the key holds
        // while it is written.
        for (const auto& [key, item] : value) keys(text_of(key), item);
        keys.close();
    } else if constexpr (IsVariant<T>::value) {
        // Only the held value is written; nothing in the text tells which alternative it was.
        std::visit([&](const auto& held) { write(out, held); }, value);
    } else if constexpr (requires { value.has_value(); }) {
        if (value.has_value())
            write(out, *value);
        else
            out.raw("null");
    } else if constexpr (Word<T>) {
        // Has to stand before the case of lists, because a std::string has `begin()` too and would
        // come out as a list of characters.
        out.text(text_of(value));
    } else if constexpr (requires { value.begin(); }) {
        write_list(out, value);
    } else {
        out.raw('[');
        bool first = true;
        const auto write_item = [&](const auto& item) {
            if (!first) out.raw(',');
            first = false;
            write(out, item);
        };
        // Pairs and tuples end up here. The comma operator keeps the items in order.
        std::apply([&](const auto&... item) { (write_item(item), ...); }, value);
        out.raw(']');
    }
}

/// The text of a record or of any value that a record may hold.
template <class T>
std::string text(const T& value, Form form = Form::file) {
    Writer out(form);
    write(out, value);
    return out.take();
}

}  // namespace json
