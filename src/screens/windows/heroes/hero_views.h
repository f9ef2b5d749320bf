#pragma once

#include <optional>

#include "content/heroes.h"
#include "screens/shell/body.h"

// What the window "Командиры" is made of.

enum class HeroTab : std::uint8_t { info, skills, talents };

/// What the player looks at there; he finds it again when he comes back.
struct HeroChoice {
    HeroId hero;
    // Only such heroes are listed.
    std::optional<Rarity> rarity;
    std::optional<TroopType> troop;
    HeroTab tab = HeroTab::info;

    bool operator==(const HeroChoice&) const = default;
};

/// Under this name the window keeps when its hero has grown last, by `frames::now`.
inline constexpr const char* GROWN_AT = "grown_at";

// Each adds its part to the column beside a hero's portrait.
void add_unlocking(Body& body, Column& column, const Hero& hero);
void add_stars(Body& body, Column& column, const Hero& hero);
void add_hero_info(Body& body, Column& column, const Hero& hero);
void add_hero_cards(Body& body, Column& column, const Hero& hero);
void add_talents(Body& body, Column& column, const Hero& hero);

/// The card that the player looks at, to stand beside the others; null when there is none.
std::unique_ptr<Control> chosen_card(Body& body, const Hero& hero);
