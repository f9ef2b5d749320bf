#pragma once

#include <array>

#include "content/ids.h"
#include "screens/shell/body.h"

// The cards among which the player chooses for a hero.

inline constexpr std::array SLOT_NAME{"Родное", "Выучка I", "Выучка II"};

/// What the player looks at. The filters stay when he turns to another hero.
struct CardChoice {
    static constexpr int NO_SLOT = -1;
    enum class Type : std::uint8_t { any, passive, every, event };

    HeroId hero;
    int slot = NO_SLOT;  ///< for training, 1 or 2
    CardId card;
    std::optional<Rarity> rarity;
    Type type = Type::any;

    void turn_to(HeroId other) {
        if (hero == other) return;
        hero = other;
        slot = NO_SLOT;
        card = {};
    }
};

/// What the player searches for, until he closes the window or turns to another hero.
inline std::string& card_search(Body& body) { return body.keep<std::string>("card_search"); }

/// All about the chosen card, and what can be done with it.
std::unique_ptr<Control> card_tip(Body& body, CardChoice& choice);
std::unique_ptr<Control> card_library(Body& body, CardChoice& choice);
