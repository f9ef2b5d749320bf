#pragma once

// All widgets of the client. Each function makes a new control, which the caller places:
//
//     Button& back = window.add(UI::button("Назад", [this] { close(); }));

#include "kit/buttons.h"
#include "kit/containers.h"
#include "kit/costs.h"
#include "kit/folds.h"
#include "kit/frame.h"
#include "kit/labels.h"
#include "kit/live.h"
#include "kit/menu_button.h"
#include "kit/numbers.h"
#include "kit/phase_glyph.h"
#include "kit/portraits.h"
#include "kit/scale.h"
#include "kit/sprites.h"
#include "kit/streak.h"
#include "kit/styles.h"
#include "kit/tables.h"
#include "kit/theme.h"
