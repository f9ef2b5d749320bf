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
};

// Each adds its part to the column beside a hero's portrait.
void add_unlocking(Body& body, Column& column, const Hero& hero);
void add_stars(Body& body, Column& column, const Hero& hero);
void add_hero_info(Body& body, Column& column, const Hero& hero);
void add_hero_cards(Body& body, Column& column, const Hero& hero);
void add_talents(Body& body, Column& column, const Hero& hero);
