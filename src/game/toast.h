#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <utility>

/// A short message to the player. What it is about lets screens leave out what they already show themselves:
///
///     state.toast(text);
///     state.toast({text, Toast::About::reward});
struct Toast {
    enum class About : std::uint8_t { nothing, built, trained, healed, researched, reward, hero_level, raid };

    template <std::convertible_to<std::string> T>
    Toast(T&& text, About about = About::nothing) : text(std::forward<T>(text)), about(about) {}

    std::string text;
    About about;

    operator const std::string&() const { return text; }  // for who cares about nothing else
};
