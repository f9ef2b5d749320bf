#pragma once

#include "game/save_state.h"

/// Makes the best of a stored player whose record is damaged, or was written before the tables changed: what
/// can be kept is kept, and nothing in it can harm the rules.
void mend(SaveState& state);
