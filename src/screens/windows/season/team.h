#pragma once

#include <vector>

#include "content/ids.h"
#include "screens/shell/body.h"

// The heroes whom the player leads into fights without soldiers of his own.

/// Those he has chosen, in the arena and on expeditions alike: never more than three. While there are none,
/// it is `usual`, or his first ones.
std::vector<HeroId>& chosen_heroes(Body& body, const std::vector<HeroId>& usual = {});
/// All he has: a tap chooses one, or leaves him at home.
std::unique_ptr<Control> hero_choice(Body& body, std::vector<HeroId>& chosen);
