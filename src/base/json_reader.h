#pragma once

#include <bitset>
#include <cstdint>
#include <limits>
#include <span>

#include "base/json_writer.h"

namespace json {

/// Where and why a text was refused.
struct Fault {
    std::string place;  ///< line and column, and the keys that lead there: `3:14 farm.levels[2].cost`
    std::string reason;
    std::string text() const { return place + ": " + reason; }
};

/// How strict a reader is. Our own files are read as they are; a stranger's words make nothing new. What the
/// kingdom tells may have words that are newer than this program: whatever holds one is left out where that
/// is possible, and the rest is read.
struct Rules {
    Form form = Form::file;
    bool known_keys_only = false;  ///< a key that the record lacks is a fault: for tables, where it is a slip
    bool foreign = false;          ///< texts make no new Ids; whole numbers and amounts are checked
    int depth = 64;
    std::size_t size = std::size_t{256} << 20;

    bool can_be_newer() const { return form == Form::wire && !foreign; }
};

/// Reads JSON text straight into records. Every function answers false once something was refused, and the
/// first fault stays: callers just pass the answer on.
class Reader {
  public:
    enum class Kind { nothing, null, flag, number, text, list, object };

    explicit Reader(std::string_view text, Rules rules = {});

    const Rules& rules() const { return rules_; }

    /// What comes next, without taking it.
    Kind kind();

    bool flag(bool& value);
    bool real(double& value);
    /// The view holds until the next text is read.
    bool text(std::string_view& value);
    bool null();
    bool skip();
    bool raw(std::string& value);

    /// Calls `read(key)` for each key; the call has to read the value. The key's view holds until then.
    template <class Read>
    bool object(Read read) {
        if (!open('{')) return false;
        if (closes('}')) return true;
        do {
            std::string_view key;
            if (!text(key) || !colon() || !read(key)) return false;
        } while (comma());
        return close('}');
    }

    /// Calls `read()` for each item; the call has to read it.
    template <class Read>
    bool list(Read read) {
        if (!open('[')) return false;
        if (closes(']')) return true;
        do {
            if (!read()) return false;
        } while (comma());
        return close(']');
    }

    /// Reads an entry of a list or a part that may be missing. When it is refused for a newer kingdom's word,
    /// it is passed over, and `leave_out()` has to remove what was read of it.
    template <class Read, class LeaveOut>
    bool part(bool can_go, Read read, LeaveOut leave_out) {
        const char* const start = at_;
        const int depth = depth_;
        if (read()) return true;
        if (!can_go || !pass_over(start, depth)) return false;
        leave_out();
        return true;
    }

    /// Finds a text among names, or refuses it.
    bool place_of(std::string_view text, std::span<const char* const> names, std::size_t& place);

    /// Where the next value begins.
    const char* here() {
        blanks();
        return at_;
    }

    /// Refuses what was read last, or what began at a place. Answers false.
    bool refuse(std::string reason) { return refuse(std::move(reason), value_at_); }
    bool refuse(std::string reason, const char* at);
    bool refuse_word(std::string reason);
    bool refuse_key(std::string_view key);
    bool refuse_again(std::string_view key);
    bool failed() const { return fault_at_ != nullptr; }

    /// To be called at the end: refuses what follows the value.
    std::optional<Fault> finish();

  private:
    void blanks();
    bool open(char sign);
    bool close(char sign);
    bool closes(char sign);
    bool comma();
    bool colon();
    bool word(std::string_view expected);
    bool pass_over(const char* start, int depth);
    bool escaped_text(std::string_view& value);
    bool escape_code(unsigned& code);
    std::string place() const;

