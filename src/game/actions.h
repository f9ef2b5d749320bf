#pragma once

// All that a player can do. A file about one subject includes that subject's actions only.

#include "game/city/actions.h"
#include "game/defence/actions.h"
#include "game/dispatch.h"
#include "game/heroes/actions.h"
#include "game/march/actions.h"
#include "game/progress/actions.h"
#include "game/season/actions.h"
