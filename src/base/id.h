#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>

/// A short text made small: four bytes, compared as a number, printed as its text.
///
/// Making an Id from a text remembers that text for good. So tables, stored data and rules make Ids, while
/// whatever a stranger sends is only looked up with `known`. Ids live on the main thread. Their numbers
/// depend on the order in which texts were met: never let an outcome hang on them.
///
/// Objects on maps come and go by the million, so their ids, such as "k1234", are numbers themselves: they
/// are always known and cost no memory.
class Id {
  public:
    constexpr Id() = default;
    Id(std::string_view text);
    Id(const char* text) : Id(std::string_view(text)) {}

    static std::optional<Id> known(std::string_view text);

    /// The view holds for good; that of an object's id until a thousand others have been asked for.
    std::string_view text() const;
    constexpr bool empty() const { return number_ == 0; }
    constexpr std::uint32_t number() const { return number_; }
    /// Whether it has the form of the ids of objects.
    constexpr bool is_object() const { return number_ >= OBJECT; }

    friend constexpr bool operator==(Id, Id) = default;

  private:
    /// From here on a number is a prefix and the number behind it.
    static constexpr std::uint32_t OBJECT = 1u << 31;
    static std::uint32_t object_number(std::string_view text);

    std::uint32_t number_ = 0;
};

template <>
struct std::hash<Id> {
    std::size_t operator()(Id id) const noexcept { return id.number() * 0x9E3779B97F4A7C15ull >> 16; }
};

template <std::size_t N>
struct LiteralText {
    char chars[N];
    constexpr LiteralText(const char (&text)[N]) { std::copy_n(text, N, chars); }
};

/// `"farm"_id` is looked up once and costs nothing afterwards.
template <LiteralText TEXT>
Id operator""_id() {
    static const Id id{std::string_view(TEXT.chars)};
    return id;
}