    const char* begin_;
    const char* at_;
    const char* end_;
    const char* value_at_;
    const char* fault_at_ = nullptr;
    bool is_newer_word_ = false;  ///< that is the fault
    int depth_ = 0;
    std::string reason_;
    std::string scratch_;
    Rules rules_;
};

template <class T>
bool read(Reader& in, T& value);

template <class T>
bool read_whole(Reader& in, T& value) {
    double number = 0;
    if (!in.real(number)) return false;
    const double cut = std::trunc(number);
    if (in.rules().foreign && (cut != number || cut < 0)) return in.refuse("здесь нужно целое число от нуля");
    // The bounds are rounded to reals, so the upper one is the first number beyond the type.
    constexpr double LOW = static_cast<double>(std::numeric_limits<T>::min());
    constexpr double BEYOND = static_cast<double>(std::numeric_limits<T>::max() / 2 + 1) * 2;
    if (cut < LOW || cut >= BEYOND) return in.refuse("число слишком велико");
    value = static_cast<T>(cut);
    return true;
}

/// Turns a text into the value that it stands for: the key of a map, or a text.
template <class T>
bool from_text(Reader& in, std::string_view text, T& value) {
    if constexpr (std::is_same_v<T, std::string>) {
        value = text;
        return true;
    } else if constexpr (NamedEnum<T>) {
        static_assert(record_check::NAMES_EACH_VALUE<T>);
        std::size_t place = 0;
        if (!in.place_of(text, names_of<T>, place)) return false;
        value = static_cast<T>(place);
        return true;
    } else if constexpr (std::is_base_of_v<Id, T>) {
        if (!in.rules().foreign) {
            value = T(text);
            return true;
        }
        const auto known = T::known(text);
        if (!known) return in.refuse("неизвестное слово");
        value = *known;
        return true;
    } else {
        auto parsed = T::parse(text);
        if (!parsed) return in.refuse_word("не понять «" + std::string(text) + "»");
        value = *parsed;
        return true;
    }
}

/// How one field of a record is read.
struct FieldReader {
    std::string_view key;
    FieldTraits traits;
    bool (*read)(Reader&, void* record);
};

/// Which fields of a record need no default.
using FieldSet = std::bitset<256>;

/// All that reading a kind of record needs. The work itself is done by one function for all records, which
/// spares the compiler much.
struct RecordReader {
    std::span<const FieldReader> fields;
    void (*reset)(void* record, const FieldSet& but);
    bool (*read_other)(Reader&, void* record, std::string_view key);
};

bool read_fields(Reader& in, void* record, const RecordReader& reader);

/// Takes a key that no member is read from. A record with keys of its own making offers
/// `bool read_other(json::Reader&, std::string_view key)` for that.
template <Record T>
bool read_other(Reader& in, T& record, std::string_view key) {
    if constexpr (requires { record.read_other(in, key); })
        return record.read_other(in, key);
    else
        return in.rules().known_keys_only ? in.refuse_key(key) : in.skip();
}

template <class T>
bool read_list(Reader& in, T& value, bool can_lose) {
    value.clear();
    return in.list([&] {
        return in.part(
            can_lose, [&] { return read(in, value.emplace_back()); }, [&] { value.pop_back(); });
    });
}

template <class T>
bool read_optional(Reader& in, T& value, bool can_lose) {
    if (in.kind() == Reader::Kind::null) {
        value.reset();
        return in.null();
    }
    // For Clang a record that stands within another has no default yet.
    const auto read_it = [&] { return read(in, value.emplace(std::remove_cvref_t<decltype(*value)>{})); };
    return in.part(can_lose, read_it, [&] { value.reset(); });
}

template <class T>
bool read_all_or_nothing(Reader& in, T& value) {
    if constexpr (requires { value.has_value(); })
        return read_optional(in, value, false);
    else
        return read_list(in, value, false);
}

template <Record T, std::size_t... I>
constexpr auto field_readers(std::index_sequence<I...>) {
    return std::array<FieldReader, sizeof...(I)>{
        FieldReader{field_at<T, I>().key, field_at<T, I>().traits, [](Reader& in, void* record) {
                        constexpr auto MEMBER = field_at<T, I>().member;
                        if constexpr (field_at<T, I>().traits.is_all_or_nothing)
                            return read_all_or_nothing(in, static_cast<T*>(record)->*MEMBER);
                        else if constexpr (std::is_member_object_pointer_v<decltype(MEMBER)>)
                            return json::read(in, static_cast<T*>(record)->*MEMBER);
                        else
                            return read_other(in, *static_cast<T*>(record), field_at<T, I>().key);
                    }}...};
}

/// Gives fields their defaults again.
template <Record T>
void reset_fields(T& record, const FieldSet& but) {
    T fresh{};
    std::size_t place = 0;
    const auto reset = [&](const auto& f) {
        if constexpr (std::is_member_object_pointer_v<decltype(f.member)>)
            if (!but[place]) record.*f.member = std::move(fresh.*f.member);
        ++place;
    };
    T::fields.apply([&](const auto&... f) { (reset(f), ...); });
}

template <Record T>
bool read_fields(Reader& in, T& record) {
    static_assert(record_check::LISTS_EACH_MEMBER<T>);
    static constexpr auto FIELDS = field_readers<T>(std::make_index_sequence<T::fields.COUNT>{});
    constexpr auto RESET = [](void* whole, const FieldSet& but) {
        reset_fields(*static_cast<T*>(whole), but);
    };
    constexpr auto OTHER = [](Reader& reader, void* whole, std::string_view key) {
        return read_other(reader, *static_cast<T*>(whole), key);
    };
    static constexpr RecordReader READER{FIELDS, RESET, OTHER};
    return read_fields(in, &record, READER);
}

template <class... T>
bool read_variant(Reader& in, std::variant<T...>& value) {
    const Reader::Kind kind = in.kind();
    const auto fits = [kind]<class Held>(std::type_identity<Held>) {
        if constexpr (std::is_same_v<Held, bool>)
            return kind == Reader::Kind::flag;
        else if constexpr (std::is_arithmetic_v<Held>)
            return kind == Reader::Kind::number;
        else if constexpr (Record<Held> || IsMap<Held>::value)
            return kind == Reader::Kind::object;
        else if constexpr (Word<Held>)
            return kind == Reader::Kind::text;
        else
            return kind == Reader::Kind::list;
    };
    bool good = false;
    const bool found =
        ((fits(std::type_identity<T>{}) && (good = read(in, value.template emplace<T>()), true)) || ...);
    return found ? good : in.refuse("здесь нужно значение другого вида");
}

/// Reads one part of a pair, a tuple or an array.
template <class T>
bool read_item(Reader& in, T& value, std::size_t place) {
    return [&]<std::size_t... I>(std::index_sequence<I...>) {
        bool good = false;
        static_cast<void>(((I == place && (good = read(in, std::get<I>(value)), true)) || ...));
        return good;
    }
    (std::make_index_sequence<std::tuple_size_v<T>>{});
}

/// Reads any value that a record may hold. A type of its own kind offers `bool read_json(json::Reader&)`.
template <class T>
bool read(Reader& in, T& value) {
    if constexpr (requires { value.read_json(in); }) {
        return value.read_json(in);
    } else if constexpr (std::is_same_v<T, Raw>) {
        return in.raw(value.text);
    } else if constexpr (std::is_same_v<T, bool>) {
        return in.flag(value);
    } else if constexpr (std::is_integral_v<T>) {
        return read_whole(in, value);
    } else if constexpr (std::is_floating_point_v<T>) {
        double number = 0;
        if (!in.real(number)) return false;
        value = static_cast<T>(number);
        return true;
    } else if constexpr (Record<T>) {
        return read_fields(in, value);
    } else if constexpr (PlainRow<T>) {
        static_assert(record_check::LISTS_EACH_MEMBER<T>);
        auto members = std::apply([&](const auto... member) { return std::tie(value.*member...); }, T::row);
        return read(in, members);
    } else if constexpr (IsMap<T>::value) {
        value.clear();
        return in.object([&](std::string_view text) {
            typename T::key_type key{};
            bool is_known = false;
            const auto read_entry = [&] {
                if (!from_text(in, text, key)) return false;
                if (in.rules().known_keys_only && value.contains(key)) return in.refuse_again(text);
                auto& item = value[key];
                is_known = true;
                if (!read(in, item)) return false;
                if constexpr (std::is_floating_point_v<typename T::mapped_type>)
                    if (in.rules().foreign && item < 0) return in.refuse("здесь нужно число от нуля");
                return true;
            };
            return in.part(true, read_entry, [&] {
                if (is_known) value.erase(key);
            });
        });
    } else if constexpr (IsVariant<T>::value) {
        return read_variant(in, value);
    } else if constexpr (requires { value.has_value(); }) {
        return read_optional(in, value, true);
    } else if constexpr (Word<T>) {
        std::string_view text;
        return in.text(text) && from_text(in, text, value);
    } else if constexpr (requires { std::tuple_size<T>::value; }) {
        constexpr std::size_t SIZE = std::tuple_size_v<T>;
        const char* const start = in.here();
        const auto wrong_size = [&] {
            return in.refuse("здесь нужно значений: " + std::to_string(SIZE), start);
        };
        std::size_t count = 0;
        const bool good = in.list([&] {
            if (count < SIZE) return read_item(in, value, count++);
            return in.rules().can_be_newer() ? in.skip() : wrong_size();
        });
        return good && (count == SIZE || wrong_size());
    } else {
        return read_list(in, value, true);
    }
}

/// Fills a record, or any value that a record may hold, from a text. Answers the fault if there is one; the
/// value is then half filled and of no use.
template <class T>
[[nodiscard]] std::optional<Fault> parse(std::string_view text, T& value, Rules rules = {}) {
    Reader in(text, rules);
    read(in, value);
    return in.finish();
}

}  // namespace json
