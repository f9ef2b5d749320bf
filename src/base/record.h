#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string_view>
#include <tuple>
#include <type_traits>

// A record is a struct with one list of its fields. Reading, writing and comparing follow from that list:
//
//     struct QueueEntry {
//         Id key;
//         int level = 0;
//         static constexpr Fields fields{
//             field("key", &QueueEntry::key, required),
//             field("level", &QueueEntry::level, omit_empty)};
//     };
//
// The compiler refuses a record whose list lacks a member. A member that is stored and sent in another way,
// or not at all, stands in a second list: `static constexpr auto keyless = std::tuple{&QueueEntry::seen};`

/// The forms in which a record leaves the program.
enum class Form : std::uint8_t {
    file = 1,   ///< the offline game's save, and the tables
    store = 2,  ///< what the kingdom server keeps
    wire = 4,   ///< messages between client and server
};

struct FieldTraits {
    bool omits_empty = false;
    bool keeps = false;
    bool is_required = false;
    bool is_lenient = false;
    bool is_all_or_nothing = false;
    std::uint8_t forms = 7;

    constexpr bool in(Form form) const { return forms & static_cast<std::uint8_t>(form); }

    friend constexpr FieldTraits operator|(FieldTraits a, FieldTraits b) {
        return {a.omits_empty || b.omits_empty,
                a.keeps || b.keeps,
                a.is_required || b.is_required,
                a.is_lenient || b.is_lenient,
                a.is_all_or_nothing || b.is_all_or_nothing,
                static_cast<std::uint8_t>(a.forms & b.forms)};
    }
};

/// Not written while it is empty, zero or false.
inline constexpr FieldTraits omit_empty{.omits_empty = true};
/// Stays as it was when the key is absent; other fields then take their default.
inline constexpr FieldTraits keep{.keeps = true};
/// Without this key the record is refused.
inline constexpr FieldTraits required{.is_required = true};
/// For maps and records: what is no JSON object counts as absent.
inline constexpr FieldTraits lenient{.is_lenient = true};
/// For lists whose entries others name by their place, and for parts that mean something else when they are
/// missing. With an unknown word of a newer kingdom in them, whatever holds them is left out.
inline constexpr FieldTraits all_or_nothing{.is_all_or_nothing = true};

/// Carried only by these forms; in the others the field is neither written nor touched.
template <class... Forms>
constexpr FieldTraits only(Forms... forms) {
    return {.forms = static_cast<std::uint8_t>((static_cast<unsigned>(forms) | ...))};
}

/// A field is a member of the record, or a function without arguments: its answer is written, and the key
/// then read like one that no field names.
template <class Record, class Member>
struct Field {
    std::string_view key;
    Member Record::*member;
    FieldTraits traits;
};

template <class Record, class Member, class... Traits>
constexpr Field<Record, Member> field(std::string_view key, Member Record::*member, Traits... traits) {
    return {key, member, (FieldTraits{} | ... | traits)};
}

/// One field of a list, in a type of its own: the fields of a record can have the same type.
template <std::size_t PLACE, class F>
struct FieldSlot {
    F field;
};

template <class Places, class... F>
struct FieldSlots;
template <std::size_t... PLACES, class... F>
struct FieldSlots<std::index_sequence<PLACES...>, F...> : FieldSlot<PLACES, F>... {
    constexpr FieldSlots(const F&... f) : FieldSlot<PLACES, F>{f}... {}

    /// Calls `use` with all of them.
    template <class Use>
    constexpr decltype(auto) apply(Use use) const {
        return use(static_cast<const FieldSlot<PLACES, F>&>(*this).field...);
    }
};

/// A record's fields. A std::tuple would do the same, but takes the compiler much longer.
template <class... F>
struct Fields : FieldSlots<std::index_sequence_for<F...>, F...> {
    using FieldSlots<std::index_sequence_for<F...>, F...>::FieldSlots;
    static constexpr std::size_t COUNT = sizeof...(F);
};
template <class... F>
Fields(F...) -> Fields<F...>;

template <class T>
concept Record = requires {
    T::fields.COUNT;
};

template <Record T, std::size_t PLACE>
constexpr const auto& field_at() {
    return []<class F>(const FieldSlot<PLACE, F>& slot) -> const F& { return slot.field; }(T::fields);
}

/// A record that is written as a plain list, `[x, y]`. Instead of `fields` it has the order of its members:
/// `static constexpr auto row = std::tuple{&Point::x, &Point::y};`
template <class T>
concept PlainRow = requires {
    std::tuple_size<std::remove_cvref_t<decltype(T::row)>>::value;
};

/// Two records are equal when all their fields are. Records live in the global namespace, where containers
/// find this.
template <Record T>
bool operator==(const T& a, const T& b) {
    return T::fields.apply(
        [&](const auto&... f) { return ((std::invoke(f.member, a) == std::invoke(f.member, b)) && ...); });
}

template <PlainRow T>
bool operator==(const T& a, const T& b) {
    return std::apply([&](const auto... member) { return ((a.*member == b.*member) && ...); }, T::row);
}

/// The names of an enumeration's values, in their order; specialise it to give an enumeration its texts:
/// `template <> inline constexpr auto names_of<Race> = std::array{"", "humans", "elves"};`
template <class Enum>
inline constexpr auto names_of = nullptr;

template <class T>
concept NamedEnum =
    std::is_enum_v<T> && !std::is_same_v<std::remove_cvref_t<decltype(names_of<T>)>, std::nullptr_t>;
