#pragma once

#include "base/clock.h"
#include "engine/app.h"
#include "staging/dev_words.h"

namespace dev {

/// Writes the pictures that the words ask for, each at its second. The game's clock goes with the frames, so
/// that nobody has to wait for them.
void take_pictures(const DevWords& words, App& app, GameClock& clock);

}  // namespace dev
