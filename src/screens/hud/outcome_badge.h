#pragma once

#include "engine/item.h"

/// How a fight has ended, as a sign that fits a disc of radius 36 around a point: a laurel over crossed
/// swords, or a broken sword.
void draw_outcome_badge(Item& item, Vec2 centre, bool win);
