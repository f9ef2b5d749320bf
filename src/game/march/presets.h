#pragma once

#include "game/state.h"

// Heroes and soldiers that the player sends out again and again.

/// What a preset brings into the march window.
struct PresetFill {
    Army army;
    HeroId hero, hero2;
    bool cut = false;  ///< not all of it is there, or can be led
};

namespace rules {

bool can_save_preset(const GameState& state, int place, OrNone<HeroId> hero, OrNone<HeroId> hero2,
                     const Army& army);
bool save_preset(GameState& state, int place, OrNone<HeroId> hero, OrNone<HeroId> hero2, const Army& army);

/// `most`: how many soldiers can be led. Nothing when the preset is empty.
std::optional<PresetFill> preset_fill(const GameState& state, int place, double most);

}  // namespace rules
