#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

/// A short message to the player. Screens leave out what they already show themselves: what it is about is
/// known by its words, since a kingdom sends nothing else.
struct Toast {
    enum class About : std::uint8_t { nothing, built, trained, healed, researched, reward, hero_level, raid };

    // The sentences by which they are known.
    static constexpr std::string_view BUILT = "Готово: %s, %d ур.", TRAINED = "Обучено: %s × %d",
                                      HEALED = "%s: вылечено %d", RESEARCHED = "Исследование: %s, %d ур.",
                                      REWARD = "Награда: %s", HERO_LEVEL = "%s: уровень %d",
                                      RAID = "%s! %s идёт на ваш город";

    template <std::convertible_to<std::string> T>
    Toast(T&& text) : text(std::forward<T>(text)), about(about_of(this->text)) {}

    std::string text;
    About about;

    operator const std::string&() const { return text; }  // for who cares about nothing else

  private:
    static About about_of(std::string_view text);
};
