#pragma once

#include <array>

#include "base/record.h"

// What the compiler finds out by itself about lists of fields and of names, so that nobody has to remember
// them.

namespace record_check {

/// Stands for a value of any type. Nobody asks it for one.
struct Anything {
    template <class T>
    operator T() const {
        __builtin_unreachable();
    }
};

/// Whether an aggregate has at least that many members. A base class counts as one.
template <class T, std::size_t COUNT>
constexpr bool HAS_MEMBERS = []<std::size_t... I>(std::index_sequence<I...>) {
    return requires { T{(static_cast<void>(I), Anything{})...}; };
}
(std::make_index_sequence<COUNT>{});

template <class Pointer>
struct Listed;
template <class Class, class Member>
struct Listed<Member Class::*> {
    using Owner = Class;
    static constexpr bool IS_DATA = !std::is_function_v<Member>;
};

/// Whether these are all the data members of a record and of its base class.
template <class T, class... Pointers>
constexpr bool are_all_members(Pointers...) {
    const auto has_no_more = []<class Owner>(std::type_identity<Owner>) {
        constexpr bool IS_DERIVED =
            std::is_same_v<Owner, T> && (... || !std::is_same_v<typename Listed<Pointers>::Owner, T>);
        constexpr std::size_t COUNT =
            (std::size_t{IS_DERIVED} + ... +
             (Listed<Pointers>::IS_DATA && std::is_same_v<typename Listed<Pointers>::Owner, Owner>));
        return HAS_MEMBERS<Owner, COUNT> && !HAS_MEMBERS<Owner, COUNT + 1>;
    };
    // What only inherits its list may have whatever else it wants.
    constexpr bool INHERITS = (... && !std::is_same_v<typename Listed<Pointers>::Owner, T>);
    return (INHERITS || has_no_more(std::type_identity<T>{})) &&
           (... && has_no_more(std::type_identity<typename Listed<Pointers>::Owner>{}));
}

/// A record that is never made, but whose members have addresses.
template <class T>
union Unmade {
    char nothing = 0;
    T record;

    constexpr Unmade() {}
    ~Unmade() {}
};
template <class T>
inline constinit Unmade<T> UNMADE{};

/// Whether two fields have the same member, or the same key.
template <class T>
constexpr bool has_twins() {
    return T::fields.apply([](const auto&... f) {
        const std::array<std::string_view, sizeof...(f)> keys{f.key...};
        std::array<const void*, sizeof...(f)> members{};
        std::size_t count = 0;
        [[maybe_unused]] const auto note = [&](auto member) {
            if constexpr (std::is_member_object_pointer_v<decltype(member)>)
                members[count++] = &(UNMADE<T>.record.*member);
        };
        (note(f.member), ...);
        for (std::size_t i = 1; i < keys.size(); ++i)
            for (std::size_t k = 0; k < i; ++k)
                if (keys[i] == keys[k] || (i < count && members[i] == members[k])) return true;
        return false;
    });
}

template <class T>
constexpr bool lists_all() {
    if constexpr (PlainRow<T>)
        return std::apply([](const auto... member) { return are_all_members<T>(member...); }, T::row);
    else if constexpr (requires { T::keyless; })
        return std::apply(
            [](const auto... rest) {
                return T::fields.apply(
                    [&](const auto&... f) { return are_all_members<T>(f.member..., rest...); });
            },
            T::keyless);
    else
        return T::fields.apply([](const auto&... f) { return are_all_members<T>(f.member...); });
}

/// Does not compile unless a record lists each of its members, once.
template <class T>
constexpr bool LISTS_EACH_MEMBER = [] {
    static_assert(
        lists_all<T>(),
        "This record has a member that its `fields` or its `row` lacks, so it would be lost when the "
        "record is stored or sent. One that needs no key stands in `keyless`: see base/record.h.");
    if constexpr (Record<T>)
        static_assert(!has_twins<T>(), "Two fields of this record have the same key or the same member.");
    return true;
}();

/// What the code calls a value of an enumeration; a number where it has no name for it.
template <auto VALUE>
constexpr std::string_view enumerator() {
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("VALUE = "));
    text = text.substr(0, text.find_first_of(";]"));
    return text.substr(text.find_last_of(" :)") + 1);
}

constexpr bool is_number(std::string_view text) { return text[0] >= '0' && text[0] <= '9'; }

/// The same for as many values as an enumeration has names, and for one more.
template <NamedEnum Enum>
constexpr auto ENUMERATORS = []<std::size_t... I>(std::index_sequence<I...>) {
    return std::array{enumerator<static_cast<Enum>(I)>()...};
}
(std::make_index_sequence<names_of<Enum>.size() + 1>{});

/// Whether each value has a name of its own. That can be another one than in the code, but not the one of
/// another value: then the order is wrong, and what is stored would change its meaning.
template <NamedEnum Enum>
constexpr bool names_fit() {
    const auto& code = ENUMERATORS<Enum>;
    for (std::size_t i = 0; i + 1 < code.size(); ++i) {
        const std::string_view name = names_of<Enum>[i];
        if (is_number(code[i])) return false;
        for (std::size_t other = 0; other + 1 < code.size(); ++other)
            if (i != other && (name == code[other] || name == names_of<Enum>[other])) return false;
    }
    return true;
}

template <NamedEnum Enum>
constexpr bool has_nameless() {
    return !is_number(ENUMERATORS<Enum>.back());
}

/// Does not compile unless an enumeration's names are complete and in order.
template <NamedEnum Enum>
constexpr bool NAMES_EACH_VALUE = [] {
    static_assert(!has_nameless<Enum>(), "This enumeration has a value without a name in its `names_of`.");
    static_assert(names_fit<Enum>(),
                  "The names in `names_of` are not those of this enumeration's values, in their order.");
    return true;
}();

}  // namespace record_check
