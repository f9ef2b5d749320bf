#pragma once

#include "battle/log.h"
#include "engine/item.h"

/// The banner behind an army in the field, which stands around `centre` and looks towards `fwd`.
void draw_standard(Item& item, Vec2 centre, Vec2 fwd, const Colour& colour, SideKey side, double t);
