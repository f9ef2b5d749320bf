/*
 * Calls the checks of record_check as ordinary functions on small records and enumerations, sound
 * ones and ones with a single kind of mistake. The results are tested at run time, because a
 * mistake caught by the compiler would keep this test from building.
 */
#include "base/record_check.h"

#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <vector>

// What these records and enumerations do wrong must not compile where they are read or written.

namespace {

struct Whole {
    int count = 0;
    std::optional<int> level;
    std::vector<std::string> names;
    std::array<double, 2> place{};
    bool seen = false;

    std::string text() const { return {}; }

    // Four data members have fields and the fifth is in keyless. text is a function, so its field
    // must not make up for a forgotten data member.
    static constexpr Fields fields{field("count", &Whole::count), field("level", &Whole::level),
                                   field("names", &Whole::names), field("place", &Whole::place),
                                   field("text", &Whole::text)};
    static constexpr auto keyless = std::tuple{&Whole::seen};
};

struct Forgetful {
    int count = 0;
    bool seen = false;
    bool done = false;

    // done is in neither list.
    static constexpr Fields fields{field("count", &Forgetful::count), field("seen", &Forgetful::seen)};
};

struct Derived : Whole {
    int more = 0;

    // Members of the base have to be listed again here, next to the record's own.
    static constexpr Fields fields{field("count", &Derived::count), field("level", &Derived::level),
                                   field("names", &Derived::names), field("place", &Derived::place),
                                   field("more", &Derived::more)};
    static constexpr auto keyless = std::tuple{&Derived::seen};
};

struct ForgetsOfBase : Whole {
    int more = 0;

    // Leaves out level, names, place and seen, which come from the base.
    static constexpr Fields fields{field("count", &ForgetsOfBase::count),
                                   field("more", &ForgetsOfBase::more)};
    static constexpr auto keyless = std::tuple{};
};

struct Copied {
    int first = 0, second = 0;

    // Two keys lead to the same member, so second would never be read or written.
    static constexpr Fields fields{field("first", &Copied::first), field("second", &Copied::first)};
};

struct SameKey {
    int first = 0, second = 0;

    // Two members share one key.
    static constexpr Fields fields{field("first", &SameKey::first), field("first", &SameKey::second)};
};

struct Place {
    int x = 0, y = 0, z = 0;
    // A record may list its members as a row without keys; this one lacks z.
    static constexpr auto row = std::tuple{&Place::x, &Place::y};
};

enum class Good : std::uint8_t { none, one, five };
enum class Nameless : std::uint8_t { one, two };
enum class Shifted : std::uint8_t { zero, one, two };
enum class TooMany : std::uint8_t { one };

}  // namespace

// The specialisations stand outside the unnamed namespace, because they must be declared in a
// namespace that encloses their template.
template <>
inline constexpr auto names_of<Good> = std::array{"", "one", "5"};
// One name for two values leaves the last without any.
template <>
inline constexpr auto names_of<Nameless> = std::array{"one"};
// The number of names is right, but each belongs to another value: zero would be called "one".
template <>
inline constexpr auto names_of<Shifted> = std::array{"one", "two", "zero"};
template <>
inline constexpr auto names_of<TooMany> = std::array{"one", "two"};

TEST(RecordCheck, a_member_without_a_field_is_found) {
    using namespace record_check;
    EXPECT_TRUE(lists_all<Whole>());
    EXPECT_TRUE(lists_all<Derived>());
    EXPECT_FALSE(lists_all<Forgetful>());
    EXPECT_FALSE(lists_all<ForgetsOfBase>());
    EXPECT_FALSE(lists_all<Place>());
    EXPECT_FALSE(has_twins<Whole>());
    EXPECT_TRUE(has_twins<Copied>());
    EXPECT_TRUE(has_twins<SameKey>());
}

TEST(RecordCheck, a_value_without_its_own_name_is_found) {
    using namespace record_check;
    // "5" passes for five although it is not the enumerator's name, while Shifted fails because
    // its names belong to other values.
    EXPECT_TRUE(!has_nameless<Good>() && names_fit<Good>());
    EXPECT_TRUE(has_nameless<Nameless>());
    EXPECT_FALSE(names_fit<Shifted>());
    EXPECT_FALSE(names_fit<TooMany>());
}
